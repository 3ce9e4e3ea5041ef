// What a technician meets on a modem's line that is shared and noisy: how many pages open with gaps when one frame in
// twenty is garbled, and whether both verification wizards reach their report then, and beside another master and burst
// mode. It takes ten minutes.
#include "client/shell/screen/screens.h"
#include "client/verification/knowndensity/dialogs.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/processvars.h"
#include "platform/ui/readout.h"
#include "tests/client/verification/wizardtest.h"
#include "tests/client/views/configuration/configtest.h"
#include <cstdio>

namespace {
using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

// Opens the configuration's pages and gathers what is missing on them, first on a good line for
// comparison and then on a garbled one.
class NoisyPages : public ConfigTest {
protected:
    using Gaps = std::set<CString>;
    // Maps a page's name to the items without a good value and the messages that came up while it
    // opened. A page without either gets no entry.
    std::map<CString, Gaps> OpenAll() {
        std::map<CString, Gaps> gaps;
        for (const wchar_t* name : ConfigView::PageNames()) {
            // Null for pages that this window doesn't have, which are passed over.
            const ConfigPage* page = Window().FindPage(name);
            if (!page) continue;
            Open(name);
            for (const auto& item : page->GetGroup()->GetItems())
                if (!item->HasGoodValue()) gaps[name].insert(item->GetServerId());
            for (const CString& message : TakeMessages()) gaps[name].insert(message);
        }
        return gaps;
    }
};

TEST_F(NoisyPages, OpenWithoutGaps) {
    const TransmitterSettings settings{.type = DeviceType::Kavikc, .revision = 50};
    ASSERT_NO_FATAL_FAILURE(Configure(settings, HartRs485));
    // The gaps that are there even over RS-485 without faults. They are taken off later, so that
    // what remains is due to the noisy line.
    const auto always = OpenAll();
    Choose(ID_DISCONNECT);
    Choose(ID_CONNECT);
    See().click(ConnectDialog::HartBell202Button);
    See().type(ConnectDialog::Address, L"0");
    See().click(ConnectDialog::Connect);
    ASSERT_TRUE(app.GetTransmitter());
    // Ordered after the connection stands, so that connecting itself doesn't suffer from the
    // noise.
    transmitter->Tell("garbled 20");
    int pages = 0, failed = 0;
    for (int round = 0; round < 2; ++round) {
        Choose(ID_CONFIGURATION);
        for (auto& [name, gaps] : OpenAll()) {
            ++pages;
            // A page without gaps on the good line is absent from `always`, and at() would throw
            // for it, so contains() is asked first.
            std::erase_if(gaps,
                          [&](const CString& gap) { return always.contains(name) && always.at(name).contains(gap); });
            failed += !gaps.empty();
            for (const CString& gap : gaps) std::printf("  %s: %s\n", ToUtf8(name).c_str(), ToUtf8(gap).c_str());
        }
        // Closes the pages, so that the second round opens and reads them anew.
        CloseAllViews();
    }
    std::printf("%d of %d pages opened with gaps\n", failed, pages);
}

// A kind of disturbance and the orders that produce it. Unlike the settings of a transmitter, they
// are told after connecting.
struct Noise {
    const char* name;
    std::vector<std::string> orders;
};

class NoisyValues : public Technician, public testing::WithParamInterface<Noise> {};
TEST_P(NoisyValues, AreRenewed) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = DeviceType::Kavikc, .revision = 50, .paced = true}, Bell202));
    for (const std::string& order : GetParam().orders) transmitter->Tell(order);
    const CFormView* values = View();
    // Measures twice on the same connection: with the process variables alone, and then with the
    // status view competing for the line.
    for (const bool besideStatus : {false, true}) {
        if (besideStatus) OpenScreen(L"StatusView");
        Wait([] { return false; }, 15);
        std::printf("%s%s: a new mass flow after", GetParam().name, besideStatus ? ", with Status" : "");
        // Read after the 15 s of settling, as is the start time, so the mean and the time per
        // request cover just the ten changes.
        const int requests = transmitter->traffic().requests;
        const auto start = Clock::now();
        constexpr int kTimes = 10;
        double looksLive = 0;
        for (int i = 0; i < kTimes; ++i) {
            const auto begun = Clock::now();
            // The flows are 10 to 19 in the first pass and 30 to 39 in the second. None repeats,
            // so an old text can't pass for the new value.
            const int flow = 10 + i + 20 * besideStatus;
            transmitter->Hold(0, flow);
            const CString text = std::to_wstring(flow);
            const auto passed = [&] { return Seconds(Clock::now() - begun).count(); };
            // Besides looking for the new flow, it notes how long the former one stood there
            // without being marked stale. The longest such time of the ten changes is kept.
            const auto isNew = [&] {
                if (values->GetDlgItemText(ProcessVarsDialog::MassFlow).starts_with(text)) return true;
                if (!IsStale(*values->GetDlgItem(ProcessVarsDialog::MassFlow)))
                    looksLive = std::max(looksLive, passed());
                return false;
            };
            Wait(isNew, 100);
            std::printf(" %.0f", passed());
        }
        const double took = Seconds(Clock::now() - start).count();
        // Ten changes in 50 s with 25 requests would print 5.0 s for a change and 2.0 s for a
        // request.
        std::printf(" s: %.1f; the former one looked live for up to %.0f; an answered request each %.1f s\n",
                    took / kTimes, looksLive, took / (transmitter->traffic().requests - requests));
        std::fflush(stdout);
    }
}
INSTANTIATE_TEST_SUITE_P(, NoisyValues,
                         testing::Values(Noise{"quiet", {}}, Noise{"master", {"master 1"}},
                                         Noise{"burst", {"burst on"}}, Noise{"shared", {"master 1", "burst on"}},
                                         Noise{"garbled", {"garbled 20"}},
                                         Noise{"all", {"master 1", "burst on", "garbled 20"}}),
                         [](const auto& test) { return std::string(test.param.name); });

