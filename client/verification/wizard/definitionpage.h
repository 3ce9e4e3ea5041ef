// The second page: who tests what, with which fluid and to which limit.
#pragma once
#include "client/verification/wizard/conditions.h"
#include "client/verification/wizard/pages.h"
#include "client/verification/wizard/wizard.h"

// A base for second pages: the constructor is protected, and a derived class brings the template,
// for which the public rows are ready. DefinitionDialog is a base too, so its control numbers can
// be used here unqualified.
class DefinitionPage : public WizardPage, protected DefinitionDialog {
public:
    static constexpr Line kCustomerRows[] = {
        Box(-1, L"Customer Information"),
        Row({-1, L"Instrument Owner"}, Ctl<CEdit>(Owner, L"", Wide)),
        Row({-1, L"Company"}, Ctl<CEdit>(Company, L"", Wide)),
        Row({-1, L"Contact Name/Tested By"}, Ctl<CEdit>(Contact, L"", Wide)),
        Row({-1, L"Telephone"}, Ctl<CEdit>(Telephone, L"", Wide)),
        EndBox(),
    };
    // The fluid list also takes typed text, while the limit is chosen from its list.
    static constexpr Line kTestRows[] = {
        Row({-1, L"Test Name"}, Ctl<CEdit>(TestName, L"", Wide)),
        Row({-1, L"Process Fluid"}, Ctl<CEdit>(ProcessFluid, L"", Wide)),
        Row({-1, L"Note"}, Ctl<CEdit>(TestNote, L"", Wide)),
        Row({-1, L"Test Fluid"}, Ctl<CComboBox>(TestFluid, L"", Editable)),
        Row({2520, L"Specification Uncertainty Limit"}, Ctl<CComboBox>(Limit), {2521, L"%"}),
    };

protected:
    DefinitionPage(const DialogTemplate&, Verification&, TestRecord&, ScreenGroup<>);
    bool OnInitDialog() override;  ///< fills both lists, and selects their first entries
    // Acts only when saving; showing texts is left to ShowCustomerTexts.
    void DoDataExchange(CDataExchange&) override;
    void ShowCustomerTexts(const CustomerTexts&);
    static CString LimitText(float percent);
    // Dereferences the control at once, so call it only while the page's window exists.
    CComboBox& Fluids() { return *Item<CComboBox>(TestFluid); }
    CComboBox& Limits() { return *Item<CComboBox>(Limit); }

private:
    // Both are references to objects owned elsewhere, which must outlive the page.
    Verification& m_verification;
    TestRecord& m_test;
};
