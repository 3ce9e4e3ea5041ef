/*
 * Turns a line of words into a fault: first its kind, then the number that this kind needs, then
 * limits in any order. One unknown word or missing number makes the whole text invalid, so a
 * caller can try it as something else.
 */
#include "tools/transmitter/line/misbehaviour.h"
#include <sstream>

std::optional<Misbehaviour> ParseMisbehaviour(std::string_view text) {
    static constexpr struct {
        std::string_view word;
        Misbehaviour::Kind kind;
    } kKinds[] = {{"good", Misbehaviour::None},         {"silence", Misbehaviour::Silence},
                  {"late", Misbehaviour::Late},         {"turn", Misbehaviour::InTurn},
                  {"latest", Misbehaviour::LatestOnly}, {"pieces", Misbehaviour::Pieces},
                  {"cut", Misbehaviour::Cut},           {"changed", Misbehaviour::ChangedByte},
                  {"other", Misbehaviour::OtherDevice}, {"busy", Misbehaviour::Busy},
                  {"code", Misbehaviour::Code},         {"remark", Misbehaviour::Remark},
                  {"stray", Misbehaviour::Stray},       {"slow", Misbehaviour::Slow}};
    std::istringstream words{std::string(text)};
    std::string word;
    words >> word;
    Misbehaviour m;
    bool known = false;
    for (const auto& k : kKinds)
        if (k.word == word) m.kind = k.kind, known = true;
    // An unknown first word leaves the kind at None, which needs neither a code nor a delay, so
    // known stays false down to the return.
    if (m.HasCode() && !(words >> m.code)) known = false;
    if (m.HasDelay()) {
        int ms = 0;
        if (words >> ms)
            m.delay = std::chrono::milliseconds(ms);
        else
            known = false;
    }
    // For "late 700 command 3 times 2" the delay is already taken, and two rounds set command to 3
    // and times to 2. A failed round clears known, which ends the loop.
    while (known && words >> word) {
        int* const value = word == "command"   ? &m.command
                           : word == "first"   ? &m.first
                           : word == "address" ? &m.address
                           : word == "alarm"   ? &m.alarm
                           : word == "after"   ? &m.after
                           : word == "strays"  ? &m.strays
                           : word == "times"   ? &m.times
                                               : nullptr;
        // This limit alone has no number after it. For another word without a target, the null
        // pointer is tested before it is used.
        if (word == "writes")
            m.writes = true;
        else
            known = value && words >> *value;
    }
    return known ? std::optional(m) : std::nullopt;
}
