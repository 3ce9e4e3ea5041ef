// Pages of the configuration on a line at its real speed: from the click on a tab to the filled page, from the choice
// of an index to its values, and from the answered question to the cool tab. Without a display set
// QT_QPA_PLATFORM=offscreen.
//
// A row's ratio is its time, less the pauses, over the line time of the requests that it needs; the aim is 1.2 at most.
// Pauses are the standards' gaps, the settling after a Modbus write, and the rest of an exchange that was under way.
// Of the requests printed, those in [] weren't needed, and those in () are the status bar's or make sure
// that an answer comes from the right transmitter (the device ID) and to the right request (30001).
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/configuration/applications/display.h"
#include "client/views/configuration/applications/printer.h"
#include "client/views/configuration/curves/api.h"
#include "client/views/configuration/curves/curvesetup.h"
#include "client/views/configuration/curves/curvetable.h"
#include "client/views/configuration/io/analogoutput.h"
#include "client/views/configuration/io/inputmap.h"
#include "client/views/configuration/measurement/density.h"
#include "client/views/configuration/measurement/flow.h"
#include "client/views/configuration/measurement/specialunits.h"
#include "client/views/configuration/measurement/variablemapping.h"
#include "client/views/connect/connect.h"
#include "platform/ui/messagebox.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <cstdio>
#include <random>
#include <sstream>

