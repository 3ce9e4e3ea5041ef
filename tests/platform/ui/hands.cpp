// What hands do without meaning it, or more often than meant.
#include "platform/ui/sheet.h"
#include "tests/screentest.h"

namespace {
enum : int { Number = 10, Unit, Day, Go };
constexpr Line kLines[] = {Row({1, L"Number"}, Ctl<CEdit>(Number)), Row({2, L"Unit"}, Ctl<CComboBox>(Unit)),
                           Row({3, L"Day"}, Ctl<CDateTimeCtrl>(Day)), Buttons(Ctl<CButton>(Go, L"Go"))};
constexpr DialogTemplate kDialog{520, L"Hands", kLines};

struct Page : CDialog {
    Page() : CDialog(kDialog) {}
    int pressed = 0;
    bool OnMessage(MSG& m) override { return On(m, this).Clicked(Go, &Page::OnGo) || CDialog::OnMessage(m); }
    bool OnInitDialog() override {
        for (auto* unit : {L"g/s", L"g/min", L"kg/s"}) Item<CComboBox>(Unit)->AddString(unit);
        Item<CComboBox>(Unit)->SetCurSel(0);
        return CDialog::OnInitDialog();
    }
    void OnGo() { ++pressed; }
};
class Hands : public ScreenTest {
protected:
    void SetUp() override { ASSERT_TRUE(page.Create()); }
    Page page;
    Screen s{page};
};
}  // namespace

TEST_F(Hands, ADoubleClickPressesItsOwnButtonTwice) {
    s.doubleClick(Go);
    EXPECT_EQ(page.pressed, 2);
}
