#include "platform/opc/conversion.h"
#include <algorithm>
#include <cmath>

namespace {
double Part(const COPCRange& r, double v) { return (v - r.low) / (r.high - r.low); }
double At(const COPCRange& r, double part) { return part * (r.high - r.low) + r.low; }
bool IsNumber(VARTYPE type) {
    switch (type) {
        case VT_EMPTY:
        case VT_NULL:
        case VT_DATE:
        case VT_BSTR:
        case VT_ERROR:
        case VT_BOOL:
            return false;
        default:
            return true;
    }
}
VARTYPE ElementType(VARTYPE type) { return VARTYPE(type & ~VT_ARRAY); }

HRESULT Convert(VARIANT& value, const auto& scale) {
    if (value.vt & VT_ARRAY) {
        for (VARIANT& v : value.elements)
            if (const HRESULT h = Convert(v, scale); FAILED(h)) return h;
        if (IsNumber(ElementType(value.vt))) value.vt = VT_ARRAY | VT_R8;
        return S_OK;
    }
    if (!IsNumber(value.vt)) return S_OK;
    const HRESULT h = VariantChangeType(value, value, VT_R8);
    if (SUCCEEDED(h)) value = VARIANT(scale(value.dblVal));
    return h;
}
}  // namespace

void COPCConversionBase::SetConversion(LONG type, LONG clampMode) {
    m_type = type;
    m_clampMode = clampMode;
}

HRESULT COPCConversionBase::SetRanges(COPCRange engineeringUnits, COPCRange instrument) {
    if (engineeringUnits.low == engineeringUnits.high || instrument.low == instrument.high) return E_INVALIDARG;
    m_engineeringUnits = engineeringUnits;
    m_instrument = instrument;
    return S_OK;
}

HRESULT COPCConversionBase::SetClampLimits(COPCRange limits) {
    if (!(limits.low < limits.high)) return E_INVALIDARG;
    m_limits = limits;
    return S_OK;
}

double COPCConversionBase::FromDevice(double value) const {
    if (m_type == Linear) value = At(m_engineeringUnits, Part(m_instrument, value));
    if (m_type == SquareRoot) value = At(m_engineeringUnits, std::sqrt(Part(m_instrument, value)));
    if (m_clampMode == NoClamp || m_clampMode > ToLimits || m_clampMode < NoClamp) return value;
    const COPCRange& r = m_clampMode == ToLimits ? m_limits : m_engineeringUnits;
    const auto [low, high] = std::minmax(r.low, r.high);  // a range may run downwards
    return std::isnan(value) ? value : std::clamp(value, low, high);
}

double COPCConversionBase::ToDevice(double value) const {
    if (m_type != Linear && m_type != SquareRoot) return value;
    const double part = Part(m_engineeringUnits, value);
    return At(m_instrument, m_type == Linear ? part : part * part);
}

HRESULT COPCConversionBase::FromDevice(VARIANT& value) const {
    return Convert(value, [this](double v) { return FromDevice(v); });
}
HRESULT COPCConversionBase::ToDevice(VARIANT& value) const {
    return Convert(value, [this](double v) { return ToDevice(v); });
}

HRESULT COPCConversionBase::AdjustDataType(VARTYPE& type) const {
    const VARTYPE element = ElementType(type);
    if (IsNumber(element) && element != VT_R4 && (m_type == Linear || m_type == SquareRoot))
        type = VARTYPE(type & VT_ARRAY) | VT_R8;
    return S_OK;
}
