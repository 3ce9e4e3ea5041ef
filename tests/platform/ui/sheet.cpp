/*
 * Tries out property sheets, both as a child of a dialog and as a modal wizard, through the clicks
 * and keys of Screen. The pages count what is called on them, and the tests read the counts
 * afterwards. A child sheet needs its view to be created first. A wizard blocks in DoModal, so
 * ExpectDialog gets the steps beforehand, and they must end by closing the dialog.
 */
#include "platform/ui/sheet.h"
#include "tests/platform/ui/pictureof.h"
#include "tests/screentest.h"
#include <functional>

namespace {
enum : int { Value = 6 };
// The first and second page have a control with the same id, so the tests address it through the
// page and not through the sheet.
constexpr Line kLines[] = {Row({5, L"Number"}, Ctl<CEdit>(Value))};
constexpr DialogTemplate kFirst{600, L"First", kLines}, kSecond{601, L"Second", kLines};

struct Page : CPropertyPage {
    using CPropertyPage::CPropertyPage;
    int number = 3, inits = 0, activations = 0;
    bool allow = true;
    // The default does nothing; calling an empty std::function would throw.
    std::function<void()> onActivation = [] {};
    // A text that is no number is refused here, which holds the page.
    void DoDataExchange(CDataExchange& dx) override { DDX_Text(dx, Value, number); }
    bool OnInitDialog() override { return ++inits, CPropertyPage::OnInitDialog(); }
    bool OnSetActive() override { return ++activations, onActivation(), true; }
    bool OnWizardNext() override { return allow; }
};
constexpr Line kNothing[] = {Row({1, L"", Hidden})};
constexpr DialogTemplate kView{602, L"View", kNothing};

class Sheets : public ScreenTest {
protected:
    // Members are destroyed in reverse order, so the pages outlive the sheet that refers to them.
    Page first{kFirst}, second{kSecond};
    CPropertySheet sheet{L"Wizard"};
    CDialog view{kView};
};
}  // namespace

TEST_F(Sheets, ChildSheetMakesItsPagesWhenTheyAreFirstShown) {
    sheet.AddPage(first);
    sheet.AddPage(second);
    view.Create();
    ASSERT_TRUE(sheet.Create(view));
    EXPECT_EQ(first.inits, 1);
    EXPECT_EQ(second.inits, 0);
    // Neither key may close a sheet that is part of another window.
    for (const UINT key : {VK_ESCAPE, VK_RETURN}) Screen{first}.key(Value, key);
    ASSERT_TRUE(first.GetSafeHwnd()) << "its view decides when the sheet closes";
    Screen{first}.type(Value, L"x");
    Screen{sheet}.tab(L"Second");
    EXPECT_EQ(sheet.GetActivePage(), &first) << "a refused value holds the page";
    // The refusal shows one message; taking it here also keeps TearDown from failing over it.
    EXPECT_EQ(TakeMessages().size(), 1u);
    Screen{first}.type(Value, L"4");
    Screen{sheet}.tab(L"Second");
    EXPECT_EQ(sheet.GetActivePage(), &second);
    EXPECT_EQ(second.inits, 1);
}

TEST_F(Sheets, TheFormerPageIsNotSeenBelowTheNextTab) {
    std::vector<std::string> seen;
    // The picture is taken inside OnSetActive, in the middle of the change of pages, where remains
    // of the first page would still be seen.
    second.onActivation = [&] { seen.push_back(PictureOf(sheet)); };
    sheet.AddPage(first);
    sheet.AddPage(second);
    view.Create();
    ASSERT_TRUE(sheet.Create(view));
    // Texts of different length would leave different remains, so equal pictures mean that neither
    // text shows.
    for (const wchar_t* text : {L"1", L"88888"}) {
        Screen{sheet}.tab(L"First");
        Screen{first}.type(Value, text);
        Screen{sheet}.tab(L"Second");
    }
    ASSERT_EQ(seen.size(), 2u);
    // EXPECT_EQ would print the bytes of both pictures on failure.
    EXPECT_TRUE(seen[0] == seen[1]);
}

TEST_F(Sheets, PagesComeAndGoWhileItIsOpen) {
    sheet.AddPage(first);
    view.Create();
    sheet.Create(view);
    sheet.AddPage(second);
    EXPECT_EQ(sheet.GetActivePage(), &first);
    EXPECT_EQ(sheet.GetTabControl()->GetItemText(1), L"Second");
    second.SetTitle(L"Other");
    EXPECT_EQ(sheet.GetTabControl()->GetItemText(1), L"Other");
    // Removing the active page destroys its window and activates the one that is left.
    sheet.RemovePage(first);
    EXPECT_EQ(sheet.GetActivePage(), &second);
    EXPECT_FALSE(first.GetSafeHwnd());
    sheet.RemovePage(second);
    EXPECT_EQ(sheet.GetPageCount(), 0);
    sheet.AddPage(first);
    EXPECT_EQ(sheet.GetActivePage(), &first);
    // The page's window was destroyed on removal, so adding it again initialises it a second time.
    EXPECT_EQ(first.inits, 2);
    {
        // A page that is destroyed while active takes itself out of the sheet, which goes back to
        // the first.
        Page brief{kSecond};
        sheet.AddPage(brief);
        sheet.SetActivePage(1);
    }
    EXPECT_EQ(sheet.GetPageCount(), 1);
    EXPECT_EQ(sheet.GetActivePage(), &first);
}

