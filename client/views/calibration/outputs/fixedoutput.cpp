#include "client/views/calibration/outputs/fixedoutput.h"
#include "client/device/connection/identity.h"
#include "client/device/delivery/pause.h"
#include "client/shell/screen/act.h"
#include "client/texts/clienttexts.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include <map>

namespace {
const ClientText IDS_MAY_BE_FIXED(13446,
                                  L"%s could not be released. It may still be fixed, and not follow the process.");
const ClientText IDS_HELD_ELSEWHERE(
    L"%s is fixed by another window. Release it there, or close that window, before you go on here.");

/// By the output's name.
std::map<DWORD, const FixedOutput*>& Holders() {
    static std::map<DWORD, const FixedOutput*> all;
    return all;
}

CString StillFixed(DWORD nameId) { return FillText(LoadString(IDS_MAY_BE_FIXED), {LoadString(nameId)}); }
void Warn(const CString& text) { QorUtility::QorMessageBox({}, text, {}, MB_ICONEXCLAMATION); }

/// Refused by the transmitter, or never sent.
bool HadNoEffect(DWORD result) {
    return result == QOR_S_VALUE_REJECTED || result == QOR_E_NOT_SUPPORTED || result == QOR_E_ITEM_NOT_FOUND ||
           result == QOR_E_ITEM_HAS_NO_DATA || result == QOR_E_SYNC_READ_FAILED;
}
}  // namespace

bool FixedOutput::IsFree() const {
    const auto holder = Holders().find(m_nameId);
    if (holder == Holders().end() || holder->second == this) return true;
    Warn(FillText(LoadString(IDS_HELD_ELSEWHERE), {LoadString(m_nameId)}));
    return false;
}
void FixedOutput::SetHeld(bool on) {
    if (on)
        Holders()[m_nameId] = this;
    else if (m_isHeld)
        Holders().erase(m_nameId);
    m_isHeld = on;
}

bool FixedOutput::Hold(const Operation& operation) {
    const HWND window = m_screen.GetSafeHwnd();
    if (!IsFree() || !(m_isHeld || (m_ask() && IsWindow(window)))) return false;
    const DWORD result = Act(m_screen, operation);
    SetHeld(m_isHeld || !HadNoEffect(result));
    if (!result) return true;
    const QorErrorHolder error = CreateQorError(result, m_contextId);
    const CString warning = m_isHeld ? TryRelease() : CString();  // first: a message may stand for long
    error->ReportError();
    if (!warning.empty()) Warn(warning);
    return false;
}
bool FixedOutput::Release() {
    if (!IsFree()) return false;
    const CString warning = TryRelease();
    if (!warning.empty()) Warn(warning);
    return warning.empty();
}
void FixedOutput::Leave() {
    if (m_isHeld) Release();
}
CString FixedOutput::TryRelease() {
    constexpr int kAttempts = 2, kPauseMs = 300;  // one busy or lost answer must not leave a loop fixed
    for (int attempt = 1; MayRestore(StillFixed(m_nameId)) && Act(m_screen, m_release); ++attempt) {
        if (attempt == kAttempts) return StillFixed(m_nameId);
        PauseForDevice(kPauseMs);
    }
    SetHeld(false);
    return {};
}
