// A transmitter at the far end of the line, as a function from request to reply.
#pragma once
#include "server/hart/serialio.h"
#include "tests/server/core/terminal.h"
#include "tests/server/hart/bytes.h"
#include <algorithm>
#include <functional>
#include <thread>

struct PortNode : CLoopgatePort {
    explicit PortNode(DWORD baudRate) {
        m_baudRate = baudRate;
        m_byteSize = 8;
        m_transmissionMode = 1;
        m_parityScheme = ODDPARITY;
    }
};

/// The frame of a reply from whom the request went to, with status 0 0.
inline Bytes Reply(const HartFrameRecord& request, const Bytes& data, BYTE responseCode = 0) {
    HartFrameRecord reply;
    reply.delimiter = BYTE(request.delimiter | HartFrameRecord::Reply);
    reply.address = request.address;
    reply.command = request.command;
    reply.byteCount = BYTE(data.size() + kStatusBytes);
    reply.status = {responseCode, 0};
    std::copy(data.begin(), data.end(), reply.data.begin());
    Bytes bytes(5, kPreamble), wire = WireBytes(reply);
    wire.back() = XorCheckByte(std::span(wire).first(wire.size() - 1));
    bytes.insert(bytes.end(), wire.begin(), wire.end());
    return bytes;
}

class Peer {
public:
    using Answer = std::function<Bytes(const HartFrameRecord&)>;
    Peer(CString port, Answer answer) : line(std::move(port)), m_answer(std::move(answer)) {
        m_thread = std::thread([this] { Run(); });
    }
    ~Peer() {
        m_stop = true;
        m_thread.join();
    }
    void SetAnswer(Answer answer) {
        std::lock_guard held(m_guard);
        m_answer = std::move(answer);
    }
    Terminal line;
    std::atomic<int> requests = 0;

private:
    void Run() {
        CHartDLL receiver;
        while (!m_stop)
            for (BYTE b : line.Receive(1, 5))
                if (receiver.ReceiveFrameMachine(b) == CHartDLL::Event::FrameComplete) {
                    ++requests;
                    std::lock_guard held(m_guard);
                    line.Send(m_answer(receiver.Frame()));
                }
    }
    std::mutex m_guard;
    Answer m_answer;
    std::atomic<bool> m_stop = false;
    std::thread m_thread;
};

/// Answers what identification asks, as the transmitter with this number at this polling address.
inline Bytes AnswerIdentification(const HartFrameRecord& request, BYTE number, BYTE pollingAddress = 0) {
    const bool mine = request.command == 0 ? (request.address[0] & 0x0F) == pollingAddress : true;
    if (!mine) return {};
    if (request.command == 13) {
        Bytes data = PackAscii("FT-10" + std::to_string(number) + "  ");
        data.resize(21);
        return Reply(request, data);
    }
    return Reply(request, {254, 0x26, 0x2A, 5, 5, 1, 1, 8, 0, 0, 0, number});
}
