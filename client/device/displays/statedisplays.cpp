#include "client/device/displays/statedisplays.h"
#include "catalogue/units.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/messages.h"
#include "client/device/displays/texts.h"
#include "client/device/displays/variablename.h"

DWORD AppendProcessVariableName::Show(Shown& s) const {
    int code = 0;
    s.text.clear();
    if (const DWORD r = s.item.GetLongValue(code)) return r;
    const CString name = NameOfVariable(code);
    if (name.empty()) return QOR_E_CLIENT_DATABASE_ACCESS;
    if (s.screen) {
        const CString before = s.screen->GetText(heading.id);
        s.screen->SetText(heading.id, before.substr(0, before.find(L'-')) + L"- " + name);
    }
    return 0;
}

DWORD ShowSwitchState::Show(Shown& s) const {
    bool on = false;
    if (const DWORD r = s.item.GetBoolValue(on)) return r;
    CString state;
    if (s.screen && Session().Find(table, L"Name", on, state)) s.screen->SetText(words.id, state);
    return s.item.GetValueText(s.text);
}

/// 0 for an item without a value: nothing is shown then.
static DWORD GetCode(const ClientSideItem& item, int& code, bool& hasValue) {
    const DWORD result = item.GetLongValue(code);
    hasValue = !result;
    return result && result != QOR_E_ITEM_HAS_NO_DATA ? QOR_E_NOT_SUPPORTED : 0;
}

DWORD ShowTemperatureUnit::Show(Shown& s) const {
    int unit = 0;
    bool hasValue = false;
    s.text.clear();
    if (const DWORD r = GetCode(s.item, unit, hasValue); r || !hasValue) return r;
    const auto t = Session().GetTransmitter();
    const bool inUsersUnit = t && t->GetDeviceTypeCode() != DeviceType::Cobalt &&
                             t->GetDeviceTypeCode() != DeviceType::Nickel && t->IsVeyra() &&
                             t->GetSoftwareRevision() < 34;
    return Session().Find(L"TemperatureUnit", L"Name", inUsersUnit ? unit : kCelsius, s.text)
               ? 0
               : QOR_E_CODE_TO_TEXT_FAILED;
}

DWORD ShowFcfvAlgorithmState::Show(Shown& s) const {
    int code = 0;
    bool hasValue = false;
    s.text.clear();
    if (const DWORD r = GetCode(s.item, code, hasValue); r || !hasValue) return r;
    if (!Session().Find(L"FCFVAlgorithmState", L"Name", code, s.text)) s.text = LoadString(IDS_UNKNOWN_ALGORITHM_STATE);
    return 0;
}

// Alarm status codes: 0 gone, 1 present and not acknowledged, 2 gone and acknowledged, 3 present and acknowledged

DWORD PostBoolChanged::Show(Shown& s) const {
    if (bool on = false; !s.item.GetBoolValue(on)) {
        Session().Enable(Option::API, on);
        PostMessage(s.group.GetWindow(), WM_API_OPTION_CHANGED, on, s.group.GetNumber());
    }
    return s.item.GetValueText(s.text);
}
