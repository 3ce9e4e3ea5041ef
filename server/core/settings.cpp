#include "server/core/settings.h"
#include <atomic>

namespace {
std::atomic<float> minimumRTUFrameTimeout = 0;
std::atomic<bool> converterTogglesRTS = false, realPortsRefused = false;
}  // namespace

void SetMinimumRTUFrameTimeout(float seconds) { minimumRTUFrameTimeout = seconds; }
float GetMinimumRTUFrameTimeout() { return minimumRTUFrameTimeout; }
void SetConverterTogglesRTS(bool toggles) { converterTogglesRTS = toggles; }
bool GetConverterTogglesRTS() { return converterTogglesRTS; }
void RefuseRealPorts() { realPortsRefused = true; }
bool AreRealPortsRefused() { return realPortsRefused; }
