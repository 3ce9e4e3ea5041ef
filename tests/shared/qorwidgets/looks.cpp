// How screens look: a live view and a configuration page in the main frame, also at twice the font size.
#include "platform/ui/document.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoredit.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "shared/qorwidgets/qorpropertysheet.h"
#include "tests/screentest.h"

namespace {
constexpr Control edit(int id, unsigned style = 0) { return Ctl<QorEdit>(id, L"", style); }
constexpr Control value(int id, const wchar_t* text) { return Ctl<CReadout>(id, text); }
constexpr Control choice(int id) { return Ctl<QorCodeCombo>(id); }

// A page with much that can go wrong in a layout: long notes, units behind fields, hidden items
// and a box in the second column. Column() parts the two columns, so 1220 stands in the first,
// 1034 and 2402 in the second.
constexpr Line kFlow[] = {
    Row({1053, L"Flow &Direction"}, choice(1219)),
    Row({1048, L"Flow Damp"}, edit(1049), {1050, L"Sec"}),
    Row({1051, L"Flow Cal"}, edit(1052)),
    Row({1030, L"Mass Flow Cutoff"}, edit(1029), {1031, L"g/s"}),
    Row({1003, L"Mass Flow Units"}, choice(1220)),
    Row({1036, L"Mass Factor"}, edit(1037)),
    Row({1501, L"Flow Switch Variable"}, choice(1502)),
    Row({1089, L"Flow Switch Setpoint"}, edit(1284), {1317, L"Hz"}),
    Row(Ctl<QorButton>(2264, L"Enable Entrained Gas Handling")),
    Row({2265, L"NOTE:  If checked, fault action for analog, frequency and digital outputs will be set to NONE.",
         Note}),
    Column(),
    Row({1020, L"Vol Flow Type"}, choice(1222)),
    Row({1033, L"Vol Flow Cutoff"}, edit(1034), {1035, L"l/s"}),
    Same({1061, L"Std Gas Vol Flow Cutoff", Hidden}, edit(1062, Hidden), {1063, L"SCFM", Hidden}),
    Row({1019, L"Vol Flow Units"}, choice(1221)),
    Row({1040, L"Std Gas Density"}, edit(1058), {1059, L"g/cm3"}),
    Row({}, Ctl<CButton>(2387, L"Gas Wizard")),
    Row({2388, L"Helps to calculate the density of the gas @ reference conditions into the user setup units.", Note}),
    Box(2400, L"Outputs"),
    Row({2401, L"Update Rate"}, edit(2402), {2403, L"Hz"}),
    Row(Ctl<QorOnOffPic>(2404), {2405, L"Frequency Saturated"}),
    EndBox(),
    Buttons(Ctl<CButton>(IDOK, L"OK"), Ctl<CButton>(IDCANCEL, L"Cancel"), Ctl<CButton>(1874, L"Apply", Default)),
};
constexpr Line kOther[] = {Row({10, L"Density"}, edit(11))};
// The view has nothing of its own to show. Its one row is hidden, and the property sheet created
// in it brings the content.
constexpr Line kNothing[] = {Row({10, L"", Hidden})};
constexpr Line kLive[] = {
    Row(Ctl<CBanner>(1, L"The serial port is open, but the device did not respond.  Wiring should be checked.",
                     Hidden)),
    Box(1011, L"Mass"),
    Row({1023, L"Flow"}, value(1026, L"12.34560"), {1003, L"g/s"}),
    Row({1024, L"Total"}, value(1027, L"183.50000"), {1293, L"g"}),
    EndBox(),
    Box(1022, L"Other"),
    Row({1005, L"Density"}, value(1004, L"0.99820"), {1009, L"g/cm3"}),
    Row({1754, L"External Temperature"}, value(1755, L""), {1029, L"degC"}),
    EndBox(),
};
constexpr DialogTemplate kFlowPage{206, L"Flow", kFlow}, kDensityPage{207, L"Density", kOther},
    kConfigView{180, L"Configuration", kNothing}, kLiveView{179, L"Process Variables", kLive};

// The sheet is given references to the pages, so they are declared before it and outlive it.
struct ConfigView : CFormView {
    CPropertyPage flow{kFlowPage}, density{kDensityPage};
    QorPropertySheet sheet;
    ConfigView() : CFormView(kConfigView) {
        sheet.AddPage(flow);
        sheet.AddPage(density);
    }
    // The sheet needs the view as its parent window, which doesn't exist yet in the constructor.
    void OnInitialUpdate() override { sheet.Create(*this); }
};
struct LiveView : CFormView {
    LiveView() : CFormView(kLiveView) {}
};
constexpr MenuItem kItems[] = {Popup(L"&File"), {57665, L"E&xit"},      EndPopup(),
                               Popup(L"&View"), {1, L"&Configuration"}, EndPopup()};
constexpr MenuTemplate kMenus[] = {{77, kItems}};

class Looks : public ScreenTest {
protected:
    void SetUp() override { AddMenus(kMenus); }
    void TearDown() override {
        // Font scale and dark colours are global settings. They are put back here, so they don't
        // carry over to another test, even if this one fails.
        SetFontScale(1);
        SetDarkDesktop(false);
        ScreenTest::TearDown();
    }
    template <class View>
    View& Open(CMDIFrameWnd& frame, const CString& title) {
        auto view = std::make_unique<View>();
        // The reference is taken before the pointer is moved into the frame. The view itself
        // doesn't move, so it stays valid while the frame owns it.
        View& v = *view;
        auto* child = new CMDIChildWnd;
        EXPECT_TRUE(child->Create(frame, std::move(view)));
        child->SetWindowText(title);
        child->ActivateFrame();
        // Handles what is queued, so that the caller measures windows after their layout and not
        // in the middle of it.
        RunPending();
        return v;
    }
    // Builds the whole main window, measures it under awkward content and takes the picture at the
    // end. Both tests run it, so each rule on position must hold at any font scale and not for
    // certain pixel values.
    void Draw(const char* name) {
        CMDIFrameWnd frame;
        frame.Create(L"Corvane", 77);
        CStatusBar bar;
        bar.Create(frame);
        bar.SetIndicators({0, 59144, 59145});
        bar.SetPaneText(1, L"Connection:  Fjorda, Rev 4.5 ");
        bar.SetPaneIcon(1, 9002);
        bar.SetPaneText(2, L"Device Fault Status:  NO ALARMS ");
        bar.SetPaneIcon(2, 9002);
        frame.ShowWindow(SW_SHOW);
        auto& live = Open<LiveView>(frame, L"Process Variables - Fjorda, Rev 4.5");
        // Taken before the contents change, as the size that the window has to keep.
        const CRect calm = live.GetParentFrame()->GetWindowRect();
        // A very long value, an empty unit and a stale mark are the cases most likely to make a
        // layout grow or shrink.
        live.SetDlgItemText(1027, L"-123456789012345.00000");
        live.SetDlgItemText(1009, L"");
        MarkStale(*live.GetDlgItem(1004), true);
        RunPending();
        EXPECT_EQ(live.GetParentFrame()->GetWindowRect(), calm) << "whatever a value shows";
        live.ShowItems({1}, true);
        RunPending();
        // Only the width is compared, since the banner may need height. Its long text has to wrap
        // instead of widening the window.
        EXPECT_EQ(live.GetParentFrame()->GetWindowRect().Width(), calm.Width())
            << "a banner takes the width that is there";
        // The banner was hidden until now. Once shown it must stand above the first box and not on
        // top of it.
        EXPECT_LT(live.GetDlgItem(1)->GetWindowRect().top, live.GetDlgItem(1011)->GetWindowRect().top);
        auto& config = Open<ConfigView>(frame, L"Configuration Fjorda, Rev 4.5");
        auto* units = config.flow.Item<QorCodeCombo>(1220);
        // The first letter serves as the code, so the three entries get 103, 107 and 108. The
        // "107" displayed next therefore selects kg/s.
        for (auto* u : {L"g/s", L"kg/s", L"lb/min"}) units->AddMyEntry(u, u[0]);
        units->Display(L"107");
        Screen flow{config.flow};
        // Typing and clicking make two controls hot, so the picture shows changed, disabled and
        // normal fields side by side.
        flow.type(1029, L"2.5");
        flow.click(2264);
        config.flow.Item<QorOnOffPic>(2404)->Display(L"1");
        config.flow.EnableItems({1036, 1037}, false);
        config.sheet.SetTabBackgroundColor(0, 0xFFFF);
        RunPending();
        // Both screens are checked after all changes, with the banner visible and the long value
        // in place. An empty list means that no control was reported.
        EXPECT_EQ(CrowdedIds(live), std::vector<int>());
        EXPECT_EQ(CrowdedIds(config.flow), std::vector<int>());
        const auto left = [](CWnd& w, int id) { return w.GetDlgItem(id)->GetWindowRect().left; };
        // 1026 and 1004 are in different boxes, one below the other. Boxes must not each align
        // their values on their own.
        EXPECT_EQ(left(live, 1026), left(live, 1004)) << "values stand in one column, whatever their box";
        // 1034 stands free and 2402 inside the Outputs box, both in the second column, so a box's
        // border must not push its fields out of line.
        EXPECT_EQ(left(config.flow, 1034), left(config.flow, 2402));
        Screen{frame}.shot(name);
    }
};
}  // namespace

TEST_F(Looks, NothingIsCutOrCrowded) { Draw("frame"); }
TEST_F(Looks, NothingIsCutOrCrowdedAtTwiceTheFontSizeInTheDark) {
    // Both settings are made before any window exists, so the frame is built with them from the
    // start.
    SetDarkDesktop(true);
    SetFontScale(2);
    Draw("frame2");
}
