/*
 * Treats edits, choices, switches, groups of radio buttons and dates alike, so that a test can
 * read, change and compare them as strings. AllOf finds a page's inputs, Value reads one,
 * OtherValues proposes values that differ from the present one, and Enter puts one in through
 * Screen. The string form of a kind is the same throughout, so what OtherValues gives can go
 * straight to Enter. IsSameValue is the comparison behind this and allows for rounding.
 */
#include "tests/client/views/configuration/sweep/input.h"
#include "platform/ui/testdriver.h"
#include "shared/qortools/numbers.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qordatetimectrl.h"
#include "shared/qorwidgets/qoredit.h"
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <sstream>

namespace {
// OtherValues lists codes from here up last, so a caller that takes the first value gets a lower
// code if there is one.
constexpr int kFirstOddCode = 250;  // "none", "unknown", "special"

bool IsHiddenInTemplate(const DialogTemplate& dialog, int id) {
    for (const Line& line : dialog.GetLines())
        for (const Control& c : line.cells)
            if (c.id == id) return c.style & Hidden;
    return false;
}
bool ReadNumber(const std::string& text, double& number) {
    std::istringstream in(text);
    // The whole text has to be used up: 12.5 is a number, 12.5 kg isn't.
    return in >> number && in.eof();
}
std::string Bare(const std::string& text) {
    const std::size_t first = text.find_first_not_of(" \"");
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \"") - first + 1);
}
}  // namespace

bool IsSameValue(const std::string& shown, const std::string& held) {
    double a = 0, b = 0;
    if (!ReadNumber(shown, a) || !ReadNumber(held, b)) return Bare(shown) == Bare(held);
    const std::size_t point = shown.find('.');
    // One unit of the last decimal shown: 2.250 gives 0.001, so a held value up to 0.0006 away is
    // the same, a little over half a step. The term relative to b leaves room for single
    // precision, and is all there is when no point is shown.
    const double step = point == shown.npos ? 0 : std::pow(10, -double(shown.size() - point - 1));
    return std::abs(a - b) <= 0.6 * step + 2e-7 * std::abs(b);
}

std::vector<Input> Input::AllOf(ConfigPage& page) {
    std::vector<Input> all;
    for (CWnd* control : page.Items()) {
        const int id = control->GetDlgCtrlID();
        const auto* radio = dynamic_cast<QorGroupButton*>(control);
        if (radio && radio->GetParentGroupBox()) {
            const int box = radio->GetParentGroupBox()->GetDlgCtrlID();
            // The buttons of a box become one input with the box's id. They have to follow each
            // other in Items(), since only the last input is looked at.
            if (all.empty() || all.back().id != box) all.push_back({&page, box, Radios});
            all.back().buttons.push_back(id);
        } else if (auto* edit = dynamic_cast<QorEdit*>(control)) {
            // An edit that is hidden now but not in the template is kept, as it may be shown
            // later.
            if (!edit->IsReadOnly() && (edit->IsShown() || !IsHiddenInTemplate(page.GetTemplate(), id)))
                all.push_back({&page, id, Text});
        } else if (dynamic_cast<QorCombo*>(control))
            all.push_back({&page, id, Choice});
        else if (dynamic_cast<QorDateTimeCtrl*>(control))
            all.push_back({&page, id, Date});
        else if (dynamic_cast<QorButton*>(control) && control->GetNative() == Native::Check)
            all.push_back({&page, id, Switch});
    }
    std::stable_partition(all.begin(), all.end(), [](const Input& i) { return i.kind == Text; });
    return all;
}
const ClientSideItem* Input::item() const {
    return page->GetGroup() ? page->GetGroup()->FindItemByControl(id) : nullptr;
}
bool Input::IsShown() const { return Screen{*page}.shown(kind == Radios ? buttons[0] : id); }
bool Input::IsAvailable() const {
    // OtherValues offers just the shown and enabled buttons that aren't on, so one of them is
    // enough.
    if (kind == Radios) return !OtherValues().empty();
    const auto* edit = page->Item<CEdit>(id);
    return IsShown() && Screen{*page}.enabled(id) && !(edit && edit->IsReadOnly());
}
bool Input::IsHot() const { return page->Item<QorControl>(id)->IsHot(); }
bool Input::IsUnit() const {
    return kind == Choice && item() && item()->display && item()->display->TellsUnit(*item(), id);
}

