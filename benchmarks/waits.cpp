// How long a technician waits on a modem's line, also where others use it, and behind a slow gateway: for the end of a
// calibration, the start of the stiffness test, and until an output follows the process again. And how often the first
// try to connect beside a PLC succeeds. Choose with --gtest_filter: all of it takes half an hour.
#include "client/views/calibration/outputs/outputs.h"
#include "client/views/calibration/sensor/calibration.h"
#include "client/views/connect/connect.h"
#include "client/shell/screen/screens.h"
#include "tests/client/verification/wizardtest.h"
#include "tests/client/views/calibration/calibrating.h"
#include <cstdio>

namespace {
using Clock = std::chrono::steady_clock;

class Waits : public WizardTest {
protected:
    void Connect(TransmitterSettings settings, Line line, const std::vector<std::string>& orders) {
        ASSERT_NO_FATAL_FAILURE(ConnectTo(settings, line));
        CloseAllViews();
        for (const std::string& order : orders) transmitter->Tell(order);
    }
    void Measure(const char* what, const std::function<void()>& work) {
        transmitter->ForgetRequests();
        const auto start = Clock::now();
        work();
        const auto end = Clock::now();
        Print(what, start, end);
    }
    void Print(const char* what, Clock::time_point start, Clock::time_point end) {
        std::printf("%-34s %5.1f s;", what, std::chrono::duration<double>(end - start).count());
        for (const ReceivedRequest& r : transmitter->requests())
            if (r.begun >= start && r.begun <= end)
                std::printf(" %s%d@%.1f", r.writes ? "*" : "", r.hart ? r.command : r.first,
                            std::chrono::duration<double>(r.begun - start).count());
        std::puts("");
        std::fflush(stdout);
    }
    void Pass(int ms) {
        const auto end = Clock::now() + std::chrono::milliseconds(ms);
        Wait([&] { return Clock::now() > end; });
    }
    static void Tell() {
        for (const CString& message : TakeMessages()) std::printf("    %s\n", ToUtf8(message).c_str());
    }
    static CWnd* TrimPageOf(CWnd& view) {
        for (CWnd* child : view.Items())
            if (auto* sheet = dynamic_cast<CPropertySheet*>(child)) return sheet->GetActivePage();
        throw std::runtime_error("no pages");
    }
    const std::vector<std::string> shared{"master 1", "burst on", "garbled 20"};
};

struct Modem : Waits, testing::WithParamInterface<bool> {
    std::vector<std::string> Orders() const { return GetParam() ? shared : std::vector<std::string>(); }
};
INSTANTIATE_TEST_SUITE_P(, Modem, testing::Bool(), [](auto& i) { return i.param ? "Shared" : "Quiet"; });

TEST_P(Modem, DensityCalibration) {
    using namespace CalibrationControls;
    Connect({.type = DeviceType::Kavikc, .revision = 50, .paced = true}, Bell202, Orders());
    Choose(ID_PROCESS_VARIABLES);
    ExpectDialog([&](CWnd& dialog) {
        Screen s{dialog};
        Wait([&] { return !s.text(Density).empty(); });
        for (int i = 0; i < 6; ++i) {
            Pass(5000 + 1300 * i);
            Measure("Start a density calibration", [&] { s.click(Calibrate); });
            TakeMessages();
            const auto writes = transmitter->writes();
            Measure("Density calibration's end", [&] { Wait([&] { return s.enabled(Calibrate); }, 60); });
            const auto end = Clock::now();
            std::printf("    %s; after the calibration ended: %.1f s\n", ToUtf8(s.text(Outcome)).c_str(),
                        writes.empty() ? -1 : std::chrono::duration<double>(end - writes.back().begun).count() - 3);
        }
        s.close();
    });
    Choose(ID_CAL_DENSITY_POINT1);
    TakeMessages();
}

TEST_P(Modem, StiffnessStart) {
    Connect({.type = DeviceType::Kavikc, .revision = 50, .paced = true}, Bell202, Orders());
    Run(ID_STRUCTURAL_INTEGRITY, [&] {
        Next(), Next();
        for (int i = 0; i < 4; ++i) {
            Pass(5000 + 1300 * i);
            ExpectDialog([](CWnd& prompt) { Screen{prompt}.click(OutputPromptDialog::HoldOutputs); });
            Measure("Start the stiffness test", [&] { Page().click(StiffnessDialog::StartAbort); });
            Measure("  until it is seen to run",
                    [&] { Wait([&] { return Page().text(StiffnessDialog::StartAbort).starts_with(L"Abort"); }, 60); });
            Tell();
            Measure("Abort it", [&] { Page().click(StiffnessDialog::StartAbort); });
            Tell();
            Measure("  until it is seen to stand",
                    [&] { Wait([&] { return Page().text(StiffnessDialog::StartAbort).starts_with(L"Start"); }, 60); });
            Tell();
        }
        Sheet().close();
    });
    TakeMessages();
}

struct Gateway : Waits, testing::WithParamInterface<int> {
    void Open(int type = DeviceType::Kavikc) {
        Connect({.type = type, .revision = 50}, ModbusRtu, {});
        restoreNoticeMs = 1000;
        transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(GetParam())});
        Choose(ID_PROCESS_VARIABLES);
    }
    double Current() const { return transmitter->Number("sfpPVCurrent"); }
};
INSTANTIATE_TEST_SUITE_P(, Gateway, testing::Values(500, 700, 900), testing::PrintToStringParamName());

