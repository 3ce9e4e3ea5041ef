// COM names, and the device files behind them. One section of the settings holds them for all our programs.
#pragma once
#include "platform/base/text.h"
#include <filesystem>
#include <vector>

inline constexpr const wchar_t* kPortsKey = L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Ports";  ///< COM1="/dev/ttyUSB0"
inline constexpr const wchar_t* kPorts[] = {L"COM1", L"COM2", L"COM3", L"COM4", L"COM5", L"COM6", L"COM7", L"COM8"};

/// For "COM" and a number. Without an entry in the settings COM1 is /dev/ttyS0, and so on.
std::filesystem::path PortFile(const CString& name);

struct SerialPortName {
    CString name;
    CString device;  ///< "ttyUSB0"; empty while there is none
    friend bool operator==(const SerialPortName&, const SerialPortName&) = default;
};
/// One for each of kPorts. An adapter that is seen for the first time gets a free name, and keeps it in the settings.
/// `root`: where "dev" and "sys" lie.
std::vector<SerialPortName> ListPorts(const std::filesystem::path& root = "/");

enum class PortTrouble { None, Missing, Forbidden, InUse };
PortTrouble FindPortTrouble(const CString& name);  ///< why it doesn't open; it is opened for a moment
