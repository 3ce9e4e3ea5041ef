// Scaling between a device's instrument range and engineering units.
#pragma once
#include "platform/base/variant.h"

struct COPCRange {
    double low = 0, high = 0;
};

class COPCConversionBase {
public:
    enum Type : LONG { None = 0, Linear = 1, SquareRoot = 2 };
    enum Clamp : LONG { NoClamp = 0, ToEngineeringUnits = 1, ToLimits = 2 };

    void SetConversion(LONG type, LONG clampMode);
    HRESULT SetRanges(COPCRange engineeringUnits, COPCRange instrument);  ///< E_INVALIDARG for a range without width
    HRESULT SetClampLimits(COPCRange limits);                             ///< E_INVALIDARG unless low < high

    const COPCRange& GetEngineeringUnits() const { return m_engineeringUnits; }
    const COPCRange& GetInstrument() const { return m_instrument; }

    double FromDevice(double value) const;
    double ToDevice(double value) const;  ///< not clamped
    /// The same for values; texts and truth values pass unchanged.
    HRESULT FromDevice(VARIANT& value) const;
    HRESULT ToDevice(VARIANT& value) const;
    /// What an item of this device-side type is offered as: scaled whole numbers become VT_R8.
    HRESULT AdjustDataType(VARTYPE& type) const;

private:
    LONG m_type = None, m_clampMode = NoClamp;
    COPCRange m_engineeringUnits{0, 1}, m_instrument{0, 1}, m_limits{0, 1};
};