TEST_P(Gateway, Fix) {
    using namespace FixDialog;
    Open();
    const double following = Current();
    for (int i = 0; i < 2; ++i)
        for (const int way : {int(Unfix), int(IDCANCEL)}) {
            Choose(ID_FIX_MA1);
            Pass(3000 + 700 * i);
            See().type(Level, L"12.5");
            Measure("Fix", [&] { See().click(FixDialog::Fix); });
            Tell();
            EXPECT_EQ(Current(), 12.5);
            Pass(4000 + 900 * i);
            Measure(way == IDCANCEL ? "Close" : "Unfix", [&] { See().click(way); });
            EXPECT_EQ(Current(), following);
            Tell();
        }
}

TEST_P(Gateway, Trim) {
    using namespace TrimDialog;
    Open();
    const double following = Current();
    const auto meter = [&] { return transmitter->Number("byAnalogOutNumCode=1 sfpTrueCurrent"); };
    Choose(ID_TRIM_MA1);
    Pass(4000);
    Measure("Trim: fix at 4 mA", [&] { See().click(FixDialog::Fix); });
    Tell();
    Pass(5000);
    for (const char* step : {"Trim: 4 mA", "Trim: on to 20 mA", "Trim: 20 mA"}) {
        if (CWnd* page = TrimPageOf(*View()); page->GetDlgItem(TrimDialog::Reading))
            Screen{*page}.type(TrimDialog::Reading, std::to_wstring(meter()));
        Measure(step, [&] { See().click(TrimDialog::Next); });
        Tell();
        Pass(5000);
    }
    Measure("Trim: finish", [&] { See().click(Finish); });
    Tell();
    EXPECT_EQ(Current(), following);
}

TEST_P(Gateway, KnownDensity) {
    Open();
    auto start = Clock::now();
    Run(ID_METER_VERIFICATION, [&] {
        Print("Known density, first page", start, Clock::now());
        Measure("  second page", [&] { Next(); });
        Measure("  third page", [&] { Next(); });
        Pass(5000);
        transmitter->ForgetRequests();
        start = Clock::now();
        Sheet().close();
    });
    Print("  Cancel, with the cutoff put back", start, Clock::now());
    EXPECT_NE(transmitter->Number("sfp40149_LowDensityCutoff"), 0);
    Tell();
}

/// The first try to connect while a PLC asks.
TEST_F(Waits, ConnectBesideAPlc) {
    using namespace ConnectDialog;
    ASSERT_NO_FATAL_FAILURE(Begin({.type = DeviceType::Kavikc, .revision = 50}));
    int connected = 0, named = 0, tries = 0;
    for (const int mode : {int(ModbusRtuButton), int(ModbusAsciiButton)})
        for (const int speed : {int(Baud9600), int(Baud38400)})
            for (const char* period : {"0.05", "0.2", "0.5", "1", "3", "7"}) {
                transmitter->Tell(std::string("plc ") + period + (mode == ModbusAsciiButton ? " ascii" : ""));
                Choose(ID_CONNECT);
                See().click(mode);
                See().type(Address, L"1");
                See().click(speed);
                const auto start = Clock::now();
                See().click(ConnectDialog::Connect);
                const std::chrono::duration<double> took = Clock::now() - start;
                CString told;
                for (const CString& m : TakeMessages()) told += m;
                const bool isConnected = bool(app.GetTransmitter()),
                           isNamed = told.find(L"Another master") != told.npos;
                ++tries, connected += isConnected, named += !isConnected && isNamed;
                std::printf("%s, %d baud, a PLC each %s s: %s after %.1f s. %s\n",
                            mode == ModbusAsciiButton ? "ASCII" : "RTU", speed == Baud9600 ? 9600 : 38400, period,
                            isConnected ? "connected" : "failed", took.count(), ToUtf8(told).c_str());
                std::fflush(stdout);
                transmitter->Tell("plc 0");
                if (isConnected) Choose(ID_DISCONNECT);
                Pass(500);
            }
    std::printf("%d of %d connected, %d named the other master\n", connected, tries, named);
}
}  // namespace