TEST_F(Sheets, WizardLargerThanTheDisplayKeepsItsPages) {
    std::vector<Line> lines(60, Row(Ctl<CEdit>(-1)));
    const DialogTemplate tall = DialogTemplate::Of(603, L"Tall", lines);
    CPropertyPage large(tall);
    for (CPropertyPage* p : {&large, static_cast<CPropertyPage*>(&first)}) sheet.AddPage(*p);
    sheet.SetWizardMode();
    ExpectDialog([&](CWnd& w) {
        Screen{w}.click(ID_WIZNEXT);
        EXPECT_TRUE(first.IsWindowVisible());
        Screen{w}.click(ID_WIZFINISH);
    });
    EXPECT_EQ(sheet.DoModal(), ID_WIZFINISH);
}

TEST_F(Sheets, AWizardsButtonsStayWhereTheyAre) {
    static constexpr Line kWideLines[] = {Row(Ctl<CEdit>(1, L"", Wide), Ctl<CEdit>(2, L"", Wide))};
    static constexpr DialogTemplate kWide{605, L"Wide", kWideLines};
    Page wide{kWide};
    for (Page* p : {&first, &wide}) sheet.AddPage(*p);
    sheet.SetWizardMode();
    ExpectDialog([&](CWnd& w) {
        RunPending();
        const CRect back = w.GetDlgItem(ID_WIZBACK)->GetWindowRect();
        Screen{w}.click(ID_WIZNEXT);
        EXPECT_EQ(w.GetDlgItem(ID_WIZBACK)->GetWindowRect(), back);
        Screen{w}.click(ID_WIZBACK);
        // A longer Finish must not shift Back between the last page and the first either.
        w.SetDlgItemText(ID_WIZFINISH, L"As long as in German");
        Screen{w}.click(ID_WIZNEXT);
        const CRect last = w.GetDlgItem(ID_WIZBACK)->GetWindowRect();
        Screen{w}.click(ID_WIZBACK);
        EXPECT_EQ(w.GetDlgItem(ID_WIZBACK)->GetWindowRect(), last);
        Screen{w}.click(IDCANCEL);
    });
    sheet.DoModal();
}

TEST_F(Sheets, WizardThatGrowsKeepsItsButtonsOnTheDisplay) {
    constexpr int kDisplay = 800;  // height where nothing is drawn
    for (const int rows : {20, 60}) {
        const std::vector<Line> lines(std::size_t(rows), Row(Ctl<CEdit>(-1)));
        const DialogTemplate high = DialogTemplate::Of(604, L"High", lines);
        CPropertyPage page(high);
        CPropertySheet wizard(L"Wizard");
        wizard.AddPage(first);
        wizard.SetWizardMode();
        ExpectDialog([&](CWnd& w) {
            const int top = w.GetWindowRect().top;
            wizard.AddPage(page);
            wizard.SetActivePage(1);
            RunPending();
            // Shows that the case is a real one: at its old top the grown window would reach below
            // the display.
            EXPECT_GT(top + w.GetWindowRect().Height(), kDisplay);
            EXPECT_LE(w.GetWindowRect().bottom, kDisplay);
            EXPECT_LE(w.GetDlgItem(ID_WIZBACK)->GetWindowRect().bottom, kDisplay);
            Screen{w}.close();
        });
        wizard.DoModal();
    }
}

TEST_F(Sheets, WizardGoesOnWhenThePageAgrees) {
    sheet.AddPage(first);
    sheet.AddPage(second);
    sheet.SetWizardMode();
    first.allow = false;
    ExpectDialog([&](CWnd& w) {
        Screen s{w};
        RunPending();
        EXPECT_TRUE(first.GetDlgItem(Value)->HasFocus());
        Screen{first}.key(Value, '\t');
        EXPECT_TRUE(w.GetDlgItem(ID_WIZNEXT)->HasFocus()) << "the sheet's buttons come after the page";
        EXPECT_FALSE(s.enabled(ID_WIZBACK));
        s.click(ID_WIZNEXT);
        EXPECT_EQ(sheet.GetActivePage(), &first);
        first.allow = true;
        s.click(ID_WIZNEXT);
        EXPECT_EQ(sheet.GetActivePage(), &second);
        EXPECT_FALSE(s.shown(ID_WIZNEXT));
        s.click(ID_WIZBACK);
        s.click(ID_WIZNEXT);
        // The message is posted, so it takes effect with RunPending, whereas SetWizardButtons
        // below works at once.
        PostMessage(w.GetSafeHwnd(), PSM_SETWIZBUTTONS, 0, PSWIZB_BACK | PSWIZB_DISABLEDFINISH);
        RunPending();
        EXPECT_FALSE(s.enabled(ID_WIZFINISH));
        sheet.SetWizardButtons(PSWIZB_FINISH);
        s.click(ID_WIZFINISH);
    });
    EXPECT_EQ(sheet.DoModal(), ID_WIZFINISH);
    // One activation on opening and one on Back; the refused Next adds none.
    EXPECT_EQ(first.activations, 2);
    EXPECT_FALSE(first.GetSafeHwnd());
}
