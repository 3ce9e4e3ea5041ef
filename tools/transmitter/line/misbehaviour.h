#pragma once
#include <chrono>
#include <optional>
#include <string_view>

/// What a transmitter can do wrong with an answer.
struct Misbehaviour {
    enum Kind {
        None,
        Silence,
        Late,         ///< by `delay`
        InTurn,       ///< as behind a gateway: one after the other, and each takes `delay`
        LatestOnly,   ///< likewise, but a new request ends the one before it
        Slow,         ///< each takes `delay`, and nothing is heard meanwhile
        Pieces,       ///< of three characters, as a slow line's adapter hands them on
        Cut,          ///< after half of its characters
        ChangedByte,  ///< any one of them
        OtherDevice,  ///< the answer is another's
        Busy,
        Code,   ///< refuses with response code or Modbus exception `code`
        Stray,  ///< the character `code` before the answer, or `strays` of them, as a driver leaves when it turns round
        Remark  ///< does what it is asked, and answers with HART response code or Modbus exception `code`
    } kind = None;
    bool HasDelay() const { return kind >= Late && kind <= Slow; }
    bool HasCode() const { return kind == Code || kind == Stray || kind == Remark; }
    int code = 0, strays = 1;
    std::chrono::milliseconds delay{600};
    int command = -1;     ///< only for this HART command or Modbus function
    int first = -1;       ///< only for requests whose data begin with this byte, such as a variable's code
    int times = -1;       ///< how often, then it behaves again; -1: without end
    int after = 0;        ///< lets so many of the requests that it aims at pass first
    bool writes = false;  ///< only for requests that write or act
    int address = -1;     ///< only for Modbus requests that cover this register (40195) or coil (5)
    int alarm = -1;       ///< only while the alarm log shows the alarm of this code
};

/// "silence", "late 700", "turn 700", "latest 700", "slow 700", "pieces", "cut", "changed", "other", "busy", "code 16",
/// "stray 127", "remark 14", "good"; then, if wanted, "command 53", "first 9", "address 40195", "alarm 3", "writes",
/// "strays 2", "after 2" and "times 3". Nothing for another text.
std::optional<Misbehaviour> ParseMisbehaviour(std::string_view text);
