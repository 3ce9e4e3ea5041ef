// Displays of codes and states as words.
#pragma once
#include "client/device/displays/displays.h"

/// Puts "- " and the variable's name behind what the control says up to its first "-".
struct AppendProcessVariableName : Display {
    ControlId heading;
    explicit AppendProcessVariableName(ControlId c) : heading(c) {}
    DWORD Show(Shown&) const override;
};
/// On or off, and in words in another control.
struct ShowSwitchState : Display {
    const wchar_t* table;
    ControlId words;
    ShowSwitchState(const wchar_t* t, ControlId c) : table(t), words(c) {}
    DWORD Show(Shown&) const override;
};
struct ShowEventState : ShowSwitchState {
    explicit ShowEventState(ControlId c) : ShowSwitchState(L"EventState", c) {}
};
struct ShowDOState : ShowSwitchState {
    explicit ShowDOState(ControlId c) : ShowSwitchState(L"DOState", c) {}
};
/// Degrees Celsius, but for a transmitter that works in the user's unit here, before revision 3.4.
struct ShowTemperatureUnit : Display {
    DWORD Show(Shown&) const override;
};
struct ShowFcfvAlgorithmState : Display {
    DWORD Show(Shown&) const override;
};
/// Hands the transmitter's API switch on to the session and the screen.
struct PostBoolChanged : Display {
    DWORD Show(Shown&) const override;
};
