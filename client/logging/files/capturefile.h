// The samples of the transmitter's chosen trigger, on their way to a file.
#pragma once
#include "client/logging/files/logfile.h"
#include "client/logging/storageslots.h"
#include <map>

/// Which samples the transmitter shows. Another master or a new event can change that at any time.
struct CaptureFacts {
    int trigger = 0, sampleCount = 0;
    std::int64_t start = 0, stepMs = 0;  ///< seconds since 1970 of the first sample
    bool operator==(const CaptureFacts&) const = default;
};
DWORD ReadCaptureFacts(DeviceDataLoggerGroup&, CaptureFacts&);

/// By variable, as the transmitter has them now. It keeps none with its samples.
using CaptureUnits = std::map<int, CString>;
CaptureUnits ReadUnits(DeviceDataLoggerGroup&, const std::vector<int>& variables);

struct Capture : CaptureFacts {
    std::vector<StorageSlot> slots;
    CaptureUnits units;
};
/// `goOn` is asked before each slot; after false the answer is QOR_S_READ_SUSPENDED.
DWORD ReadCapture(DeviceDataLoggerGroup&, Capture&, const std::function<bool(int slot)>& goOn);

/// Answers how many samples are whole. `goOn` is asked before each; after false the group isn't touched.
int WriteCapture(DeviceDataLoggerGroup&, const Capture&, CLogFile&, const std::function<bool(int sample)>& goOn);
CString GetVariableName(int code);
