/*
 * Turns codes and switches into words from the session's tables. Some displays also write to a
 * second control, which needs a screen, while s.text remains the text for the item's own controls.
 * PostBoolChanged instead passes the value on to the session and the group's window.
 */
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
        // Cutting at the first "-" replaces the name of the pass before: "Output - Density"
        // becomes "Output - " and the new name. Without a "-" the whole text is kept.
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

DWORD ShowTemperatureUnit::Show(Shown& s) const {
    int unit = 0;
    s.text.clear();
    // An item without data counts as shown, with empty text; other read failures become
    // QOR_E_NOT_SUPPORTED.
    if (const DWORD r = s.item.GetLongValue(unit)) return r == QOR_E_ITEM_HAS_NO_DATA ? 0 : QOR_E_NOT_SUPPORTED;
    const auto t = Session().GetTransmitter();
    // All of these must hold for the item's own code to count; without a transmitter the unit is
    // Celsius too.
    const bool inUsersUnit = t && t->GetDeviceTypeCode() != DeviceType::Cobalt &&
                             t->GetDeviceTypeCode() != DeviceType::Nickel && t->IsVeyra() &&
                             t->GetSoftwareRevision() < 34;
    return Session().Find(L"TemperatureUnit", L"Name", inUsersUnit ? unit : kCelsius, s.text)
               ? 0
               : QOR_E_CODE_TO_TEXT_FAILED;
}

DWORD ShowFcfvAlgorithmState::Show(Shown& s) const {
    int code = 0;
    s.text.clear();
    if (const DWORD r = s.item.GetLongValue(code)) return r == QOR_E_ITEM_HAS_NO_DATA ? 0 : QOR_E_NOT_SUPPORTED;
    if (!Session().Find(L"FCFVAlgorithmState", L"Name", code, s.text)) s.text = LoadString(IDS_UNKNOWN_ALGORITHM_STATE);
    return 0;
}

DWORD PostBoolChanged::Show(Shown& s) const {
    if (bool on = false; !s.item.GetBoolValue(on)) {
        // The option is set before the message is posted, so the window finds the new state when
        // it handles it.
        Session().Enable(Option::API, on);
        PostMessage(s.group.GetWindow(), WM_API_OPTION_CHANGED, on, s.group.GetNumber());
    }
    return s.item.GetValueText(s.text);
}
