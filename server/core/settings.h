// Settings of the whole process, read whenever the server's component starts.
#pragma once

void SetMinimumRTUFrameTimeout(float seconds);
float GetMinimumRTUFrameTimeout();  ///< seconds; 0 until the settings are loaded

/// The serial converter switches RTS itself. A port takes the value when it is opened.
void SetConverterTogglesRTS(bool);
bool GetConverterTogglesRTS();
/// For good: what is meant for the simulated transmitter reaches pseudo-terminals only.
void RefuseRealPorts();
bool AreRealPortsRefused();
