// How long each screen and each tab looks live after its transmitter has fallen silent, until its banner says why, and
// until its values are back afterwards; alone, and beside the alarm log, which reads into the silence. What takes
// longer than 6 s to turn grey is marked. It takes half an hour; --gtest_filter chooses. Without a display set
// QT_QPA_PLATFORM=offscreen.
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/shell/app/commands.h"
#include "client/shell/page/configpage.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/windialog.h"
#include "client/shell/screen/winformview.h"
#include "client/views/monitoring/status/statuspage.h"
#include "platform/ui/readout.h"
#include "platform/ui/sheet.h"
#include "tests/client/views/menuwalk.h"
#include <cstdio>

namespace {
using Clock = std::chrono::steady_clock;

// Silences the transmitter while a screen is open and times how long its live values take to turn
// stale, its banner to appear and both to recover. The menu walk hands each screen to Look, which
// measures it and then the pages of its property sheets, wizards excepted. Measure notes which
// controls are live beforehand and follows just these through the silence, then waits for the loss
// to clear, so that the next measurement starts from a working line. The times are printed, not
// asserted.
template <class... Screens>
const QorGroup* GroupOf(CWnd& window) {
    const QorGroup* group = nullptr;
    // A cast that fails keeps the group found so far, so one matching type is enough; if none
    // matches, the result is null.
    const auto look = [&](const auto* screen) { group = screen ? screen->GetGroup() : group; };
    (look(dynamic_cast<const Screens*>(&window)), ...);
    return group;
}
std::set<int> LiveControls(CWnd& screen) {
    std::set<int> live;
    const QorGroup* group = GroupOf<WinFormView, WinDialog, ConfigPage, StatusPage>(screen);
    for (const auto& item : group ? group->GetItems() : QorGroup::Items()) {
        // Whatever is counted as live has to turn stale before Measure calls the screen grey, so
        // server settings and items without a good value stay out.
        if (IsServerSetting(item->id) || !item->HasGoodValue()) continue;
        for (const int id : item->controls)
            if (const CWnd* control = screen.GetDlgItem(id); control && control->IsShown() && !IsStale(*control))
                live.insert(id);
    }
    return live;
}

// The name becomes part of the test's name, so it may hold only letters, digits and underscores
// and must differ from the others.
struct Case {
    const char* name;
    int type, revision;
    Technician::Line line;
    bool isBesideLog;
};

class Silence : public MenuWalk, public testing::WithParamInterface<Case> {
protected:
    void Look(CWnd& screen) override {
        // Only a form view gets the log opened beside it; for a dialog none is opened here.
        if (GetParam().isBesideLog && dynamic_cast<WinFormView*>(&screen)) OpenScreen(L"AlarmLogView");
        Measure(screen, screen.GetWindowText());
        for (CWnd* child : screen.Items())
            if (auto* sheet = dynamic_cast<CPropertySheet*>(child); sheet && !sheet->IsWizard())
                for (int page = 0; page < sheet->GetPageCount(); ++page) {
                    // Only shown controls count as live, so a page must be the active one before
                    // it is measured.
                    sheet->SetActivePage(page);
                    Measure(*sheet->GetActivePage(), L"    " + sheet->GetPage(page)->GetTitle());
                }
    }

private:
    /// A negative time: it never happened.
    template <class Condition>
    static double After(Condition condition) {
        // A condition met after 4.2 s gives 4.2; if Wait gives up, the time spent comes back with
        // a minus sign.
        const auto begun = Clock::now();
        const double sign = Wait(condition, 60) ? 1 : -1;
        return sign * std::chrono::duration<double>(Clock::now() - begun).count();
    }
    void Measure(CWnd& screen, const CString& name) {
        constexpr double kLongest = 6;
        constexpr std::chrono::seconds kSilence{8};
        // The condition is never true, so this is a plain pause in which the screen can get its
        // values before the live ones are noted.
        Wait([] { return false; }, 3);
        const std::set<int> live = LiveControls(screen);
        // With an empty set all_of would be true at once and report a screen as grey after 0 s.
        if (live.empty()) return;
        transmitter->Misbehave({.kind = Misbehaviour::Silence});
        const auto begun = Clock::now();
        const auto isGrey = [&](int id) { return IsStale(*screen.GetDlgItem(id)); };
        const double grey = After([&] { return std::ranges::all_of(live, isGrey); });
        // The banner is looked for only once the values are grey, and grey is added so that both
        // times count from the silence: 4.0 s and another 1.5 s give 5.5 s. A banner that came
        // earlier is given the time of the grey.
        const double told = grey + After([&] { return Screen{screen}.shown(TemplateWithAdvice::Advice); });
        // Holds the silence until 8 s after its start even if both signs came sooner; otherwise a
        // quick screen would recover from a shorter silence than a slow one.
        Wait([&] { return Clock::now() > begun + kSilence; });
        transmitter->Behave();
        const double back = After(
            [&] { return std::ranges::none_of(live, isGrey) && !Screen{screen}.shown(TemplateWithAdvice::Advice); });
        // The mark appears for 6.1 s but not for exactly 6 s, and also for a negative time, where
        // the values never all turned grey.
        std::printf("%-44s %3zu values: grey after %.1f s, banner after %.1f s, back after %.1f s%s\n",
                    ToUtf8(name).c_str(), live.size(), grey, told, back, grey < 0 || grey > kLongest ? "  <<<" : "");
        std::fflush(stdout);
        Wait([] { return !CurrentGuard()->HasLoss(); }, 30);
        TakeMessages();
    }
};

TEST_P(Silence, IsSeenOnEachScreen) {
    const Case& c = GetParam();
    // A fatal failure inside ConnectTo leaves only that function; the macro ends the test too,
    // before the walk starts without a connection.
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = c.type, .revision = c.revision}, c.line));
    OpenEachScreen();
}
INSTANTIATE_TEST_SUITE_P(, Silence,
                         testing::Values(Case{"KavikcModbus", DeviceType::Kavikc, 50, Technician::ModbusRtu, false},
                                         Case{"KavikcModbusBesideLog", DeviceType::Kavikc, 50, Technician::ModbusRtu,
                                              true},
                                         Case{"KavikcHart", DeviceType::Kavikc, 50, Technician::HartRs485, false},
                                         Case{"WendHart", DeviceType::Wend, 30, Technician::HartRs485, false}),
                         [](const auto& p) { return std::string(p.param.name); });
}  // namespace