std::string Input::Value() const {
    if (kind == Text) {
        const CString text = page->GetDlgItemText(id);
        // A number is brought to the format for writing; a string setting, or an edit without an
        // item, keeps its text.
        return ToUtf8(item() && item()->GetValue().vt != VT_BSTR ? QorUtility::GetWriteFormatString(text) : text);
    }
    if (const auto* combo = page->Item<QorCombo>(id))
        return combo->GetCurSel() < 0 ? "" : std::to_string(combo->GetItemData(combo->GetCurSel()));
    if (kind == Switch) return std::to_string(page->Item<CButton>(id)->GetCheck());
    for (const int button : buttons)
        if (page->Item<CButton>(button)->GetCheck()) return std::to_string(button);
    COleDateTime date;
    if (kind != Date || !page->Item<CDateTimeCtrl>(id)->GetTime(date)) return "";
    const SYSTEMTIME t = date.GetAsSystemTime();
    return std::to_string(t.wYear) + " " + std::to_string(t.wMonth) + " " + std::to_string(t.wDay);
}
std::vector<std::string> Input::OtherValues() const {
    constexpr int kEnough = 60;  // for every edit of a page to get one of its own
    std::vector<std::string> values;
    const std::string present = Value();
    if (kind == Text) {
        const VARTYPE type = item() ? item()->GetValue().vt : VARTYPE(VT_R4);
        const bool isCalibration = present.find_first_not_of("0123456789.+- ") == present.npos;
        // Floats run 2.250, 3.250 and so on; integers count up from the present one, so 7 gives 8,
        // 9. A string setting gets T1, T2, or else 11, 12 if it now has nothing but digits,
        // points, signs and blanks. An edit without an item counts as a float.
        for (int i = 1; i <= kEnough; ++i)
            values.push_back(type == VT_BSTR                  ? (isCalibration ? "1" : "T") + std::to_string(i)
                             : type == VT_R4 || type == VT_R8 ? std::to_string(i + 1) + ".250"
                                                              : std::to_string(std::atoi(present.c_str()) + i));
    } else if (const auto* combo = page->Item<QorCombo>(id)) {
        // Starts after the present choice and wraps round: with four entries and entry 2 chosen,
        // the order is 3, 0, 1, 2. The present one is removed below.
        for (int i = 1; i <= combo->GetCount(); ++i)
            values.push_back(std::to_string(combo->GetItemData((combo->GetCurSel() + i) % combo->GetCount())));
        std::stable_partition(values.begin(), values.end(), [](auto& code) { return std::stoi(code) < kFirstOddCode; });
    } else if (kind == Switch)
        values = {"0", "1"};
    else if (kind == Date)
        values = {"2021 3 14", "2022 8 30"};
    for (const int button : buttons)
        if (Screen{*page}.shown(button) && Screen{*page}.enabled(button)) values.push_back(std::to_string(button));
    std::erase_if(values, [&](const std::string& value) { return IsSameValue(present, value); });
    return values;
}
void Input::Enter(const std::string& value) const {
    Screen s{*page};
    std::istringstream words(value);
    int number = 0, month = 0, day = 0;
    words >> number >> month >> day;
    // A click toggles a switch, so the last branch clicks only if the value differs. For radio
    // buttons the value is the id of the one to click.
    if (kind == Text)
        s.type(id, FromUtf8(value));
    else if (const auto* combo = page->Item<QorCombo>(id))
        s.pick(id, combo->GetText(combo->FindUsingDataItem(DWORD(number))));
    else if (kind == Date)
        s.date(id, number, month, day);
    else if (value != Value())
        s.click(kind == Radios ? number : id);
}
