/*
 * Holds an output at a fixed state and sees to it that it is released again. Hold checks that no
 * other window has the output, asks the user, notes a loan and only then runs the operation; if
 * that fails without certainty that nothing happened, it tries to release at once. Two records go
 * together: Holders keeps windows apart, and TheLoans() knows what has to be given back. Both are
 * cleared only after a release has succeeded.
 */
#include "client/views/calibration/outputs/fixedoutput.h"
#include "client/device/access/busy.h"
#include "client/device/access/groupconnection.h"
#include "client/device/displays/displays.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/reasons.h"
#include "client/texts/languages.h"
#include "platform/base/time.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include <map>

namespace {
const ClientText IDS_MAY_BE_FIXED(
    L"%s could not be released. It may still be fixed, and not follow the process. Open its Fix window and press "
    L"Unfix.");
const ClientText IDS_RELEASED(L"%s has been released, and follows the process.");
const ClientText IDS_BEING_RELEASED(L"%s is being released.");
const ClientText IDS_HELD_ELSEWHERE(
    L"%s is fixed by another window. Release it there, or close that window, before you go on here.");
const ClientText IDS_LEFT_FIXED(L"%s was left fixed at %s on %s.");
const ClientText IDS_RELEASE_IT(L"Release it?");

/// By the output's name.
std::map<DWORD, const FixedOutput*>& Holders() {
    // Local to the function, so it exists from the first call on, whatever the order in which
    // static objects are built. The pointers aren't owned; SetHeld(false) takes them out.
    static std::map<DWORD, const FixedOutput*> all;
    return all;
}

void Warn(const CString& text) { QorUtility::QorMessageBox({}, text, {}, MB_ICONEXCLAMATION); }

/// Refused by the transmitter, or never sent.
bool HadNoEffect(DWORD result) {
    // Any other failure, such as an answer that was lost, leaves open whether the output is now
    // fixed, and Hold then treats it as held.
    return IsRefusal(result) || result == QOR_E_NOT_SUPPORTED || result == QOR_E_ITEM_NOT_FOUND ||
           result == QOR_E_ITEM_HAS_NO_DATA || result == QOR_E_SYNC_READ_FAILED;
}
}  // namespace

void FixedState::AddLevel(const ClientSideItem* item, float level) {
    // A group without the item just contributes no sign.
    if (item) signs.push_back({.item = item, .value = VARIANT(level), .isMeasured = true});
}
void FixedState::AddLamp(const ClientSideItem* item, bool isOn) {
    if (!item) return;
    if (const auto* bit = item->ShownBy<ShowStatusBit>())
        signs.push_back({item, VARIANT(isOn ? bit->mask : 0), bit->mask});
    else
        signs.push_back({item, VARIANT(isOn)});
}

bool FixedOutput::IsFree() const {
    const auto holder = Holders().find(m_nameId);
    // A hold of one's own is no obstacle, so a window can go from On to Off without releasing in
    // between.
    if (holder == Holders().end() || holder->second == this) return true;
    Warn(FillText(LoadString(IDS_HELD_ELSEWHERE), {LoadString(m_nameId)}));
    return false;
}
void FixedOutput::SetHeld(bool on) {
    // The entry is removed only if this object is the holder, so that releasing an output which
    // another object holds can't clear that object's entry.
    if (on)
        Holders()[m_nameId] = this;
    else if (m_isHeld)
        Holders().erase(m_nameId);
    m_isHeld = on;
}

DWORD FixedOutput::Note(const FixedState& state, LoanNumber& number) {
    NotedLoan noted;
    // Without signs the state couldn't be recognised later, so no loan is noted; number stays 0
    // and Hold goes on without one.
    if (state.signs.empty()) return 0;
    if (const DWORD result = DescribeLoan(state.signs, m_release, noted.loan)) return result;
    noted.question = LoadString(IDS_RELEASE_IT);
    noted.report =
        FillText(LoadString(IDS_LEFT_FIXED), {LoadString(m_nameId), state.text, GetDateFormat(DATE_LONGDATE)});
    // The name here comes from the client's own texts, while the notes are struck by the name in
    // every language, so a change of language in between does no harm.
    noted.about = LoadString(&ClientTexts, m_nameId);
    number = TheLoans().Note({&noted, 1});
    return 0;
}

bool FixedOutput::Hold(const FixedState& state, const Operation& operation) {
    // The user is asked only for the first hold; a change of an output already held needs no new
    // consent.
    if (!IsFree() || !(m_isHeld || m_ask())) return false;
    bool hadNoEffect = false;
    const DWORD result = Act(m_screen, [&] {
        LoanNumber number = 0;
        // Noted before the operation: if the connection or the program fails in between, the loan
        // is already on record. If noting fails, the operation isn't run.
        DWORD r = Note(state, number);
        if (!r) r = operation();
        if (!r) TheLoans().StrikeAbout(InEveryLanguage(m_nameId), number);
        hadNoEffect = HadNoEffect(r);
        // The note stays if the effect is in doubt, or if an earlier hold still stands.
        if (!number || m_isHeld || !hadNoEffect) return r;
        if (r == QOR_S_VALUE_REJECTED)
            hadNoEffect = TheLoans().GiveBack(number);  // some refuse what they have done
        else
            TheLoans().Strike({&number, 1});
        return r;
    });
    // A hold once begun isn't ended by a failed change. If nothing was held, a refusal leaves it
    // so, while an unanswered command counts as a hold.
    SetHeld(m_isHeld || !hadNoEffect);
    if (!result) return true;
    CString text = CreateQorError(result, ReasonOfFailure(result, m_contextId))->GetErrorString(true);
    // This gives up an earlier hold too, not just the failed change. The outcome is added to the
    // error's text, so that the user gets one message.
    if (m_isHeld) {  // first: a message may stand for long
        const CString warning = TryRelease(Patience::FewTries);
        if (!warning.empty())
            text += L"\n\n" + warning;
        else if (!IsAnotherTransmitter())
            text += L"\n\n" + FillText(LoadString(IDS_RELEASED), {LoadString(m_nameId)});
    }
    Warn(text);
    return false;
}
bool FixedOutput::Release(Patience patience) {
    if (!IsFree()) return false;
    // Sent even if this object holds nothing, so that Unfix also frees an output left fixed from
    // before.
    const CString warning = TryRelease(patience);
    if (!warning.empty()) Warn(warning);
    return warning.empty();
}
void FixedOutput::Leave() {
    if (m_isHeld) Release(Patience::UntilAnswered);
}
CString FixedOutput::TryRelease(Patience patience) {
    const CString name = LoadString(m_nameId), stillFixed = FillText(LoadString(IDS_MAY_BE_FIXED), {name});
    const auto release = [this] {
        const DWORD result = m_release();
        // Struck only after the transmitter has accepted the release; until then the loan has to
        // stay on record.
        if (!result) TheLoans().StrikeAbout(InEveryLanguage(m_nameId));
        return result;
    };
    if (!Restore(&m_screen, {FillText(LoadString(IDS_BEING_RELEASED), {name}), stillFixed}, release, patience))
        return stillFixed;
    // After a failure the hold remains, so Leave tries once more when the window closes.
    SetHeld(false);
    return {};
}
