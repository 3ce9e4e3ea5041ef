/*
 * Runs the page that collects customer texts, the test fluid and the uncertainty limit. One table
 * pairs edit controls with members of CustomerTexts and serves for length limits, display and
 * saving alike. OnInitDialog fills the lists, ShowCustomerTexts puts texts on the page, and
 * DoDataExchange only carries them back into the test record.
 */
#include "client/verification/wizard/definitionpage.h"
#include "shared/qortools/numbers.h"

namespace {
constexpr int kLongestText = 255;
using D = DefinitionDialog;
constexpr std::pair<int, CString CustomerTexts::*> kTexts[] = {
    {D::Owner, &CustomerTexts::txtInstrOwner},  {D::Company, &CustomerTexts::txtCompany},
    {D::Contact, &CustomerTexts::txtContact},   {D::Telephone, &CustomerTexts::txtPhone},
    {D::TestName, &CustomerTexts::txtTestName}, {D::ProcessFluid, &CustomerTexts::txtOpProcFluid},
    {D::TestNote, &CustomerTexts::txtTestNote}};
}  // namespace

DefinitionPage::DefinitionPage(const DialogTemplate& t, Verification& verification, TestRecord& test,
                               ScreenGroup<> group)
    : WizardPage(t, verification, std::move(group)), m_verification(verification), m_test(test) {}

bool DefinitionPage::OnInitDialog() {
    WizardPage::OnInitDialog();
    NameConditions<DefinitionDialog>(*this, m_verification.meter);
    for (const auto& [control, text] : kTexts) Item<CEdit>(control)->SetLimitText(kLongestText);
    for (const CString& fluid : m_verification.database.GetTestFluids()) Fluids().AddString(fluid);
    for (const CString& limit : m_verification.database.GetUncertaintyLimits())
        Limits().AddString(QorUtility::GetLocaleFormatedString(limit, 1));
    Fluids().SetCurSel(0);
    Limits().SetCurSel(0);
    return true;
}

void DefinitionPage::DoDataExchange(CDataExchange& dx) {
    // Loading does nothing here, so a load can't overwrite what the page shows.
    if (!dx.m_bSaveAndValidate) return;
    for (const auto& [control, text] : kTexts) DDX_Text(dx, control, m_test.*text);
    // In another spelling a listed fluid would begin a history of its own, whose first test always passes.
    const CString typed = Trimmed(GetDlgItemText(TestFluid));
    // A negative index means an unlisted fluid, which is kept as typed. Otherwise the list's own
    // text is taken: with "Water" listed, " Water" is trimmed, found and stored as "Water".
    const int listed = Fluids().FindStringExact(typed);
    m_test.txtTestFluid = listed < 0 ? typed : Fluids().GetText(listed);
    SetDlgItemText(TestFluid, m_test.txtTestFluid);
    // The fluid isn't in kTexts and so gets no SetLimitText; its length is checked here instead.
    DDV_MaxChars(dx, TestFluid, m_test.txtTestFluid, kLongestText);
}

void DefinitionPage::ShowCustomerTexts(const CustomerTexts& texts) {
    for (const auto& [control, text] : kTexts) SetDlgItemText(control, texts.*text);
}
// Goes through the same formatting call as the entries of the limit list, so the two spellings can
// agree: 5 becomes "5.0" before the locale is applied.
CString DefinitionPage::LimitText(float percent) {
    return QorUtility::GetLocaleFormatedString(Format(L"%.1f", percent), 1);
}
