/*
 * Supplies the control ids, the questions and the group types for the two pages that map discrete
 * inputs to actions. Both group types share one kind and one interface, so a page can ask its
 * group without knowing which implementation is behind it. A group that overrides neither question
 * answers false, which keeps the rows that depend on it disabled.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace InputMapDialog {
/* Most labels take the id just below their box, for instance 1907 for StartZero, so a new box has
   to leave that number free. */
enum Id : int {
    StartZero = 1908,
    ResetMass = 1910,
    ResetVolume = 1912,
    ResetApiVolume = 1914,
    ResetEdVolume = 1916,
    ResetEdNetMass = 1918,
    ResetEdNetVolume = 1920,
    NextEdCurve = 1942,
    ResetAll = 1922,
    StartStopTotals = 1924,
    ResetGasVolume = 2353,

    EndBatch = 1926,
    InhibitBatch = 1928,
    InhibitBatchTotalizer = 1930,
    InhibitBatchFlow = 1948,
    ResetBatch = 1932,
    ResumeBatch = 1934,
    StartBatch = 1936,
    StopBatch = 1938,
    NextPreset = 1940,
    PrintScreen = 1944,
    /* Named, unlike the other labels, because its text is replaced at run time. */
    TransferLabel = 1945,
    Transfer = 1946,

    PolarityBox = 1623,
    Polarity1 = 1892,
    Polarity2 = 1605,
};
}

struct IConfigDIMap : GroupInterface {
    virtual bool IsDiscreteInputAssigned() { return false; }
    virtual bool IsPrinterProtocolSelected() { return false; }
};
inline constexpr KindFacts kConfigDIMapKind{L"CONFIG_DI_MAP", Modbus};
using ConfigDIMapGroup =
    GroupOf<kConfigDIMapKind, IConfigDIMap, class QorGroupConfigDIMap, class HartQorGroupConfigDIMap>;
using ConfigDIMapFjordaGroup =
    GroupOf<kConfigDIMapKind, IConfigDIMap, class QorGroupConfigDIMapFjorda, class HartQorGroupConfigDIMapFjorda>;
