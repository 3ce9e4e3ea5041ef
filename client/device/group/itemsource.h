// Where an item's value comes from, if not from a register of its own: many have no number, or one of our own.
#pragma once
#include "catalogue/standins.h"
#include "platform/base/text.h"
#include "platform/base/variant.h"
#include <span>

struct ItemSource {
    static ItemSource Of(const CString& itemId);
    CString id;                        ///< what the server is asked for
    const StandIn* standIn = nullptr;  ///< what that means
    bool isAssumed = false;            ///< that it stands there: the value may be another one, and doesn't look live
    bool NeedsSlot() const { return standIn && standIn->meaning == StandIn::Slot; }
    VARIANT Convert(const VARIANT&) const;
};

bool LacksNumber(const CString& registerName);  ///< and nothing stands in; false for any other name
/// "Over Modbus this needs a register number in the settings.", and that HART offers it. Empty for no names.
CString GetNumberAdvice(std::span<const CString> registerNames);
