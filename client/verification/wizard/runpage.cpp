/*
 * Shows the test's name and fluid, and how the meter's configuration and zero compare with the
 * previous test. The template in the header makes the comparison and picks the light for "no
 * change"; ShowTest here then sets both rows, and the details buttons open what the comparison has
 * collected.
 */
#include "client/verification/wizard/runpage.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/details.h"
#include "platform/ui/lights.h"

RunPage::RunPage(const DialogTemplate& t, Verification& verification, DWORD note, ScreenGroup<> group)
    : WizardPage(t, verification, std::move(group)), m_meter(verification.meter), m_note(note) {}

bool RunPage::OnInitDialog() {
    WizardPage::OnInitDialog();
    NameConditions<RunDialog>(*this, m_meter);
    SetDlgItemText(ComparisonNote, LoadString(m_note));
    return true;
}
bool RunPage::OnPageMessage(MSG& m) {
    return bool(On(m, this)
                    .Clicked(ConfigurationDetails, &RunPage::OnConfigurationDetails)
                    .Clicked(ZeroDetails, &RunPage::OnZeroDetails));
}

void RunPage::ShowTest(TestRecord& test, int lightOfSame) {
    SetDlgItemText(TestName, test.txtTestName);
    SetDlgItemText(TestFluid, test.txtTestFluid);
    // The findings go into the test's record as well as to the screen.
    test.bConfigChanged = m_comparison.configurationChanged;
    test.bZeroChanged = m_comparison.zeroChanged;
    const auto show = [&](bool changed, bool hasGaps, int light, int text, int details, DWORD yes, DWORD no) {
        // A change that was found outweighs gaps: with both, the light is LightBad and the details
        // can be opened. With gaps alone it is LightUnknown, since values that weren't read may
        // hide a change, and the text says "not compared". Only without either does lightOfSame
        // count.
        const int found = changed ? LightBad : hasGaps ? LightUnknown : lightOfSame;
        SetLight(light, found);
        SetDlgItemText(text, LoadString(found == LightUnknown ? IDS_NOT_COMPARED : changed ? yes : no));
        EnableItems({details}, changed);
    };
    show(test.bConfigChanged, m_comparison.configurationHasGaps, ConfigurationLight, ConfigurationText,
         ConfigurationDetails, IDS_CONFIGURATION_CHANGED, IDS_CONFIGURATION_UNCHANGED);
    show(test.bZeroChanged, m_comparison.zeroHasGaps, ZeroLight, ZeroText, ZeroDetails, IDS_ZERO_CHANGED,
         IDS_ZERO_UNCHANGED);
}

void RunPage::OnConfigurationDetails() {
    CFcfvDetailsMsg(m_comparison.configurationDetails, LoadString(IDS_CONFIGURATION_DETAILS)).DoModal();
}
void RunPage::OnZeroDetails() { CFcfvDetailsMsg(m_comparison.zeroDetails, LoadString(IDS_ZERO_DETAILS)).DoModal(); }
