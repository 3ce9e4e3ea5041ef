// Which of its registers a transmitter saves, and which of a file's it is sent.
#pragma once
#include "catalogue/models.h"
#include <string_view>

class ConfigFile;

enum class Direction { Send, Load };  ///< file to transmitter; transmitter to file

/// What belongs to one transmitter or its place, and is sent only when the user asks for it.
struct TransferOptions {
    bool address = false, trim = false, zeroOffset = false;
};

/// What happens to a setting.
enum class Outcome {
    Included,
    LeftOut,  ///< the user hasn't asked for it, or the file's other settings make it meaningless
    Kept,     ///< the transmitter's own stays, and the user learns if it differs
    Foreign   ///< over this protocol it has none, or another one in that register
};

struct ItemFilter {
    const Model& model;
    int revision = 0;
    Direction direction = Direction::Send;
    TransferOptions options = {};
    bool isHart = false, hasApi = false;
    int coreType = 0, coreRevision = 0, optionBoard = 0;
    enum Scaling { Factors, PulsesPerUnit, UnitsPerPulse };
    Scaling output = Factors, input = Factors;  ///< of the frequencies, in the file that is sent

    void TakeScalingFrom(const ConfigFile&);
    Outcome Decide(std::string_view registerName) const;
    bool IsItemIncluded(std::string_view registerName) const { return Decide(registerName) == Outcome::Included; }
};
