// What a technician waits for over Bell 202: the frames of each job, which decide, and its time beside the limit: each
// different request once, with its turn on the line: ours alone, beside a master that asks each second, or with burst
// mode, too.
// The aim is 1.3 times the limit. In [] stand requests that were sent before. Without a display set
// QT_QPA_PLATFORM=offscreen.
#include "client/shell/screen/screens.h"
#include "client/views/calibration/outputs/outputs.h"
#include "client/views/configuration/curves/api.h"
#include "client/views/configuration/measurement/flow.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/diagnostics.h"
#include "client/views/monitoring/processvars.h"
#include "client/views/monitoring/totalizer.h"
#include "tests/client/transfer/transferring.h"
#include "tests/client/views/calibration/calibrating.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <cstdio>
#include <set>

namespace {
using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

// Seconds for one character of 11 bits at 1200 bits a second, about 9.2 ms. The divisor has to be
// a double, since 11 / 1200 in integers is 0.
constexpr double kCharacter = 11 / 1200.0;
// One state of the line, the parameter of the suites below. The orders go to the simulated
// transmitter with its settings. The turn is what Measure adds to the limit for a different
// request, on top of its characters.
struct Loop {
    const char* name;
    std::vector<std::string> orders;
    double turn;  ///< s
};
// The turns grow from 0.11 s to 0.305 s and, for burst, to 0.18 + 1.1 + 0.128, about 1.41 s. The
// names become part of the test names, so they have to differ and hold no spaces.
const Loop kLoops[] = {{"quiet", {}, 0.11},
                       {"master", {"master 1"}, 0.305},
                       // two burst messages, with the other master's request and its answer between them
                       {"burst", {"master 1", "burst on"}, 0.18 + 3 * 40 * kCharacter + 14 * kCharacter}};

// Adds the measuring to a fixture given as the template's argument, so that the tests on pages and
// those on transfers share one Measure. The base depends on that argument, hence the
// using-declaration for transmitter and the User:: before inherited names.
template <class User>
class JobsOf : public User, public testing::WithParamInterface<Loop> {
protected:
    using User::transmitter;
    TransmitterSettings Settings() const {
        return {.type = DeviceType::Kavikc, .revision = 50, .paced = true, .orders = GetParam().orders};
    }
    void Connected() { ASSERT_NO_FATAL_FAILURE(User::ConnectTo(Settings(), User::Bell202)); }
    /// `frames`: as many as it took so far, without the reads of alarms.
    void Measure(const char* name, int frames, const std::function<void()>& job) {
        // The transmitter collects requests from its start. Without this the job would be charged
        // with those of connecting and of earlier jobs.
        transmitter->ForgetRequests();
        const auto start = Clock::now();
        job();
        const Seconds took = Clock::now() - start;
        // Command and data together make the key, so the same command with other data counts as a
        // different request and adds to the limit.
        std::set<std::pair<int, std::vector<std::uint8_t>>> different;
        double limit = 0;
        std::string sent;
        int own = 0;
        for (const ReceivedRequest& r : transmitter->requests()) {
            // Commands 48 and 215 don't count against `frames`, but they still add to the limit
            // and appear in the printed list.
            own += r.command != 48 && r.command != 215;
            const bool isNew = different.emplace(r.command, r.data).second;
            // A request of 40 characters on the quiet line adds 0.11 + 40 * 0.00917, about 0.48 s.
            // A repeated one adds nothing here while its time is in `took`, so repetition drives
            // the printed ratio up.
            if (isNew) limit += GetParam().turn + r.characters * kCharacter;
            const std::string number = std::to_string(r.command);
            sent += isNew ? " " + number : " [" + number + "]";
        }
        std::printf("%-36s %3d frames, %5.1f s = %.2f * %4.1f s;%s\n", name, own, took.count(), took.count() / limit,
                    limit, sent.c_str());
        std::fflush(stdout);
        // The number of frames decides whether the test passes. The time and its ratio are just
        // printed.
        EXPECT_LE(own, frames) << name;
    }
    /// So that the next click falls anywhere among the scans and the status bar's reads.
    void Read(int seconds = 7) {
        // The condition never holds, so Wait runs for its full time.
        User::Wait([] { return false; }, seconds);
    }
};
using Jobs = JobsOf<ConfigTest>;
using Transfers = JobsOf<Transferring>;

// Starts with Begin instead of Connected, because connecting is the job to be measured. The second
// measurement follows at once and covers what still passes until the view shows a mass flow.
TEST_P(Jobs, Connect) {
    using namespace ConnectDialog;
    ASSERT_NO_FATAL_FAILURE(Begin(Settings()));
    See().click(HartBell202Button);
    See().type(Address, L"0");
    Measure("Connect", 7, [&] { See().click(ConnectDialog::Connect); });
    Measure("First process variables", 1,
            [&] { Wait([&] { return !See().text(ProcessVarsDialog::MassFlow).empty(); }); });
}
TEST_P(Jobs, Search) {
    using namespace ConnectDialog;
    ASSERT_NO_FATAL_FAILURE(Begin(Settings()));
    See().click(HartBell202Button);
    Measure("Search all polling addresses", 2, [&] {
        See().click(Poll);
        // The Connect button being shown ends the measurement, so the whole search is in it, up to
        // a limit of 100 s.
        Wait([&] { return See().shown(ConnectDialog::Connect); }, 100);
    });
}
// A screen counts as ready when all of its listed values have some text. The views are closed
// before a case, so that the screen of the case before doesn't add its own requests to the count.
TEST_P(Jobs, Screens) {
    const struct {
        const char* name;
        const wchar_t* screen;
        int frames;
        std::vector<int> values;
    } cases[] = {{"Process variables", L"ProcessVars", 1, {ProcessVarsDialog::MassFlow}},
                 {"Diagnostics", L"DiagnosticInfo", 4, {DiagnosticsDialog::DriveGain, DiagnosticsDialog::SensorModel}},
                 {"Totalizer", L"TotalizerControl", 3, {TotalizerDialog::kMass.total.value}}};
    Connected();
    for (const auto& c : cases) {
        CloseAllViews();
        Read();
        Measure(c.name, c.frames, [&] {
            OpenScreen(c.screen);
            Wait([&] { return std::ranges::none_of(c.values, [&](int id) { return See().text(id).empty(); }); });
        });
    }
}
TEST_P(Jobs, NewMassFlow) {
    Connected();
    // Taken before the status view opens, since the mass flow is read from this view later on.
    const CFormView* values = View();
    OpenScreen(L"StatusView");
    Read(15);
    for (int i = 0; i < 4; ++i) {
        Measure("New mass flow beside Status", 4, [&] {
            // The flows run from 10 to 13, so the text of the round before can't pass for the new
            // one: "10" doesn't start with "11".
            transmitter->Hold(0, 10 + i);
            const CString text = std::to_wstring(10 + i);
            Wait([&] { return values->GetDlgItemText(ProcessVarsDialog::MassFlow).starts_with(text); }, 100);
        });
    }
}
TEST_P(Jobs, Tabs) {
    Connected();
    CloseAllViews();
    Measure("The configuration's tabs", 91, [&] {
        Choose(ID_CONFIGURATION);
        // Names without a page in this window are skipped. The others are opened one after the
        // other within one measurement, so a request that two tabs share is new once and a
        // repetition after that.
        for (const wchar_t* name : ConfigView::PageNames())
            if (Window().FindPage(name)) Open(name);
    });
}
// Opening the page, reading and typing stay outside the measurements, which hold just the click on
// Apply and what it causes. The messages are taken after both jobs.
TEST_P(Jobs, Apply) {
    Connected();
    CloseAllViews();
    Choose(ID_CONFIGURATION);
    Screen flow = Open(L"ConfigFlow");
    Read();
    flow.type(FlowDialog::Damping, L"2");
    Measure("Apply a damping", 4, [&] { flow.click(ConfigPage::ApplyButton); });
    TakeMessages();
    Screen api = Open(L"ConfigApi");
    Read();
    api.click(ApiDialog::LetterC);
    Measure("Apply an API table", 8, [&] { api.click(ConfigPage::ApplyButton); });
    TakeMessages();
}
TEST_P(Jobs, Outputs) {
    using namespace FixDialog;
    Connected();
    Choose(ID_FIX_MA1);
    Wait([&] { return !See().text(PresentOutput).empty(); });
    // The current before any fixing. Unfix and Close both have to bring back exactly this number,
    // so it must be read before the first click on Fix.
    const double following = transmitter->Number("sfpPVCurrent");
    const auto isFixed = [&] { return transmitter->Number("sfpPVCurrent") == 12.5; };
    See().type(Level, L"12.5");
    // Fixes twice and releases the output in two ways. Closing comes last, because the round with
    // Unfix needs the dialog to stay open for the next one.
    for (const int way : {int(FixDialog::Unfix), int(IDCANCEL)}) {
        Read();
        Measure("Fix", 2, [&] { See().click(Fix); });
        TakeMessages();
        Read();
        EXPECT_TRUE(isFixed());
        Measure(way == IDCANCEL ? "Close" : "Unfix", 2, [&] { See().click(way); });
        EXPECT_EQ(transmitter->Number("sfpPVCurrent"), following);
    }
}
TEST_P(Jobs, KnownDensity) {
    Connected();
    CloseAllViews();
    Read();
    Measure("Known density, its pages", 22, [&] {
        // What to do with the pages is handed over before the command that opens them. Two steps
        // forward and a cancel visit three pages without starting a verification.
        ExpectDialog([](CWnd& pages) {
            for (const int button : {int(ID_WIZNEXT), int(ID_WIZNEXT), int(IDCANCEL)}) Screen{pages}.click(button);
        });
        Choose(ID_METER_VERIFICATION);
    });
}
TEST_P(Jobs, ResetTotal) {
    Connected();
    Choose(ID_TOTALIZER_CONTROL);
    const int total = TotalizerDialog::kMass.total.value;
    // The total has to be there before the click, or its first reading would be counted with the
    // reset.
    Wait([&] { return !See().text(total).empty(); });
    Read();
    Measure("Reset the mass total", 2, [&] { See().click(TotalizerDialog::kMass.total.reset); });
    TakeMessages();
}
// The order matters: Send takes the file that Save has just written.
TEST_P(Transfers, SaveAndSend) {
    Connected();
    Measure("Save the configuration", 67, [&] { Save("file"); });
    Measure("Send it", 141, [&] { Send("file", kAllBoxes); });
}
constexpr auto kName = [](const auto& test) { return std::string(test.param.name); };
INSTANTIATE_TEST_SUITE_P(, Jobs, testing::ValuesIn(kLoops), kName);
INSTANTIATE_TEST_SUITE_P(, Transfers, testing::Values(kLoops[0], kLoops[1]), kName);  // burst mode: too long
}  // namespace
