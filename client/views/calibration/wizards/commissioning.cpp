// "Commissioning Wizard": what the transmitter is, what its channels are, and what drives each output.
#include "client/shell/app/app.h"
#include "client/shell/app/commands.h"
#include "client/verification/records/database.h"
#include "client/views/calibration/wizards/setuppage.h"
#include "client/views/calibration/wizards/wizards.h"
#include "shared/qorfault/qorerror.h"

namespace {
using namespace CommissioningDialog;
const ClientText IDS_COMMISSIONING(L"Commissioning Wizard");
const ClientText IDS_COMMISSIONING_TITLE(L"Commissioning - %s, Rev %s");
// Runs parallel to kTables and to the list of groups in AddChoices: entry 0 belongs to
// CWChannelPropertyPage2Group, entry 5 to CWChannelPropertyPage7Group. A change of order in one of
// them must be made in all three.
const ClientText kCaptions[] = {ClientText(L"Primary Variable (mA output 1)"),
                                ClientText(L"Secondary Variable (mA output 2)"),
                                ClientText(L"Tertiary Variable (frequency output)"),
                                ClientText(L"Quaternary Variable"),
                                ClientText(L"Discrete Output 1"),
                                ClientText(L"Discrete Input 1")};
// The code table that fills the combo of each choice page, in the order of kCaptions.
constexpr const wchar_t* kTables[] = {L"ProcVar_PV",
                                      L"ProcVar_SV",
                                      L"ProcVar_TV",
                                      L"ProcVar_QV",
                                      L"DiscreteOutput1AssignmentCode",
                                      L"DiscreteInputAssignmentCode"};

// Id of the notice that stays hidden unless the first page finds a HART connection.
constexpr int kNeedsModbus = 1004;
constexpr Line kIdentity[] = {
    Paragraph(-1, L"Check that this is the transmitter that you mean to set up."),
    Row({-1, L"Model"}, {CommissioningDialog::Model}),
    Row({-1, L"Tag"}, {Tag}),
    Row({-1, L"Sensor Serial Number"}, {SensorSerial}),
    Row(Ctl<CNotice>(kNeedsModbus, L"The commissioning wizard needs a Modbus connection.", Hidden)),
};
constexpr Line kChannels[] = {
    Paragraph(-1, L"Check that the channels are used as they are wired."),
    Row({-1, L"Channel A"}, {ChannelA}),
    Row({-1, L"Channel B"}, {ChannelB}),
    Row({-1, L"Channel C"}, {ChannelC}),
};
constexpr Line kChoice[] = {
    Paragraph(-1, L"Choose its assignment. A choice is written at once."),
    Row({Caption}, Ctl<QorCodeCombo>(Choice, L"", Wide)),
};
constexpr DialogTemplate kIdentityDialog{1934, L"", kIdentity}, kChannelsDialog{1935, L"", kChannels},
    kChoiceDialog{1936, L"", kChoice};

// The first page, which also keeps a HART user from going further. Model and tag are filled in by
// hand here, from the transmitter and the session.
struct CWPropertyPage1 : PageOf<CWPropertyPage1Group, SetupPage> {
    CWPropertyPage1() : PageOf(kIdentityDialog, IDS_COMMISSIONING) {}
    bool OnSetActive() override {
        SetDlgItemText(CommissioningDialog::Model, Connected().GetModelName());
        SetDlgItemText(Tag, Session().GetTag());
        ShowItems({kNeedsModbus}, IsHartProtocol());
        // With no flags set neither Back nor Next is available, so the pages that write can't be
        // reached over HART.
        if (IsHartProtocol()) GetSheet()->SetWizardButtons(0);
        return PageOf::OnSetActive();
    }
};

// One class for all six assignments; the index picks caption and table, and the group does the
// writing. A choice is written as soon as it is selected, and the wizard buttons come back to it
// only if that write failed.
class ChoicePage : public SetupPage {
public:
    // The number is the count of pages already in the sheet. The first choice page is added after
    // two others, so it gets 2 and the index 0; the last gets 7 and the index 5. Another page put
    // before the choices would shift every index.
    ChoicePage(int number, bool* isConfirmed, ScreenGroup<> group)
        : SetupPage(kChoiceDialog, IDS_COMMISSIONING, std::move(group)),
          m_index(number - 2),
          m_isConfirmed(*isConfirmed) {}

protected:
    bool OnInitDialog() override {
        SetDlgItemText(Caption, LoadString(kCaptions[m_index]));
        // The template leaves the combo without a table, so it is attached here, before the base
        // sets up the page.
        Combo(Choice).OnAttach(kTables[m_index]);
        return SetupPage::OnInitDialog();
    }
    bool OnPageMessage(MSG& m) override { return bool(On(m, this).Selected(Choice, &ChoicePage::OnChosen)); }
    bool OnWizardNext() override { return WriteChoice(); }
    bool OnWizardFinish() override { return WriteChoice(); }

private:
    void OnChosen() { WriteChoice(); }
    /// One that fails stays hot, and is tried again with the page.
    bool WriteChoice() {
        // Only an edit that is not yet written is hot. Returning true lets the wizard move on
        // without sending the same code again.
        if (!IsHot({Choice})) return true;
        // The user is asked before the first write of the whole wizard, and a yes holds for the
        // later pages too. A no throws the edit away and returns false, which keeps the page open.
        if (!m_isConfirmed && !(m_isConfirmed = Confirm())) return DropEdits({Choice}), false;
        // Throws std::bad_cast if the group lacks ICWChannel, so each group listed in AddChoices
        // must implement it.
        auto& channel = dynamic_cast<ICWChannel&>(*GetGroup());
        const DWORD result = Act(*this, [&] { return channel.WriteChannelVariableCode(CodeOf(Choice)); });
        if (!result) {
            // Only after a success: the edit is no longer pending, and the values are read again
            // so that the page shows what the transmitter now holds.
            Combo(Choice).ClearHot(true);
            ReadValues();
        }
        Report(result);
        return !result;
    }
    const int m_index;
    bool& m_isConfirmed;  // once for all pages
};

class CWPropertySheet : public CPropertySheet {
public:
    CWPropertySheet(const QorTransmitter& t, QorErrorHolder& error)
        : CPropertySheet(FillText(LoadString(IDS_COMMISSIONING_TITLE), {t.GetModelName(), t.GetRevisionText()})) {
        // The constructor can't return a failure, so it leaves it in the caller's error holder.
        // The pages are still added, and the caller must look at the holder before it shows the
        // sheet.
        if (const DWORD result = m_database.Open(App().GetLanguage()))
            error = m_database.ErrorOf(result, IDS_COMMISSIONING);
        SetWizardMode();
        Add<CWPropertyPage1>();
        Add<PageOf<CWChannelPropertyPage1Group, SetupPage>>(kChannelsDialog, IDS_COMMISSIONING);
        AddChoices<CWChannelPropertyPage2Group, CWChannelPropertyPage3Group, CWChannelPropertyPage4Group,
                   CWChannelPropertyPage5Group, CWChannelPropertyPage6Group, CWChannelPropertyPage7Group>();
    }

private:
    // Each page is allocated on its own, so its address stays the same while the vector grows.
    // That matters because AddPage is given the page itself.
    template <class Page, class... Arguments>
    void Add(const Arguments&... arguments) {
        AddPage(*m_pages.emplace_back(std::make_unique<Page>(arguments...)));
    }
    // The comma fold adds the pages from left to right, and GetPageCount() is read anew for each,
    // which yields 2, 3 and so on. The flag travels as a pointer because Add takes its arguments
    // by const reference, to which the page's bool& could not bind.
    template <class... Groups>
    void AddChoices() {
        (Add<PageOf<Groups, ChoicePage>>(GetPageCount(), &m_isConfirmed), ...);
    }
    CFcfvDBIF m_database;
    bool m_isConfirmed = false;
    // Declared last and so destroyed first: the pages hold a reference to m_isConfirmed, which
    // must outlive them.
    std::vector<std::unique_ptr<CPropertyPage>> m_pages;
};

const OfferCommand kOffer(ID_COMMISSIONING_WIZARD, [] {
    QorErrorHolder error;
    CWPropertySheet sheet(*Session().GetTransmitter(), error);
    // A sheet whose database did not open is never shown; the user sees the error instead.
    error ? error->ReportError() : sheet.DoModal();
});
}  // namespace
