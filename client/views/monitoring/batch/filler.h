/*
 * Connects the filler page to the device: the page sends commands and asks for state through one
 * interface, and a group class for the protocol overrides what it can do. Whatever isn't
 * overridden answers kNotOffered, so the page runs with a partial implementation. The control ids
 * are the other link, shared by the dialog's layout and the code that fills or enables its
 * controls. The group alias names a Modbus group and NoGroup for the second protocol.
 */
#pragma once
#include "client/device/kinds/groupbase.h"
#include "client/views/monitoring/batch/batcher.h"

namespace FillerDialog {
/* Ids have to be unique within one dialog only; other dialogs reuse some of these numbers. The
   enum is unscoped, so its names convert to int without a cast and must not clash with those of
   BatchDialog, which the view also opens. */
enum Id : int {
    AverageUnit = 1024,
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

/* No method is pure, so a group needs to override only what its device can do. A new method should
   keep this pattern, or existing groups become abstract. */
struct IRunFiller : GroupInterface {
    virtual DWORD StartBatch() { return kNotOffered; }
    virtual DWORD PauseBatch() { return kNotOffered; }
    virtual DWORD ResumeBatch() { return kNotOffered; }
    virtual DWORD StopBatch() { return kNotOffered; }
    virtual DWORD StartClearCycle() { return kNotOffered; }
    virtual DWORD StopClearCycle() { return kNotOffered; }
    virtual DWORD ResetBatchCounter() { return kNotOffered; }
    virtual DWORD OverrideBlockedStart() { return kNotOffered; }
    virtual DWORD StartCleaning() { return kNotOffered; }
    virtual DWORD StopCleaning() { return kNotOffered; }
    virtual DWORD ResetBatchStatistics() { return kNotOffered; }
    virtual DWORD ResetBatchTotal() { return kNotOffered; }
    virtual DWORD ResetAocFlowRate() { return kNotOffered; }
    virtual DWORD StartAocCalibration() { return kNotOffered; }
    virtual DWORD SaveAocCalibration() { return kNotOffered; }
    /* The getters return a result code and hand the value over through the pointer. These defaults
       leave the target untouched, so a caller must set it to a meaningful value beforehand. */
    virtual DWORD GetBatchState(int*) { return kNotOffered; }
    virtual DWORD GetBatchFlowSource(int*) { return kNotOffered; }
    virtual DWORD IsBlowoutEnabled(bool*) { return kNotOffered; }
    virtual DWORD IsTwoStageValveAssigned(bool*) { return kNotOffered; }
    virtual DWORD IsReadyToStart(bool*) { return kNotOffered; }
    virtual DWORD IsClearCycleMode(bool*) { return kNotOffered; }
    virtual DWORD GetNumberOfStages(int*) { return kNotOffered; }
    virtual DWORD IsAocEnabled(bool*) { return kNotOffered; }
    virtual DWORD IsAocTraining(bool*) { return kNotOffered; }
    /* The page starts from -1 here, because 0 is itself a method. */
    virtual DWORD GetAocMethod(int*) { return kNotOffered; }
};
/* Being inline, this is one object for the whole program, and GroupOf can take it as a template
   argument. */
inline constexpr KindFacts kRunFillerKind{L"FILLER_RUN", Modbus};
using RunFillerGroup = GroupOf<kRunFillerKind, IRunFiller, class QorGroupRunFiller, NoGroup>;
