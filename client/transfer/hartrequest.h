// The values of the HART request that sends one line of a file. No transmitter is needed for this.
#pragma once
#include "catalogue/transfer/translator.h"
#include "client/transfer/configfile.h"
#include "platform/base/variant.h"

struct HartRequest {
    enum Result {
        Complete,
        Incomplete,  ///< the file lacks a register, or a variable has no unit
        BadValue     ///< no number, or more than the field holds
    } result = Complete;
    struct Value {
        std::string field;
        VARIANT value;
        bool operator==(const Value&) const = default;
    };
    std::vector<Value> values = {};  ///< fields that aren't among them stay as the transmitter has them
};
HartRequest BuildHartRequest(const Translation&, const ItemLine&, const ConfigFile&, const Model&, bool withAddress);