namespace {
using Clock = std::chrono::steady_clock;
using Ms = std::chrono::duration<double, std::milli>;

/// HART commands, or the first registers of requests; "w" marks a write, "*n" a repetition. A page is read once. A
/// write is read back, and over HART the page's commands follow. What a write builds on is read once more before it: a
/// word of bits, the byte order of numbers, the units of the API page, the selected curve and cell. What is listed but
/// not sent earns no time.
struct Needed {
    const char *open, *apply, *index = "";
};
struct TimedPage {
    const wchar_t* tab;
    int type, revision;
    int control;
    const wchar_t* text;  ///< null: the control is a box, and gets its next entry
    Needed hart, modbus;  ///< hart.open null: the control exists over Modbus only
    int index = 0;        ///< a box that chooses what others show
};
// clang-format off
constexpr TimedPage kPages[] = {
    {L"ConfigFlow", DeviceType::Kavikc, 50, FlowDialog::Damping, L"2",
     {"131 132 138 209 212 33 54 195*2", "55w 54 131 132 138 209 212 33 54 195*2"},
     {"78 40017 40039*2 40072 40124 40189 40279 40366 40453 40461 41107 41159 41164 42601", "40521 40189w 40189"}},
    {L"ConfigFlow", DeviceType::Kavikc, 50, FlowDialog::MassUnits, nullptr,
     {"131 132 138 209 212 33 54 195*2", "53w 33 131 132 138 209 212 33 54 195*2"},
     {"78 40017 40039*2 40072 40124 40189 40279 40366 40453 40461 41107 41159 41164 42601", "40039w 40039"}},
    {L"ConfigDensity", DeviceType::Kavikc, 50, DensityDialog::K1, L"12000",
     {"131 188 198 216 54 33", "199w 198 131 188 198 54 33"},
     {"40040 40141 40149 40155 40193 40303", "40521 40159w 40159"}},
    {L"ConfigSpecialUnits", DeviceType::Kavikc, 50, SpecialUnitsDialog::MassTime, nullptr,
     {"130 140 212", "133w 130 130 140 212"},
     {"40052 40132 40237 42603", "40133w 40133"}},
    {L"ConfigVariableMapping", DeviceType::Kavikc, 50, VariableMappingDialog::Quaternary, nullptr,
     {"50 216", "51w 50 50"},
     {"72 40012", "40015w 40015"}},
    {L"ConfigAnalogOutput", DeviceType::Pike, 70, AnalogOutputDialog::kSecondary.upper.value, L"3",
     {"3 50 63*2 195*2 181*2 54*2", "65w 63 3 50 63*2 195*2 181*2 54*2"},
     {"40012 40205 40215 40314 41109 41167 30165 40039", "40521 40219w 40219"}},
    {L"ConfigDIMap", DeviceType::Pike, 70, InputMapDialog::ResetMass, nullptr,
     {"222 147*2 150*22", "151w 150 147*2 150*22"},
     {"41132 41178 41315 41340 41470", "41316w 41316"}},
    {L"ConfigDisplay", DeviceType::Pike, 70, DisplayDialog::SlotOf(7), nullptr,
     {"142 233*20", "234w 233 142 233*20", "142"},
     {"43221 39229 39273 43199 39295 41117 41359 41362 41470", "41124w 41124", "41367w 41367"},
     DisplayDialog::PrecisionVariable},
    {L"ConfigPrinter", DeviceType::Pike, 70, PrinterDialog::AlarmEvents, nullptr,
     {},
     {"238 41132 41371 41467 41513 41520", "41442 41442w 41442"}},
    {L"ConfigApi", DeviceType::Kavikc, 50, ApiDialog::LetterC, nullptr,
     {"216 33", "216*4 33*3 53w 217w"},
     {"40040 40351 40319 40323", "40040*4 40319 40323 40351*2 40040w 40351w"}},
    {L"ConfigEDTab1", DeviceType::Kavikc, 44, CurveSetupDialog::AlarmLimit, L"7",
     {},
     {"85*2 250*2 40040*2 40523*2 40527*3 40531*2 40564*2 40570*2 40573*2 40527w*7 40557*6",
      "40527*3 40521 40555w 40555 85*2 40527w*7 40557*6 40040 40523 40531 40564 40573 40570"}},
    {L"ConfigEDTab2", DeviceType::Kavikc, 44, CurveTableDialog::kTemperatures[1], L"33",
     {},
     {"30569*2 30571*2 85*2 40040*2 40524*2 40527*5 40531*8 40564*2 40570*2 42783*8 42787*2 40527w*7 40557*6 "
      "40528w*7 40529w*32 40533*30",
      "40527*5 40528 40528w*2 40521 40531w 40531*2 30569 30571 85 40040 40524 40564 40570"}},
};
// clang-format on
constexpr const char *kHartStatus = "48 206 210 212 230",
                     *kModbusStatus = "30419 30433 78 40366 40521 41167 42801 45000 40122 30001";
constexpr Ms kReading(3000);  // the user's, of a page or a question

Ms PauseAfter(const ReceivedRequest& write) {
    if (write.hart) return {};
    if (write.first == 40527) return Ms(50);  // it selects a curve
    const bool isCell = write.first > 40527 && write.first < 40545;
    return isCell ? Ms() : Ms(500);
}

std::multiset<std::string> Requests(const char* list) {
    std::multiset<std::string> all;
    std::istringstream words(list);
    for (std::string word; words >> word;) {
        const std::size_t star = word.find('*');
        for (int n = star == word.npos ? 1 : std::stoi(word.substr(star + 1)); n--;) all.insert(word.substr(0, star));
    }
    return all;
}

std::string NameOf(const ReceivedRequest& r) {
    return std::to_string(r.hart ? r.command : r.first) + (r.writes ? "w" : "");
}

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

public:
    static void Read() {  // so that the click falls anywhere among the scans and the status reads
        static std::random_device random;
        const auto end = Clock::now() + std::uniform_real_distribution(0.5, 4.0)(random) * kReading;
        Wait([&] { return Clock::now() > end; });
    }

protected:
    /// The worst moment for a click.
    void AwaitBusyLine() {
        const int seen = transmitter->traffic().requests;
        for (; transmitter->traffic().requests == seen; RunPending()) CEvent().LockOrMessage(2, 0, ~0u);
    }
    void Stop(const char* what, const char* list) {
        const Ms time = Clock::now() - start, character(11 * 1000.0 / app.baudRate);
        // A HART master leaves the line to the other one; over Modbus four characters of silence follow an answer.
        const Ms gap = IsHartProtocol() ? Ms(305) : Ms(int(40 * 1000.0 / app.baudRate + 1));
        std::multiset<std::string> needed = Requests(list);
        const std::multiset<std::string> status = Requests(IsHartProtocol() ? kHartStatus : kModbusStatus);
        Ms line{}, underWay{}, pauses{}, settled{};
        std::string sent;
        for (const ReceivedRequest& r : transmitter->requests()) {
            const std::string name = NameOf(r);
            const Ms begun = r.begun - start, length = r.characters * character;
            if (begun > time) break;
            if (begun < (r.hart ? gap : Ms())) {  // a HART request waits for its gap first
                underWay = std::max(Ms(), begun + length);
                continue;
            }
            const bool isNeeded = !needed.extract(name).empty();
            if (r.writes && isNeeded) {
                settled = begun + length + PauseAfter(r);
                pauses += PauseAfter(r);
            }
            const bool isStatus = !isNeeded && status.contains(name);
            sent += isNeeded ? " " + name : isStatus ? " (" + name + ")" : " [" + name + "]";
            if (!isNeeded && (!isStatus || begun + length < settled)) continue;  // within a pause it costs nothing
            line += length;
            pauses += gap;
        }
        pauses += underWay;
        std::printf("  %-5s %.2f = (%.0f - %.0f) / %.0f ms;%s\n", what, (time - pauses) / line, time.count(),
                    pauses.count(), line.count(), sent.c_str());
    }
    Clock::time_point start;
};

