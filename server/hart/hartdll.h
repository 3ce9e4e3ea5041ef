// The receiving half of the data link: finds frames in a stream of bytes.
#pragma once
#include "server/hart/frame.h"

class CHartDLL {
public:
    enum class Event { None, PreambleDetected, FrameError, FrameComplete };

    Event ReceiveFrameMachine(BYTE);
    const HartFrameRecord& Frame() const { return m_frame; }   ///< whole after FrameComplete
    void Reset() { m_state = State::Hunt; }                    ///< drops what has come of a frame
    bool IsInFrame() const { return m_state != State::Hunt; }  ///< or it was cut off

private:
    enum class State { Hunt, Preambles, Address, Command, ByteCount, Status, Data, Check };
    Event TakeDelimiter(BYTE);
    void Next(State next) {
        m_state = next;
        m_taken = 0;
    }
    State m_state = State::Hunt;
    std::size_t m_taken = 0;  ///< preambles, or bytes of the field that the state fills
    HartFrameRecord m_frame;
};
