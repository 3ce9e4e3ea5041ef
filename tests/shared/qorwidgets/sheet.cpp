/*
 * Checks the colours of a property sheet's tabs, the error that a dialog keeps after it ends, and
 * a document template that holds a single document. The sheet tests share three pages, added in
 * SetUp before the sheet has a window; Open then creates the view first, because the sheet is
 * created on it.
 */
#include "shared/qorfault/resultcodes.h"
#include "shared/qorwidgets/qordialog.h"
#include "shared/qorwidgets/qormultidoctemplate.h"
#include "shared/qorwidgets/qorpropertysheet.h"
#include "tests/screentest.h"

namespace {
constexpr Line kLines[] = {Row({5, L"Number"}, Ctl<CEdit>(6))};
constexpr DialogTemplate kFirst{1, L"Flow", kLines}, kSecond{2, L"Density", kLines}, kThird{3, L"Temperature", kLines},
    kView{4, L"Configuration", kLines};
constexpr COLORREF yellow = 0x0000FFFF;

class QorSheets : public ScreenTest {
protected:
    CPropertyPage first{kFirst}, second{kSecond}, third{kThird};
    QorPropertySheet sheet;
    CDialog view{kView};
    void SetUp() override {
        for (auto* p : {&first, &second, &third}) sheet.AddPage(*p);
    }
    void Open() {
        view.Create();
        ASSERT_TRUE(sheet.Create(view));
    }
};
struct View : CFormView {
    View() : CFormView(kView) {}
};
constexpr MenuTemplate kMenus[] = {{128, {}}, {130, {}}};
}  // namespace

TEST_F(QorSheets, TabsHaveColoursOnceTheyExist) {
    COLORREF c = 1;
    EXPECT_FALSE(sheet.SetTabBackgroundColor(0, yellow));
    Open();
    // Three pages exist, yet index 5 is taken: the colours up to it come into being, so 4 reads as
    // 0 and reset while 6 is still refused.
    EXPECT_TRUE(sheet.SetTabBackgroundColor(5, yellow));
    EXPECT_TRUE(sheet.GetTabBackgroundColor(4, c));
    EXPECT_EQ(c, 0u);
    EXPECT_TRUE(sheet.TabBackgroundColorIsReset(4));
    EXPECT_FALSE(sheet.GetTabBackgroundColor(6, c));
    EXPECT_FALSE(sheet.SetTabBackgroundColor(-1, yellow));
    EXPECT_TRUE(sheet.ResetTabBackgroundColor(5));
    EXPECT_FALSE(sheet.IsHot());
    // One less than yellow is not hot; the colour has to match exactly.
    sheet.SetTabBackgroundColor(1, 0x0000FFFE);
    EXPECT_FALSE(sheet.IsHot());
    sheet.SetTabBackgroundColor(1, yellow);
    EXPECT_TRUE(sheet.IsHot());
    Screen{view}.shot("tabs");
}

TEST_F(QorSheets, ColourGoesWithItsPage) {
    Open();
    sheet.SetTabBackgroundColor(2, yellow);
    sheet.RemovePage(first);
    // Page 2 has moved down to 1, and its colour must not turn up at 0.
    EXPECT_TRUE(sheet.TabBackgroundColorIsReset(0));
    sheet.RemovePage(third);
    EXPECT_FALSE(sheet.IsHot());
}

TEST_F(QorSheets, DialogKeepsWhyItDied) {
    QorDialog d(kFirst);
    for (const int result : {IDOK, -1}) {
        ExpectDialog([&](CWnd&) { d.EndDialog(result); });
        EXPECT_EQ(d.DoModal(), result);
        EXPECT_EQ(d.GetDialogDeathError().GetErrorCode(),
                  result == IDOK ? QOR_E_ERRSYS_UNKNOWN : QOR_E_ERRSYS_DIALOG_ABORTED);
    }
    // The loop ended with -1, so the error is that of the second run.
    EXPECT_NE(d.GetDialogDeathError().GetErrorString(false).find(L"CDialog::DoModal = -1"), CString::npos);
}

TEST_F(QorSheets, TemplateKeepsOneDocument) {
    AddMenus(kMenus);
    CMDIFrameWnd frame;
    frame.Create(L"Corvane", 128);
    QorMultiDocTemplate t(ClassOf<CDocument, CDocument>("CDocument"), ClassOf<CMDIChildWnd, CMDIChildWnd>("Frame"),
                          ClassOf<View, CFormView>("View"));
    EXPECT_EQ(t.ChangeMenuW(999), QOR_E_LOAD_MENU_FAILED);
    EXPECT_EQ(t.ChangeMenuW(130), 0u);
    // The template has menu 130 already, and a change to the same menu counts as a failure.
    EXPECT_EQ(t.ChangeMenuW(130), QOR_E_CHANGE_MENU_FAILED);
    EXPECT_TRUE(t.OpenDocumentFile());
    EXPECT_FALSE(t.OpenDocumentFile());
    EXPECT_EQ(t.GetDocuments().size(), 1u);
}
