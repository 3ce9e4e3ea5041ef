// The last page: the report to look at, print and save. Its Finish is the only thing that stores a test.
#pragma once
#include "client/verification/reports/content.h"
#include "client/verification/wizard/wizard.h"

extern const DialogTemplate kDensityReportDialog, kStiffnessReportDialog;  // the same but for their captions

class ReportPage : public WizardPage {
protected:
    ReportPage(const DialogTemplate&, Verification&, ScreenGroup<> = {});
    virtual std::optional<TestReport> MakeReport(Medium) const = 0;  ///< none: there is no test to view
    virtual DWORD Store() = 0;

private:
    bool OnPageMessage(MSG&) override;
    void OnEnter() override;
    bool OnWizardFinish() override;
    void OnPrintReport();
    void OnSaveReport();
    Verification& m_verification;
};
