#include "server/core/component.h"
#include "platform/base/registry.h"
#include "server/core/serialport.h"
#include "server/core/settings.h"

HRESULT CServerComponent::LoadSettings() {
    const HRESULT h = COPCComponent::LoadSettings();
    if (FAILED(h)) return h;
    SetMinimumRTUFrameTimeout(float(ReadSetting(L"MinimumRTUFrameTimeout").value_or(0) / 1000.0));
    SetConverterTogglesRTS(ReadSetting(L"ConverterTogglesRTS").value_or(0) != 0);
    for (const auto& [port, file] : CRegKey(GetKey() + L"\\Ports").GetValues())  // COM1="/dev/ttyUSB0"
        if (const auto* path = std::get_if<CString>(&file)) SetPortFile(port, ToUtf8(*path));
    return h;
}
