#include "platform/opc/component.h"
#include "platform/base/registry.h"
#include "platform/base/time.h"
#include "platform/data/database.h"

CString COPCComponent::GetKey() const {
    return L"HKEY_LOCAL_MACHINE\\SOFTWARE\\" + GetVendorName() + L"\\" + GetDescription();
}

std::optional<DWORD> COPCComponent::ReadSetting(const wchar_t* name) const { return CRegKey(GetKey()).GetNumber(name); }

HRESULT COPCComponent::OpenDatabase(CDatabase& database) const {
    const CRegKey key(GetKey() + L"\\Configuration");
    if (const auto source = key.GetText(L"DataLinkName")) return database.OpenEx(L"DSN=" + *source);
    if (const auto file = key.GetText(L"FileName")) return database.OpenFile(*file);
    return database.OpenEx(L"DSN=" + GetComponentName() + L"ServerDB");
}

HRESULT COPCComponent::LoadSettings() {
    m_settings.defaultUpdateRate = ReadSetting(L"DefaultUpdateRate").value_or(Settings().defaultUpdateRate);
    m_settings.minUpdateRate = ReadSetting(L"MinUpdateRate").value_or(Settings().minUpdateRate);
    CDatabase database;
    HRESULT h = OpenDatabase(database);
    if (FAILED(h)) return h;
    m_configuration = CreateConfiguration();
    h = m_configuration->Load(database);
    if (SUCCEEDED(h)) m_scanner->SetConfiguration(*m_configuration);
    return h;
}

HRESULT COPCComponent::Start() {
    m_startTime = CoFileTimeNow();
    m_scanner = CreateScanner();
    return LoadSettings();
}
