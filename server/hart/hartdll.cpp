/*
 * Turns a byte stream into frames, one byte per call. ReceiveFrameMachine wants two preambles in a
 * row, hands the first other byte to TakeDelimiter, then fills m_frame field by field.
 * m_frame.check holds the running XOR until the check byte comes, and m_taken counts within the
 * state, as Next zeroes it. The next delimiter clears the frame, so it must be used before that.
 */
#include "server/hart/hartdll.h"

CHartDLL::Event CHartDLL::TakeDelimiter(BYTE b) {
    m_frame = {};
    m_frame.delimiter = m_frame.check = b;
    Next(State::Address);
    const auto type = m_frame.GetType();
    const bool known =
        type == HartFrameRecord::Burst || type == HartFrameRecord::Request || type == HartFrameRecord::Reply;
    return known ? Event::None : Event::FrameError;  // what follows is read as a frame, and dropped by its check
}

CHartDLL::Event CHartDLL::ReceiveFrameMachine(BYTE b) {
    switch (m_state) {
        case State::Hunt:
            if (b == kPreamble) Next(State::Preambles);
            return Event::None;
        case State::Preambles:
            if (b == kPreamble) return ++m_taken == 1 ? Event::PreambleDetected : Event::None;
            if (m_taken == 0) {  // a single one is noise
                Next(State::Hunt);
                return Event::None;
            }
            return TakeDelimiter(b);
        case State::Check:
            Next(State::Hunt);
            if (b == m_frame.check) return Event::FrameComplete;
            // The state is Hunt by now, so this calls itself only once; a wrong check byte raises
            // no event.
            return ReceiveFrameMachine(b);  // may be the first preamble of the next frame
        default:
            break;
    }
    m_frame.check ^= b;
    // Taken before Next can zero the count.
    const std::size_t at = m_taken++;
    switch (m_state) {
        case State::Address:
            m_frame.address[at] = b;
            if (m_taken == m_frame.AddressLength()) Next(State::Command);
            break;
        case State::Command:
            m_frame.command = b;
            Next(State::ByteCount);
            break;
        case State::ByteCount:
            m_frame.byteCount = b;
            // A reply's count includes its two status bytes; with 0 or 1, the size of Data() would
            // wrap around.
            if (b < m_frame.StatusLength()) {
                Next(State::Hunt);
                return Event::FrameError;
            }
            Next(m_frame.StatusLength() ? State::Status : b ? State::Data : State::Check);
            break;
        case State::Status:
            m_frame.status[at] = b;
            if (m_taken == kStatusBytes) Next(m_frame.Data().empty() ? State::Check : State::Data);
            break;
        default:
            m_frame.data[at] = b;
            if (m_taken == m_frame.Data().size()) Next(State::Check);
    }
    return Event::None;
}
