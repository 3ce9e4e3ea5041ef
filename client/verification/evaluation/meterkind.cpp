/*
 * Picks the labels that suit the connected model, and names a reading's unit by trying its special
 * text first, then the given tables in their order, and last a fallback.
 */
#include "client/verification/evaluation/meterkind.h"
#include "client/device/connection/session.h"
#include "client/verification/texts.h"

DWORD MeterKind::FlowLabel() const { return IsFlowOnly() ? IDS_TEST_FLOW : IDS_TEST_MASS_FLOW; }
DWORD MeterKind::PressureLabel() const {
    return deviceType == DeviceType::Tarn ? IDS_TEST_PRESSURE : IDS_TEST_EXTERNAL_PRESSURE;
}

CString UnitName(const Reading& r, std::initializer_list<const wchar_t*> tables, const CString& otherwise) {
    if (!r.special.empty()) return r.special;
    CString name;
    for (const wchar_t* table : tables)
        if (Session().Find(table, L"Name", r.unit, name)) return name;
    return otherwise;
}
CString UnitName(const Reading& r, std::initializer_list<const wchar_t*> tables) {
    return UnitName(r, tables, LoadString(IDS_UNNAMED_UNIT));
}
