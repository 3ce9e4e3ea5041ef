// The third page: the test itself, beside what has changed since the previous one.
#pragma once
#include "client/verification/evaluation/comparison.h"
#include "client/verification/wizard/conditions.h"
#include "client/verification/wizard/pages.h"
#include "client/verification/wizard/wizard.h"
#include "platform/ui/lights.h"

// Protected inheritance brings the control ids into scope for this class and the pages derived
// from it, but keeps them out of its public interface.
class RunPage : public WizardPage, protected RunDialog {
public:
    // Public and constexpr, so that a dialog template outside the class can include the rows.
    static constexpr Line kTestRows[] = {
        Row({-1, L"Test Name"}, Ctl<CEdit>(TestName, L"", ReadOnly | Wide)),
        Row({-1, L"Test Fluid"}, Ctl<CEdit>(TestFluid, L"", ReadOnly)),
    };
    static constexpr Line kComparisonRows[] = {
        Box(-1, L"Configuration details with respect to previous test result"),
        Row(Ctl<CPicture>(ConfigurationLight), {ConfigurationText},
            Ctl<CButton>(ConfigurationDetails, L"Details...", Disabled)),
        Row(Ctl<CPicture>(ZeroLight), {ZeroText}, Ctl<CButton>(ZeroDetails, L"Details...", Disabled)),
        Row({ComparisonNote, L"", Note | Wide}),
        EndBox(),
    };

protected:
    RunPage(const DialogTemplate&, Verification&, DWORD note, ScreenGroup<>);
    bool OnInitDialog() override;
    bool OnPageMessage(MSG&) override;

    /// `previous`: the newest stored test, if there is one; `lookup`: how the search for it went.
    template <class Test>
    void ShowTest(Test& test, DWORD lookup, const std::vector<Test>& previous) {
        Report(lookup);
        // The emptiness is tested first because previous[0] needs an element.
        m_comparison = previous.empty() ? Comparison() : CompareWithPreviousTest(test, previous[0], m_meter);
        // A failed lookup comes before an empty list: otherwise a search that went wrong would
        // look like a meter without earlier tests.
        ShowTest(test, lookup ? LightUnknown : previous.empty() ? LightIdle : LightGood);
    }

private:
    // Chosen by its two arguments; the template above takes three.
    void ShowTest(TestRecord&, int lightOfSame);
    void OnConfigurationDetails();
    void OnZeroDetails();
    // A reference, because RunWizard fills in the device type after the pages have been
    // constructed.
    const MeterKind& m_meter;
    const DWORD m_note;
    // Kept because the details buttons need it after ShowTest has returned.
    Comparison m_comparison;
};
