/*
 * Numbers the filler dialog's controls for code that needs no group interface; it defines the same
 * enum as filler.h, so one source file can't include both.
 */
#pragma once
#include "client/views/monitoring/batch/batcher.ids.h"

namespace FillerDialog {
enum Id : int {
    /* This name has no counterpart in filler.h; the entries after it have the same numbers there
       and must change together. */
    FlowUnit = 2317,
    AocCoefficient = 2158,
    Average = 2143,
    Variance = 2146,
    FillTime = 2154,
    FillCount = 2156,
    BeginFilling = 1489,
    PauseFilling = 2316,
    ResumeFilling = 2301,
    EndFilling = 2302,
    BeginPurge = 2284,
    EndPurge = 2136,
    BeginCleaning = 2135,
    EndCleaning = 2137,
    ResetCount = 2159,
    OverrideBlockedStart = 2160,
    ResetStatistics = 2149,
    ResetTotal = 2161,
    ResetAocFlowRate = 2162,
    StartAocCal = 2164,
    SaveAocCal = 2163,
    MaxTimeExceeded = 2286,
    Filling = 2319,
    Cleaning = 2287,
    Purging = 2292,
    PurgeDelay = 2290,
    PrimaryValve = 2321,
    SecondaryValve = 2324,
    StartNotOkay = 2293,
    AocFlowTooHigh = 2295,
};
}
