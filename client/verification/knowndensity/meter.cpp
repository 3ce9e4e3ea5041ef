// The first page. While the wizard is open the low-density cutoff is 0, else air would read as nothing.
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/verificationgroups.h"
#include "client/device/loans/loanbook.h"
#include "client/shell/screen/restore.h"
#include "client/verification/knowndensity/dialogs.h"
#include "client/verification/knowndensity/knowndensity.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/meter.h"
#include "client/verification/wizard/meterpage.h"
#include "platform/base/locale.h"
#include "platform/base/time.h"
#include "platform/com/recentanswers.h"
#include "platform/ui/app.h"

namespace {
constexpr const wchar_t* kCleared = L"0";
const ClientText IDS_CUTOFF_LEFT(
    L"A known-density verification was cut short on %s.  The low-density cutoff has been 0 since; before, it was %s.");
const ClientText IDS_SET_CUTOFF_BACK(L"Set it back?");

// Borrows the meter's low-density cutoff: it is set to 0 when the page reads the meter and put
// back when the wizard closes. A note of the old value covers the time between.
class CFlowCalPropertyPage1 : public MeterPage {
public:
    explicit CFlowCalPropertyPage1(KnownDensityVerification& v) : MeterPage(kDensityMeterDialog, v, v.test), m_run(v) {}

private:
    void OnEnter() override { EnableItems({MeterDialog::ViewResults}, m_run.database.HasTestInfoKD()); }
    bool OnRead() override {
        if (!MeterPage::OnRead()) return false;
        // A result of 0 means success, hence the negation. For an Ostra the cutoff isn't touched
        // and counts as cleared. A failure doesn't fail the read, as OnLeaveForward tries again.
        m_isCleared = Connected().IsOstra() || !ClearLowDensityCutoff();
        return true;
    }
    bool OnLeaveForward() override {
        if (!MeterPage::OnLeaveForward()) return false;
        if (!m_isCleared) m_isCleared = !ClearLowDensityCutoff();
        // The user may go on with the cutoff in place, but the later pages then know that a
        // density of 0 may only mean that it was suppressed.
        m_run.mayHideDensity = !m_isCleared;
        if (!m_isCleared) Say(LoadString(IDS_CUTOFF_NOT_CLEARED));
        return true;
    }
    void ChooseResultsToView() override {
        CFcfvTestFluidDlg dialog(m_run.database.GetTestFluids());
        // A cancelled or empty choice leaves the fluid chosen before.
        if (dialog.DoModal() == IDOK && !dialog.GetFluid().empty()) m_run.viewedFluid = dialog.GetFluid();
    }
    void OnWizardClosed() override;
    DWORD ClearLowDensityCutoff();
    DWORD PutCutoffBack(CString& foreign);
    CString Shown(CString cutoff);

    KnownDensityVerification& m_run;
    std::vector<LoanNumber> m_loans;
    CString m_cutoff;  // goes back in the end, once it has been read
    bool m_isCleared = false;
};

// Reads the cutoff, remembers it for the end, notes the loan and only then writes 0. It may run
// more than once while the wizard is open. Returns 0 if the cutoff is cleared, else the error.
DWORD CFlowCalPropertyPage1::ClearLowDensityCutoff() {
    const CWaitCursor wait;
    const ProcessingToken token = TakeToken(nullptr);
    const AnswersSince begun;
    CString present;
    if (const DWORD result = Device().GetLowDensityCutoff(&present)) return result;
    const bool isCleared = LowDensityCutoff::AreSame(present, kCleared);
    // Keeps the value to be restored from being replaced by the wizard's own 0. If 500 was found
    // and cleared, a second run reads 0 and still remembers 500; if it reads 300, somebody has set
    // that meanwhile, and 300 becomes the value to put back.
    if (m_cutoff.empty() || !(isCleared || LowDensityCutoff::AreSame(present, m_cutoff))) m_cutoff = present;
    // An empty answer or a cutoff that is 0 already needs neither a loan nor a write.
    if (present.empty() || isCleared) return 0;
    NotedLoan noted{{},
                    FillText(LoadString(IDS_CUTOFF_LEFT), {GetDateFormat(DATE_LONGDATE), Shown(m_cutoff)}),
                    LoadString(IDS_SET_CUTOFF_BACK)};
    // If the loan can't be described, the cutoff stays untouched, as nothing would record how to
    // put it back.
    if (const DWORD result = Device().DescribeCutoffLoan(m_cutoff, noted.loan)) return result;
    // The note has to come before the write: if the program ends between the two, there is a
    // superfluous note, but never a cleared cutoff without one.
    m_loans.push_back(TheLoans().Note({&noted, 1}));
    return Device().WriteLowDensityCutoff(kCleared);
}

/// Only the wizard's own 0 gives way. `foreign`: what somebody else has set meanwhile, and is left.
DWORD CFlowCalPropertyPage1::PutCutoffBack(CString& foreign) {
    const AnswersSince begun;
    CString present;
    if (const DWORD result = Device().GetLowDensityCutoff(&present)) return result;
    // The old value is in place already, for instance because the write of 0 had failed, so
    // nothing is written.
    if (LowDensityCutoff::AreSame(present, m_cutoff)) return 0;
    if (LowDensityCutoff::AreSame(present, kCleared)) return Device().WriteLowDensityCutoff(m_cutoff);
    foreign = present;
    return 0;
}

// For messages only: the decimal point becomes the user's own sign, so 0.5 may read 0,5, and the
// unit's name is added. The text that is written back to the meter is never this one.
CString CFlowCalPropertyPage1::Shown(CString cutoff) {
    if (const std::size_t point = cutoff.find(L'.'); point != cutoff.npos)
        cutoff.replace(point, 1, UserLocale().numbers.decimal);
    CString unit;
    Session().Find(L"DensityUnit", L"Name", Device().GetLowDensityCutoffUnit(), unit);
    return cutoff + L" " + unit;
}
void CFlowCalPropertyPage1::OnWizardClosed() {
    // Nothing is owed if the cutoff was never read or was 0 from the start.
    if (m_cutoff.empty() || m_cutoff == kCleared) return;
    const CString complaint = FillText(LoadString(IDS_CUTOFF_NOT_RESTORED), {Shown(m_cutoff)});
    CString foreign;
    const auto restore = [&] {
        const DWORD result = PutCutoffBack(foreign);
        // The notes go only after success, which includes a foreign value left in place, as the
        // wizard's 0 is gone then too. After a failure they remain as the record of the old
        // cutoff.
        if (!result) TheLoans().Strike(m_loans);
        return result;
    };
    // A failed restore outranks the hint about a foreign value, which matters only if the meter
    // has answered.
    if (!Restore(nullptr, {LoadString(IDS_RESTORING_CUTOFF), complaint}, restore, Patience::UntilAnswered))
        Say(complaint, MB_ICONSTOP);
    else if (!foreign.empty())
        Say(FillText(LoadString(IDS_CUTOFF_SET_ELSEWHERE), {Shown(foreign), Shown(m_cutoff)}));
}
}  // namespace

std::unique_ptr<WizardPage> NewMeterPage(KnownDensityVerification& v) {
    return std::make_unique<CFlowCalPropertyPage1>(v);
}