TEST_P(Pages, OpenAndApply) {
    const auto& [page, hart] = GetParam();
    const Needed& needed = hart ? page.hart : page.modbus;
    if (!needed.open) GTEST_SKIP();
    ASSERT_NO_FATAL_FAILURE(ConnectSlowly(page, hart));
    CloseAllViews();
    Choose(ID_CONFIGURATION);
    Open(L"ConfigSensor");
    std::printf("%s over %s\n", ToUtf8(page.tab).c_str(), hart ? "HART" : "Modbus");
    Read();
    AwaitBusyLine();
    start = Clock::now();
    Screen s = Open(page.tab);
    Stop("open", needed.open);
    Read();
    if (const auto* box = s.w.Item<CTextList>(page.index); page.index) {
        start = Clock::now();
        s.pick(page.index, box->GetText(1));
        Stop("index", needed.index);
    }
    if (const auto* box = s.w.Item<CTextList>(page.control))
        s.pick(page.control, box->GetText((box->GetCurSel() + 1) % box->GetCount()));
    else if (page.text)
        s.type(page.control, page.text);
    else
        s.click(page.control);
    static std::function<void()> answer;
    answer = [&] {
        Read();
        if (!IsHartProtocol()) AwaitBusyLine();  // it is watched while the question stands
        start = Clock::now();
    };
    const auto recorder = InstallMessageBox([](HWND, const CString&, const CString&, DWORD type) {
        answer();
        return int(type & MB_YESNO ? IDYES : IDOK);
    });
    answer();  // some pages don't ask
    s.click(ConfigPage::ApplyButton);
    Stop("apply", needed.apply);
    InstallMessageBox(recorder);
    EXPECT_FALSE(IsYellow(page.tab));
}
INSTANTIATE_TEST_SUITE_P(, Pages, testing::Combine(testing::ValuesIn(kPages), testing::Bool()));

/// Behind a gateway or a radio each answer comes late. The aims: a page in 1.3 times the time of its requests, less the
/// rest of the exchange that was under way, and Disconnect in 3 s, whatever is under way. In [] stand requests of
/// others.
class LatePages : public ConfigTest, public testing::WithParamInterface<std::tuple<TimedPage, int>> {};
TEST_P(LatePages, OpenAndDisconnect) {
    const auto& [page, latency] = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = page.type, .revision = page.revision}, ModbusRtu));
    CloseAllViews();
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(latency)});
    Wait([] { return false; }, 10);  // the server learns it from the status bar's reads
    auto start = Clock::now();
    transmitter->ForgetRequests();
    Choose(ID_CONFIGURATION);
    const Ms configuration = Clock::now() - start;
    const std::size_t configurationRequests = transmitter->requests().size();
    Open(L"ConfigSensor");
    Pages::Read();
    start = Clock::now();
    const Ms underWay = std::max(Ms(), Ms(transmitter->requests().back().begun - start) + Ms(latency));
    transmitter->ForgetRequests();
    Open(page.tab);
    const Ms opened = Clock::now() - start - underWay;
    std::string sent;
    std::multiset<std::string> own = Requests(page.modbus.open);
    int needed = 0;
    for (const ReceivedRequest& r : transmitter->requests()) {
        const bool isOwn = !own.extract(NameOf(r)).empty();
        needed += isOwn;
        sent += isOwn ? " " + NameOf(r) : " [" + NameOf(r) + "]";
    }
    Pages::Read();
    start = Clock::now();
    Choose(ID_DISCONNECT);
    const Ms disconnected = Clock::now() - start;
    std::printf(
        "%s with answers after %d ms: Configuration %.0f ms for %zu requests; open %.2f = %.0f ms for %d requests; "
        "Disconnect %.0f ms;%s\n",
        ToUtf8(page.tab).c_str(), latency, configuration.count(), configurationRequests,
        opened.count() / (needed * latency), opened.count(), needed, disconnected.count(), sent.c_str());
    TakeMessages();
}
INSTANTIATE_TEST_SUITE_P(, LatePages,
                         testing::Combine(testing::ValuesIn(std::begin(kPages) + 1, std::end(kPages)),
                                          testing::Values(200, 1000)));
}  // namespace
