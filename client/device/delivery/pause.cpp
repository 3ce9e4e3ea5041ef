/*
 * Multiplies each pause by a shared scale and drops fractions: 5 ms at 0.5 becomes 2.
 */
#include "client/device/delivery/pause.h"
#include "platform/base/sync.h"
#include <atomic>

static std::atomic<double> g_scale = 1;
int ScaledPause(int ms) { return int(ms * g_scale); }
void PauseForDevice(int ms) {
    if (const int scaled = ScaledPause(ms); scaled > 0) CEvent().Lock(DWORD(scaled));
}
void SetPauseScale(double scale) { g_scale = scale; }
