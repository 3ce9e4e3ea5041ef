// Pages of the configuration on a line at its real speed: from the click on a tab to the filled page, and from the
// question to the cool tab, beside the time that the characters need. Without a display set QT_QPA_PLATFORM=offscreen.
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/configuration/io/analogoutput.ids.h"
#include "client/views/configuration/io/inputmap.ids.h"
#include "client/views/configuration/applications/display.ids.h"
#include "client/views/configuration/measurement/density.ids.h"
#include "client/views/configuration/measurement/flow.ids.h"
#include "client/views/configuration/measurement/specialunits.ids.h"
#include "client/views/connect/connect.ids.h"
#include "platform/ui/messagebox.h"
#include "tests/client/views/configuration/configtest.h"

namespace {
/// The exchanges that a page is allowed; 0: not counted.
struct Budget {
    int open = 0, apply = 0;
};
struct TimedPage {
    const wchar_t* tab;
    int type, revision;
    int control;
    const wchar_t* text;  ///< null: the control is a box, and gets its next entry
    Budget hart = {}, modbus = {};
    int index = 0;  ///< a box that chooses what others show
};
constexpr TimedPage kPages[] = {
    {L"ConfigFlow", DeviceType::Kavikc, 50, FlowDialog::Damping, L"2", {14, 13}, {14, 2}},
    {L"ConfigDensity", DeviceType::Kavikc, 50, DensityDialog::K1, L"12000", {10, 7}, {6, 2}},
    {L"ConfigSpecialUnits", DeviceType::Kavikc, 50, SpecialUnitsDialog::MassTime, nullptr, {3, 5}, {4, 2}},
    {L"ConfigAnalogOutput", DeviceType::Pike, 70, AnalogOutputDialog::kSecondary.upper.value, L"3"},
    {L"ConfigDIMap", DeviceType::Pike, 70, InputMapDialog::ResetMass, nullptr},
    {L"ConfigDisplay",
     DeviceType::Pike,
     70,
     DisplayDialog::SlotOf(7),
     nullptr,
     {},
     {},
     DisplayDialog::PrecisionVariable},
};

class Pages : public ConfigTest, public testing::WithParamInterface<std::tuple<TimedPage, bool>> {
protected:
    void ConnectSlowly(const TimedPage& page, bool hart) {
        using namespace ConnectDialog;
        ASSERT_NO_FATAL_FAILURE(Begin({.type = page.type, .revision = page.revision, .paced = true}));
        See().click(hart ? HartBell202Button : ModbusRtuButton);
        if (!hart) See().click(Baud9600);
        See().type(Address, hart ? L"0" : L"1");
        See().click(ConnectDialog::Connect);
        ASSERT_EQ(app.baudRate, hart ? 1200 : 9600);
    }
    /// When the scan that is under way has ended, as it has for a user who reads before he clicks.
    void Start() {
        const DWORD quietMs = DWORD(1'000'000 / app.baudRate + 50);
        for (int seen = -1, tries = 0; seen != transmitter->traffic().requests && tries < 30; ++tries) {
            seen = transmitter->traffic().requests;
            CEvent().Lock(quietMs);
        }
        transmitter->ForgetRequests();
        before = transmitter->traffic();
        start = std::chrono::steady_clock::now();
    }
    void Stop(const char* what, double pauseMs, int allowed, double allowedPauseMs) {
        constexpr double kBits = 11;
        const double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        const Transmitter::Traffic after = transmitter->traffic();
        const double line = (after.received + after.sent - before.received - before.sent) * kBits / app.baudRate * 1000;
        // The standards' own: a HART master leaves the line to the other one, a Modbus frame ends in silence.
        const double gapMs = IsHartProtocol() ? 305 : 2 * 3.5 * kBits / 9.6;
        const int sent = after.requests - before.requests;
        pauseMs += sent * gapMs;
        std::string commands;
        for (const ReceivedRequest& r : transmitter->requests())
            commands += " " + std::to_string(r.hart ? r.command : r.first) + (r.writes ? "w" : "");
        std::printf("%-5s %6.0f ms; line %6.0f ms, pauses %5.0f ms: %.2f;%s\n", what, ms, line, pauseMs,
                    (ms - pauseMs) / line, commands.c_str());
        if (allowed)  // each as long as the mean of those sent
            std::printf("      %d exchanges sent, %d allowed: %.2f\n", sent, allowed,
                        (ms - allowedPauseMs - allowed * gapMs) / (allowed * line / sent));
    }
    Transmitter::Traffic before;
    std::chrono::steady_clock::time_point start;
};

TEST_P(Pages, OpenAndApply) {
    const auto& [page, hart] = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectSlowly(page, hart));
    CloseAllViews();
    Choose(ID_CONFIGURATION);
    Open(L"ConfigSensor");
    std::printf("%s over %s\n", ToUtf8(page.tab).c_str(), hart ? "HART" : "Modbus");
    Start();
    Screen s = Open(page.tab);
    const Budget budget = hart ? page.hart : page.modbus;
    Stop("open", 0, budget.open, 0);
    if (const auto* box = s.w.Item<CTextList>(page.index); page.index) {
        Start();
        s.pick(page.index, box->GetText(1));
        Stop("index", 0, 0, 0);
    }
    if (const auto* box = s.w.Item<CTextList>(page.control))
        s.pick(page.control, box->GetText((box->GetCurSel() + 1) % box->GetCount()));
    else
        s.type(page.control, page.text);
    static std::function<void()> onQuestion;
    onQuestion = [this] { Start(); };
    const auto recorder =
        InstallMessageBox([](HWND, const CString&, const CString&, DWORD) { return onQuestion(), IDOK; });
    s.click(ConfigPage::ApplyButton);
    constexpr double kSettleMs = 500;
    Stop("apply", hart ? 0 : kSettleMs, budget.apply, kSettleMs);
    InstallMessageBox(recorder);
    EXPECT_FALSE(IsYellow(page.tab));
}
INSTANTIATE_TEST_SUITE_P(, Pages, testing::Combine(testing::ValuesIn(kPages), testing::Bool()));
}  // namespace
