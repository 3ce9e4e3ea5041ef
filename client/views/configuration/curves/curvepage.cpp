/*
 * Reads the curves' names by stepping the transmitter's curve index through the six curves, lists
 * them in combo boxes, and looks after edits that belong to one curve. FillNames notes the index,
 * moves it and puts it back; ReadNamesAndValues reads the page's values after that, so that they
 * are those of the selected curve. ListEdits and DropEditsOfCurve reach across the tabs of the
 * sheet, since one index serves them both. IsStillSelected is the check to make before a write, as
 * the index can move while the user is typing.
 */
#include "client/views/configuration/curves/curvepage.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/putback.h"
#include "client/shell/screen/progresswnd.h"
#include "client/shell/screen/telllater.h"
#include "client/texts/clienttexts.h"
#include "client/views/configuration/curves/curveregisters.h"
#include "platform/ui/app.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcombo.h"
#include <algorithm>

namespace {
const ClientText IDS_CONFIG_ED(10035, L"Configuration - ED");
const ClientText IDS_OTHER_CURVE(
    L"The transmitter has another curve selected by now. Nothing more was written for the former one.");
const ClientText IDS_CURVE_NOT_PUT_BACK(
    L"The transmitter may not have returned to the former curve after the names were read. Check which curve is being "
    L"configured.");
constexpr int kCurves = 6;

/// "1 Sugar" ... "6 ...", and what else the box had, such as "None". What the user has chosen stays chosen.
void FillBox(QorCodeCombo& combo, const std::vector<CString>& names) {
    // The number is taken from the size before the entry is added, so code 0 reads "1 ...". A name
    // that couldn't be read leaves just its number.
    std::vector<CString> entries;
    for (const CString& name : names) entries.push_back(Format(L"%d %s", int(entries.size()) + 1, name));
    bool isSame = combo.GetCount() == kCurves;
    for (int i = 0; isSame && i < kCurves; ++i) isSame = combo.GetText(i) == entries[std::size_t(i)];
    if (isSame) return;

    // A hot box has two selections, the user's and the one before it. Both are noted as codes,
    // because the rebuild may shift positions. The cool one is displayed first, and the user's is
    // then laid over it.
    const bool wasHot = combo.IsHot();
    const int shown = combo.GetSelectedCode(), cool = wasHot ? int(combo.GetItemData(combo.GetCoolIndex())) : shown;
    // Has to be gathered before ResetContent. Codes 0 to 5 are left out, as the new names replace
    // them.
    CodeTexts others;
    for (int i = 0; i < combo.GetCount(); ++i)
        if (const int code = int(combo.GetCode(i)); code >= kCurves && !combo.IsUnlisted(i))
            others[code] = combo.GetText(i);
    combo.ClearHot(false);
    combo.ResetContent();
    for (int i = 0; i < kCurves; ++i) combo.AddMyEntry(entries[std::size_t(i)], i);
    for (const auto& [code, text] : others) combo.AddMyEntry(text, code);
    combo.KeepEntries();
    combo.Display(cool < 0 ? L"" : std::to_wstring(cool));
    combo.ResetCoolStateValue();
    if (!wasHot) return;
    combo.CComboBox::SetCurSel(combo.FindCode(shown));
    combo.SetHot(true);
}
}  // namespace

CurvePage::CurvePage(const DialogTemplate& t, ScreenGroup<> group) : ConfigPage(t, IDS_CONFIG_ED, std::move(group)) {}

void CurvePage::ReadNamesAndValues(std::initializer_list<QorCodeCombo*> boxes) {
    const CWaitCursor wait;
    const ScanPause pause(*this);
    if (!FillNames(boxes)) TellLater(*this, IDS_CURVE_NOT_PUT_BACK);
    ReadValues();
}
/// The transmitter tells the names one at a time, an earlier one after long pauses. False when it may not have returned
/// to the curve that was selected.
bool CurvePage::FillNames(std::initializer_list<QorCodeCombo*> boxes) {
    constexpr int kLeastMs = 50;  // after the index was written
    // A delay of 20 ms becomes 50, one of 400 stays. The progress window comes up just for delays
    // above 50.
    const int pauseMs = std::max(kLeastMs, Session().GetCurveWriteDelay());
    CProgressWnd progress;
    if (pauseMs > kLeastMs) {
        progress.GoModal();
        progress.ShowCancelButton(false);
        progress.SetRange(0, kCurves);
        progress.SetText(GetReadingText());
    }
    QorGroup& group = *GetGroup();
    const CString index = QorGroup::IdOf(Curve::kIndex), name = QorGroup::IdOf(Curve::kName);
    ProcessingToken token = TakeToken(this);
    // Nothing has been moved yet, so there is nothing to put back, and the boxes keep their
    // entries.
    if (!group.FindItem(index) || group.ReadItemById(index)) return true;
    const int present = group.ValueOf(Curve::kIndex, 0);
    std::vector<CString> names(kCurves);
    for (int i = 0; i < kCurves; ++i) {
        if (progress.GetSafeHwnd()) {
            // The token is given up while messages are served and taken again before the next
            // exchange. The page may be closed by one of those messages, hence the check of its
            // window.
            token.Release();
            progress.SetPos(i);
            progress.PeekAndPump(false);
            if (!GetSafeHwnd()) return true;
            token = TakeToken(this);
        }
        // After a failed index write the name register would still tell another curve's name, so
        // this one stays empty.
        if (group.WriteItemValue(index, VARIANT(i))) continue;
        PauseForDevice(pauseMs);
        if (!group.ReadItemById(name)) group.FindItem(name)->GetValueText(names[std::size_t(i)]);
    }
    for (QorCodeCombo* box : boxes) FillBox(*box, names);
    return !PutIndexBack(group, index, present, pauseMs);
}

std::vector<CurvePage*> CurvePage::BothTabs() const {
    std::vector<CurvePage*> tabs;
    for (int i = 0; i < GetSheet()->GetPageCount(); ++i)
        if (auto* tab = dynamic_cast<CurvePage*>(GetSheet()->GetPage(i))) tabs.push_back(tab);
    return tabs;
}
// Two entries on a tab titled T give "\nT: "1.2", "3"". The leading line break lets callers append
// the list straight to a heading.
CString CurvePage::ListEdits() const {
    CString list;
    for (const CurvePage* tab : BothTabs()) {
        CString entered;
        for (const int id : tab->ControlsOfCurve())
            if (tab->IsHot({id})) entered += (entered.empty() ? L": \"" : L", \"") + tab->GetDlgItemText(id) + L"\"";
        if (!entered.empty()) list += L"\n" + tab->GetTitle() + entered;
    }
    return list;
}
void CurvePage::DropEditsOfCurve() {
    for (CurvePage* tab : BothTabs()) tab->DropEdits(tab->ControlsOfCurve());
}

bool CurvePage::IsStillSelected(int curve) {
    DWORD failure = 0;
    {
        const CWaitCursor wait;
        const ProcessingToken token = TakeToken(this);
        failure = GetGroup()->ReadItemById(QorGroup::IdOf(Curve::kIndex));
    }
    if (!failure && GetGroup()->ValueOf(Curve::kIndex) == curve) return true;
    // The page is read anew before the message, so that the user sees the other curve behind it.
    // If that fails too, the failure is reported instead.
    if (failure || (failure = ReadValues())) return Report(failure), false;  // it shows that other one
    QorUtility::QorMessageBox(GetSafeHwnd(), IDS_OTHER_CURVE, {}, MB_ICONEXCLAMATION);
    return false;
}
