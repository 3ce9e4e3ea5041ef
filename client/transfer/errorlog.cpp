/*
 * Gathers the messages of one transfer and writes them to a file that the user picks. Note puts
 * each message into m_unwritten, which is written at once when the file is open. The first error
 * makes the user choose the file, and the notes gathered before go into it as well. Without
 * errors, OfferNotes asks at the end whether the notes are wanted.
 */
#include "client/transfer/errorlog.h"
#include "catalogue/settingunits.h"
#include "catalogue/modbuscatalogue.h"
#include "client/device/connection/identity.h"
#include "client/transfer/texts.h"
#include "platform/ui/filedialog.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>

void ErrorLog::SetPlace(DWORD text, int number) { m_place = FillText(LoadString(text), {std::to_wstring(number)}); }
CString ErrorLog::TextOf(DWORD step, const CString& subject) {
    return FillText(LoadString(IDS_STEP_FAILED), {LoadString(step), subject});
}
static constexpr Register kSecret = "w41115_DisplayOfflinePassword";  // the only one among the transfer's registers
// The register in the line decides on the mask, not the subject, which may be another text.
void ErrorLog::Failed(DWORD step, const CString& subject, const ItemLine& line) {
    Failed(step, ItemLine{subject, ToUtf8(line.name) == kSecret.name ? L"****" : line.value}.Text());
}
// Both the held and the wanted value are masked for the secret. A difference is an error only for
// a "wnc" register that gives other settings their unit, since their numbers then mean something
// else; otherwise it is a note.
void ErrorLog::HeldOtherwise(const ItemLine& wanted, const CString& held) {
    const bool isSecret = ToUtf8(wanted.name) == kSecret.name;
    const CString text =
        FillText(LoadString(IDS_HELD_OTHERWISE),
                 {ItemLine{wanted.name, isSecret ? L"****" : held}.Text(), isSecret ? L"****" : wanted.value});
    const auto isMeantIn = [&](const SettingWithUnit& s) { return IsConvertedBy(s.name.name, ToUtf8(wanted.name)); };
    const bool isCode = wanted.name.starts_with(L"wnc");  // never a mere rounding
    const bool givesMeaning = isCode && std::ranges::any_of(SettingsWithUnits(), isMeantIn);
    givesMeaning ? LogError(text + L".  " + LoadString(IDS_NUMBERS_MEAN_OTHERS)) : Note(text);
}

void ErrorLog::LogError(const CString& message) {
    if (!m_file.IsOpen() && IsAnotherTransmitter()) return;  // the question for a place would hide that news
    m_hasErrors = true;
    Note(message);
    if (m_file.IsOpen()) return;
    QorUtility::QorMessageBox(m_owner, IDS_GENERATING_ERROR_LOG, {}, MB_ICONEXCLAMATION);
    // Cancelling the dialog brings it up again: an error must have a file.
    while (!SaveWhereChosen()) {
    }
}
void ErrorLog::Note(const CString& message) {
    m_isEmpty = false;
    m_unwritten += message + L"\r\n";
    if (m_file.IsOpen()) WriteOut();
}
void ErrorLog::OfferNotes() {
    if (m_isEmpty || m_hasErrors) return;
    const bool isWanted =
        !IsAnotherTransmitter() && QorUtility::QorMessageBox(m_owner, IDS_OFFER_NOTES, {}, MB_YESNO) == IDYES;
    // Notes that the user doesn't want are dropped, so that GetUnwritten doesn't give them as text
    // the file failed to take.
    if (!isWanted || !SaveWhereChosen()) m_unwritten.clear();
}
/// False: the user has chosen no file.
bool ErrorLog::SaveWhereChosen() {
    CFileDialog dialog(false, {}, m_path, OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT | OFN_PATHMUSTEXIST, kAllFiles);
    if (dialog.DoModal() != IDOK) return false;
    m_path = dialog.GetPathName();
    m_file.Open(m_path, CFile::modeCreate | CFile::modeWrite | CFileStream::writeUnicode);
    return WriteOut(), true;
}
void ErrorLog::WriteOut() {
    // After a failed write the position goes back to where it began and the text is kept, so the
    // next attempt writes over a partial one.
    const std::uint64_t end = m_file.GetPosition();
    if (m_file.WriteString(m_unwritten))
        m_unwritten.clear();
    else
        m_file.Seek(end);
}
