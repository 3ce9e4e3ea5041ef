#include "tools/transmitter/conversation.h"

using namespace std::chrono_literals;

namespace simulated {
namespace {
constexpr auto kSilence = 50ms;  // after which a request isn't continued
constexpr auto kTick = 500ms;    // with a long time to catch up on, the device's next answer would be late
constexpr auto kTurn = 3ms;      // in which a neighbour may begin
}  // namespace

Bytes Conversation::Listen() {
    Bytes heard;
    m_terminal.Read(heard);
    return heard;
}

Conversation::Clock::time_point Conversation::NextDue() const {
    auto due = Clock::now() + (m_hasNeighbours ? kTurn : m_request.empty() ? kTick : kSilence);
    for (const auto& other : {m_late.NextDue(), m_line.NextDue()}) due = std::min(due, other.value_or(due));
    return due;
}

void Conversation::GoOn(const Bytes& heard, Clock::time_point now) {
    const auto& neighbours = m_device.state().neighbours;
    const int speed = m_terminal.Speed();
    m_hasNeighbours = std::ranges::any_of(neighbours, [&](const Neighbour* n) { return n->IsOn(speed); });
    m_line.isPaced = m_hasNeighbours || m_device.state().settings.paced;
    m_line.echoes = m_device.state().echoes;

    m_line.otherEnd.speed = speed;
    if (!heard.empty() && m_request.empty()) m_line.otherEnd.seven = heard[0] == ':';
    if (!heard.empty()) Send(nullptr, heard, now, m_line.otherEnd);
    if (const Bytes late = m_late.TakeDue(); !late.empty()) Send(this, late, now, m_line.otherEnd);
    for (const Transmission& t : m_line.Pass()) Hear(t);
    if (now >= m_last.End() + kSilence) TakeRequests(m_request, m_last, true);
    for (Neighbour* n : neighbours)
        if (const Bytes words = n->IsOn(speed) ? n->Speak(m_line) : Bytes(); !words.empty())
            Send(n, words, now, n->Port(m_line.otherEnd));
    if (now < m_caughtUp + kTick) return;
    m_device.Now();
    m_caughtUp = now;
}

void Conversation::Send(const void* sender, Bytes bytes, Clock::time_point begun, const PortSettings& port) {
    for (Neighbour* n : m_device.state().neighbours) n->Disturb(bytes);
    m_line.Send(sender, bytes, begun, port);
}

void Conversation::Hear(const Transmission& t) {
    for (Neighbour* n : m_device.state().neighbours) n->Hear(t);
    if (t.sender == this) return;
    if (t.sender) {
        Bytes others = t.bytes;
        TakeRequests(others, t, true);
    } else {
        m_last = t;
        ++m_device.traffic.heard;
        Append(m_request, t.bytes);
        TakeRequests(m_request, t, false);
    }
}

void Conversation::TakeRequests(Bytes& from, const Transmission& last, bool silence) {
    for (std::size_t before; before = from.size(), before > 0;) {
        if (auto request = TakeRequest(from, silence)) {
            request->speed = m_line.Speed();
            request->begun = last.begun;
            Answer(*request, last, before - from.size());
        }
        if (from.size() == before) break;
    }
}

void Conversation::Answer(const Request& request, const Transmission& last, std::size_t length) {
    if (last.sender) {
        if (const Bytes answer = m_device.AnswerOther(request); !answer.empty())
            Send(this, answer, last.End(), last.port);
        return;
    }
    if (m_late.IsDeaf()) return;
    const auto reply = m_device.Answer(request);
    ++m_device.traffic.requests;
    m_device.traffic.received += int(length);
    if (!reply) return;
    m_device.traffic.sent += int(reply->bytes.size());
    m_device.received.back().characters = int(length + reply->bytes.size());
    if (m_late.Takes(reply->how))
        m_late.Add(reply->bytes, reply->how);
    else
        Send(this, reply->bytes, last.End(), last.port);
}
}  // namespace simulated
