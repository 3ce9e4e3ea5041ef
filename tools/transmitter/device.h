// The whole transmitter behind its line: requests in, answers out.
#pragma once
#include "tools/transmitter/hart/hartcommands.h"
#include <deque>
#include <random>

namespace simulated {
class Device {
public:
    explicit Device(const TransmitterSettings&);

    struct Reply {
        Bytes bytes;
        Misbehaviour how{};
    };
    std::optional<Reply> Answer(Request);               ///< nothing for another's request, or out of spite
    Bytes AnswerOther(const Request&);                  ///< master: isn't counted, and nothing goes wrong with it
    State& Now(std::chrono::milliseconds pushed = {});  ///< with its clock brought up to date
    using Seconds = std::chrono::duration<double>;
    static int StepsFor(Seconds);
    void Step(Seconds);  ///< pushes its clock
    void Tell(std::string_view order);
    const State& state() const { return m_state; }

    Misbehaviour misbehaviour;
    bool refusesWrites = false;
    std::deque<ReceivedRequest> received;
    Transmitter::Traffic traffic;

private:
    const ReceivedRequest& Note(const Request&);
    bool IsHeard(const Request&);
    Misbehaviour Misbehave(const ReceivedRequest&);
    Bytes Encode(Request, int refusal = 0, int remark = 0);

    State m_state;
    HartCommands m_hart{m_state};
    std::vector<std::unique_ptr<Behaviour>> m_behaviours;
    std::chrono::steady_clock::time_point m_last = std::chrono::steady_clock::now();
    std::minstd_rand m_random;
};
}  // namespace simulated
