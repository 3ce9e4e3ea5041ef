// What the connected model has to show, and the names of its variables and units.
#pragma once
#include "catalogue/models.h"
#include "client/verification/records/tests.h"

struct MeterKind {
    int deviceType = -1;
    bool hasFactoryZero = false;

    /// Has one flow, no pressure and no meter factors, and its density calibration in one text.
    bool IsFlowOnly() const { return deviceType == DeviceType::Wend || deviceType == DeviceType::Sorn; }
    bool HasZero() const { return deviceType != DeviceType::Wend; }
    bool HasIdentity() const { return deviceType != DeviceType::Sorn; }  ///< its serial number, its sensor's model
    DWORD FlowLabel() const;
    DWORD PressureLabel() const;
};

/// The user's, or from the first of the client database's tables that knows the code, else `otherwise`.
CString UnitName(const Reading&, std::initializer_list<const wchar_t*> tables, const CString& otherwise);
CString UnitName(const Reading&, std::initializer_list<const wchar_t*> tables);  ///< else "Units"
