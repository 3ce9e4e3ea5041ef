// What the groups of both protocols know of discrete outputs and inputs.
#pragma once
#include "catalogue/alarms.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/views/calibration/outputs/outputs.h"

/// "On" or "Off": a discrete signal is no alarm, and gets no red lamp.
struct ShowBitState : ShowStatusBit {
    using ShowStatusBit::ShowStatusBit;
    DWORD Show(Shown& s) const override {
        if (const DWORD result = ShowStatusBit::Show(s); result || s.text.empty()) return result;
        return Session().Find(L"DOState", L"Name", s.text == L"1", s.text) ? 0 : QOR_E_CODE_TO_TEXT_FAILED;
    }
};

inline constexpr struct {
    Alarm on, fixed;
} kOutputAlarms[] = {
    {Alarm::DiscreteOutput1, Alarm::A118},
    {Alarm::DiscreteOutput2, Alarm::A119},
    {Alarm::DiscreteOutput3, Alarm::A122},
};

/// The most that the connected model can have.
inline int DiscreteOutputCount() {
    const auto t = Session().GetTransmitter();
    return t->Is("Pike") ? 3 : t->Is("Kavikc Brent") ? 2 : 1;
}
