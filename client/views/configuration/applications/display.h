#pragma once
#include "client/device/kinds/groupbase.h"

namespace DisplayDialog {
enum Id : int {
    FirstLabel = 1067,
    StartStopTotalizers = 1173,
    TotalizerReset = 1167,
    AutoScroll = 1168,
    OfflineMenu = 1169,
    UseOfflinePassword = 1170,
    AlarmMenu = 1171,
    AckAllAlarms = 1172,
    Backlight = 1174,
    LedBlinking = 1468,
    UseAlarmPassword = 1176,
    OfflinePassword = 1157,
    ScrollRate = 1159,
    UpdatePeriod = 1162,
    BacklightIntensity = 1166,
    PrecisionBox = 1307,
    PrecisionVariable = 2424,
    Decimals = 1164,
    Approved = 1951,
    LanguageBox = 2612,
    Language = 1115,
    TransferFormatBox = 2635,
    TransferFormat = 1971,
};
inline constexpr int kSlots = 15, kPikeSlots = 20;
/// The box of a display variable, counted from 0.
constexpr Id SlotOf(int slot) { return Id(slot < kSlots ? 1075 + slot : 1098 + 2 * (slot - kSlots)); }
}  // namespace DisplayDialog

struct IConfigDisplay : GroupInterface {
    virtual DWORD SetBacklight(int /*on*/) { return kNotOffered; }
    virtual DWORD SelectDisplayVariable(int /*code*/) { return kNotOffered; }
};
inline constexpr KindFacts kConfigDisplayKind{L"DISPLAY"};
using ConfigDisplayGroup =
    GroupOf<kConfigDisplayKind, IConfigDisplay, class QorGroupConfigDisplay, class HartQorGroupConfigDisplay>;
using ConfigDisplayPikeGroup =
    GroupOf<kConfigDisplayKind, IConfigDisplay, class QorGroupConfigDisplayPike, class HartQorGroupConfigDisplayPike>;
