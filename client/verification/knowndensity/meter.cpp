// The first page. While the wizard is open the low-density cutoff is 0, else air would read as nothing.
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/restore.h"
#include "client/verification/knowndensity/dialogs.h"
#include "client/verification/knowndensity/knowndensity.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/meter.h"
#include "client/verification/wizard/meterpage.h"
#include "platform/base/locale.h"
#include "platform/ui/app.h"

namespace {
class CFlowCalPropertyPage1 : public MeterPage {
public:
    explicit CFlowCalPropertyPage1(KnownDensityVerification& v) : MeterPage(kDensityMeterDialog, v, v.test), m_run(v) {}

private:
    void OnEnter() override { EnableItems({MeterDialog::ViewResults}, m_run.database.HasTestInfoKD()); }
    bool OnRead() override {
        if (!MeterPage::OnRead()) return false;
        m_isCleared = Connected().IsOstra() || !ClearLowDensityCutoff();
        return true;
    }
    bool OnLeaveForward() override {
        if (!m_isCleared) ForgetRead();  // tries again
        if (!MeterPage::OnLeaveForward()) return false;
        if (!m_isCleared) Say(LoadString(IDS_CUTOFF_NOT_CLEARED));
        return true;
    }
    void ChooseResultsToView() override {
        CFcfvTestFluidDlg dialog(m_run.database.GetTestFluids());
        if (dialog.DoModal() == IDOK && !dialog.GetFluid().empty()) m_run.viewedFluid = dialog.GetFluid();
    }
    void OnWizardClosed() override;
    DWORD ClearLowDensityCutoff();
    DWORD SetCutoff(const CString& wanted);

    KnownDensityVerification& m_run;
    CString m_cutoff;  // the transmitter's own, once it has been read
    bool m_isCleared = false;
};

DWORD CFlowCalPropertyPage1::ClearLowDensityCutoff() {
    if (m_cutoff.empty())
        if (const DWORD result = Device().GetLowDensityCutoff(&m_cutoff)) return result;
    if (m_cutoff.empty()) return 0;
    const CWaitCursor wait;
    const ProcessingToken token = TakeToken(nullptr);
    return SetCutoff(L"0");
}

/// A cutoff that is right already isn't written, so a transmitter that refused the 0 causes no false alarm.
DWORD CFlowCalPropertyPage1::SetCutoff(const CString& wanted) {
    CString present;
    return !Device().GetLowDensityCutoff(&present) && present == wanted ? 0 : Device().WriteLowDensityCutoff(wanted);
}

void CFlowCalPropertyPage1::OnWizardClosed() {
    if (m_cutoff.empty() || m_cutoff == L"0") return;
    CString shown = m_cutoff;
    if (const std::size_t point = shown.find(L'.'); point != shown.npos)
        shown.replace(point, 1, UserLocale().numbers.decimal);
    CString unit;
    Session().Find(L"DensityUnit", L"Name", Device().GetLowDensityCutoffUnit(), unit);
    const CString complaint = FillText(LoadString(IDS_CUTOFF_NOT_RESTORED), {shown + L" " + unit});
    const auto restore = [this] { return SetCutoff(m_cutoff); };
    if (!Restore(nullptr, {LoadString(IDS_RESTORING_CUTOFF), complaint}, restore, Patience::UntilAnswered))
        Say(complaint, MB_ICONSTOP);
}
}  // namespace

std::unique_ptr<WizardPage> NewMeterPage(KnownDensityVerification& v) {
    return std::make_unique<CFlowCalPropertyPage1>(v);
}
