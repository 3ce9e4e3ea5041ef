#include "client/verification/evaluation/meterkind.h"
#include "client/device/connection/session.h"
#include "client/verification/texts.h"

DWORD MeterKind::FlowLabel() const { return IsFlowOnly() ? IDS_TEST_FLOW : IDS_TEST_MASS_FLOW; }
DWORD MeterKind::PressureLabel() const {
    return deviceType == DeviceType::Tarn ? IDS_TEST_PRESSURE : IDS_TEST_EXTERNAL_PRESSURE;
}

CString UnitName(LONG code, std::initializer_list<const wchar_t*> tables, const CString& otherwise) {
    CString name;
    for (const wchar_t* table : tables)
        if (Session().Find(table, L"Name", code, name)) return name;
    return otherwise;
}
CString UnitName(LONG code, std::initializer_list<const wchar_t*> tables) {
    return UnitName(code, tables, LoadString(IDS_UNNAMED_UNIT));
}
