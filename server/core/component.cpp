/*
 * Reads two settings on top of the base component's; a missing one counts as 0, and a timeout of
 * 50 becomes 0.05.
 */
#include "server/core/component.h"
#include "server/core/settings.h"

HRESULT CServerComponent::LoadSettings() {
    const HRESULT h = COPCComponent::LoadSettings();
    if (FAILED(h)) return h;
    SetMinimumRTUFrameTimeout(float(ReadSetting(L"MinimumRTUFrameTimeout").value_or(0) / 1000.0));
    SetConverterTogglesRTS(ReadSetting(L"ConverterTogglesRTS").value_or(0) != 0);
    return h;
}