// Takes a verification wizard from its first page to its report on a disturbed line and prints
// when it reached each stage.
class NoisyWizards : public WizardTest, public testing::WithParamInterface<Noise> {
protected:
    void Prepare() override { transmitter->Tell("fluid water"); }
    // The views are closed before the disturbance begins, so the wizard doesn't share the line
    // with their reading.
    void Connect() {
        ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = DeviceType::Kavikc, .revision = 50}, Bell202));
        CloseAllViews();
        for (const std::string& order : GetParam().orders) transmitter->Tell(order);
    }
    // Two steps lead from the first page to the one that measures, where `collect` does the work
    // of the particular wizard; two more lead to the report. The times all count from the command,
    // so they include the stages before.
    void Measure(const char* name, int command, const std::function<void()>& collect) {
        const auto start = Clock::now();
        const auto tell = [&](const char* what) {
            std::printf("%s, %s: %s after %.0f s\n", name, GetParam().name, what,
                        std::chrono::duration<double>(Clock::now() - start).count());
        };
        Run(command, [&] {
            tell("first page");
            Next(), Next();
            collect();
            tell("measured");
            Next(), Next();
            tell("report");
            Sheet().click(ID_WIZFINISH);
        });
    }
};

TEST_P(NoisyWizards, KnownDensity) {
    ASSERT_NO_FATAL_FAILURE(Connect());
    Measure("Known density", ID_METER_VERIFICATION, [&] {
        Page().click(RunDialog::StartStop);
        // Each check moves the clock on by 4000 before it looks at the Next button, so the
        // measuring time passes quickly while the requests still take their real time. It gives up
        // after 300 s.
        EXPECT_TRUE(Wait([&] { return AdvanceClock(4000), Sheet().enabled(ID_WIZNEXT); }, 300));
        TakeMessages();
    });
}

TEST_P(NoisyWizards, StructuralIntegrity) {
    ASSERT_NO_FATAL_FAILURE(Connect());
    Measure("Structural integrity", ID_STRUCTURAL_INTEGRITY, [&] {
        // The answer is prepared before the click, because the click brings up the prompt.
        ExpectDialog([](CWnd& prompt) { Screen{prompt}.click(OutputPromptDialog::HoldOutputs); });
        Page().click(StiffnessDialog::StartAbort);
        // Moves the simulated transmitter 60 s ahead, so that the wait below is mostly for the
        // line.
        transmitter->Advance(std::chrono::seconds(60));
        EXPECT_TRUE(Wait([&] { return Sheet().enabled(ID_WIZNEXT); }, 300));
        TakeMessages();
    });
}
INSTANTIATE_TEST_SUITE_P(, NoisyWizards,
                         testing::Values(Noise{"shared", {"master 1", "burst on"}}, Noise{"garbled", {"garbled 20"}}),
                         [](const auto& test) { return std::string(test.param.name); });
}  // namespace
