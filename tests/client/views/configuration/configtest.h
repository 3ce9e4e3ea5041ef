// A technician in the window "Configuration".
#pragma once
#include "client/views/configuration/configview.h"
#include "tests/client/views/technician.h"

/// A register's name and its value.
using Presets = std::vector<std::pair<const char*, double>>;
inline constexpr const char* kFeatureKey = "wbf45000_FeatureKeyCode";

class ConfigTest : public Technician {
public:
    static void ApplyAndSee(ConfigPage&);  ///< presses Apply, and waits until no value is grey because of it

protected:
    /// Connects to a transmitter that holds these values, and opens the window. The device's pauses are left out.
    void Configure(TransmitterSettings, Line, Presets = {});
    void Connect(TransmitterSettings, Line, Presets = {});  ///< the same without the window
    ConfigView& Window();
    ConfigPage& Page(const wchar_t* logicalName);  ///< clicks its tab; throws when there is none
    Screen Open(const wchar_t* logicalName) { return {Page(logicalName)}; }
    static void PickCode(Screen, int combo, int code);
    static bool IsHot(Screen, int control);
    bool IsYellow(const wchar_t* logicalName);
    /// Presses Apply, and answers the names of the settings that have changed.
    std::vector<std::string> Apply(Screen);

    void Prepare() override;
    void TearDown() override;

private:
    Presets m_presets;
};
