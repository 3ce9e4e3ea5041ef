// The status pages with their log, the alarm log, and the simulated status.
#include "client/device/alarms/faults.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/pause.h"
#include "client/device/kinds/statuscode.h"
#include "client/shell/screen/texts.h"
#include "client/views/configuration/applications/statussimulation.h"
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/status/status.h"
#include "client/views/monitoring/status/statuslog.h"
#include "client/views/monitoring/status/statuspage.h"
#include "tests/client/views/monitoring/watching.h"
#include <fstream>
#include <future>
#include <optional>
#include <regex>

namespace {
using Texts = std::vector<CString>;
// Red on the Informational tab alone otherwise counts as no alarm. This text is the exception that
// both tests of the status bar make.
constexpr const wchar_t* kSimulation = L"A132 - Simulation Mode Active";
constexpr auto kModbus = Technician::ModbusRtu, kHart = Technician::HartRs485;

class Sheets : public Watching {
protected:
    // The cast throws std::bad_cast when another kind of view is active, so a sheet must be open
    // before anything here is used. It is looked up at each call, so no reference is kept across a
    // closed view.
    QorPropertySheet& Sheet() { return dynamic_cast<SheetView&>(*View()).GetSheet(); }
    Screen Front() { return {*Sheet().GetActivePage()}; }
    Texts RedTabs() {
        Texts tabs;
        // A COLORREF has red in its lowest byte, so 255 is pure red. The titles come in page
        // order, and expected lists must have that order too.
        for (int i = 0; i < Sheet().GetPageCount(); ++i)
            if (COLORREF color = 0; Sheet().GetTabBackgroundColor(i, color) && color == 255)
                tabs.push_back(Sheet().GetPage(i)->GetTitle());
        return tabs;
    }
};

// ---- Status pages

class Status : public Sheets {
protected:
    QorGroup& GroupOf(int page) { return *dynamic_cast<StatusPage*>(Sheet().GetPage(page))->GetGroup(); }
    // The view has to be chosen first, because GroupOf finds the pages through it. Each page's
    // group is hurried, not just the one in front, since Lights looks at all pages at once.
    void OpenStatus() {
        Choose(ID_STATUS);
        for (int i = 0; i < Sheet().GetPageCount(); ++i) Hurry(GroupOf(i));
    }
    // The control with the id after a light's holds its text, which is the key. Hidden lights are
    // left out, and lights with equal text count once, with the color of the last one.
    std::map<CString, Color> Lights() {
        std::map<CString, Color> lights;
        for (int i = 0; i < Sheet().GetPageCount(); ++i)
            for (const CWnd* page = Sheet().GetPage(i); const int light : StatusDialog::kLights)
                if (page->GetDlgItem(light)->IsShown()) lights[page->GetDlgItemText(light + 1)] = ColorOf(*page, light);
        return lights;
    }
    Texts Those(Color color) {
        Texts texts;
        for (const auto& [text, has] : Lights())
            if (has == color) texts.push_back(text);
        return texts;
    }
    // Lights is sorted by text, so the expected texts must be sorted as well: A001 before A105, or
    // the wait runs out. One grey light is enough to fail, so each shown light must have been
    // read.
    bool Shows(const Texts& red) {
        return Wait([&] { return Those(Red) == red && Those(Grey).empty(); });
    }
    /// What the status bar tells, read anew.
    int Bar() {
        // A failed refresh becomes a status of its own, so a test that expects NoAlarm can't pass
        // on a value left from an earlier reading.
        const auto read = [t = app.GetTransmitter()] {
            return t->RefreshMonitorGroup() ? int(StatusCode::CommunicationError) : t->GetFaultStatus();
        };
        // The status is read twice, once while a LineUse for the table exists and once after it is
        // gone, and both must agree. The optional lets it end between the two reads.
        std::optional<LineUse> table(std::in_place, Need::Table);
        const int status = read();
        table.reset();
        EXPECT_EQ(read(), status);
        return status;
    }
    /// What it tells without that.
    bool BarSays(const wchar_t* faults) {
        auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
        RunPending();
        return bar.GetPaneText(bar.CommandToIndex(59145)).find(faults) != CString::npos;
    }
    /// Its characters, of which each must be followed by a zero byte.
    static std::string Log() {
        std::ifstream file(StatusLogFile());
        std::string text;
        // Bytes are taken in pairs: 0x41 0x00 gives "A", and a second byte that isn't zero gives
        // "?", so a wrong encoding shows up in the comparison. A single byte left at the end is
        // dropped, and a missing file reads as empty.
        for (char low, high; file.get(low) && file.get(high);) text += high ? '?' : low;
        return text;
    }
};

/// The simulated transmitter's code for a light's text; 0 for a bit that it has no code for.
int CodeOfLight(const CString& text) {
    // Texts without an alarm number in front are looked up here before the rules below are tried.
    // Texts can share a code, as RAM Error and RTD Error share 2.
    static const std::map<CString, int> kShort = {{L"(E)EPROM Error", 1},
                                                  {L"RAM Error", 2},
                                                  {L"RTD Error", 2},
                                                  {L"Sensor Failure", 3},
                                                  {L"Temperature Overrange", 4},
                                                  {L"Input Overrange", 5},
                                                  {L"Mass Flow Overrange", 5},
                                                  {L"Not Configured", 6},
                                                  {L"Real-time Interrupt Failure", 7},
                                                  {L"Density Overrange", 8},
                                                  {L"Transmitter Initializing/Warming Up", 9},
                                                  {L"Zero Error", 10},
                                                  {L"Zero Too Low", 11},
                                                  {L"Zero Too High", 12},
                                                  {L"Zero Too Noisy", 13},
                                                  {L"Transmitter Failed", 14},
                                                  {L"Calibration Failure (0 'C)", 14},
                                                  {L"Security Breach", 27},
                                                  {L"mA 1 Saturated", 40},
                                                  {L"mA 1 Fixed", 41},
                                                  {L"Drive Overrange", 42},
                                                  {L"Data Loss Possible (Tot and Inv)", 43},
                                                  {L"Calibration Failure (200 'C)", 43},
                                                  {L"Calibration-In-Progress", 44},
                                                  {L"Slug Flow", 45},
                                                  {L"Burst Mode", 46},
                                                  {L"Power/Reset", 47},
                                                  {L"Event 1 On", 48},
                                                  {L"Event 2 On", 49},
                                                  {L"Frequency Saturated", 50},
                                                  {L"Frequency Fixed", 51},
                                                  {L"mA 2 Saturated", 53},
                                                  {L"mA 2 Fixed", 54},
                                                  {L"Pressure Input Error", 55},
                                                  {L"Raw Elec Zero Overflow", 55},
                                                  {L"Display Readback Error", 69}};
    if (const auto known = kShort.find(text); known != kShort.end()) return known->second;
    // Index 9 is the first letter after "Discrete ". With an O there and 3 as the first digit from
    // 1 to 5, the code is 210 + 3 = 213.
    if (text.starts_with(L"Discrete"))
        return (text[9] == L'E'   ? 200
                : text[9] == L'O' ? 210
                                  : 220) +
               std::stoi(text.substr(text.find_first_of(L"12345")));
    if (text[0] != L'A') return 0;
    // stoi stops at the first character that is no digit, so "A105 - Slug Flow" gives 105 and then
    // 45, the code that the table has for "Slug Flow". "A003" stays 3.
    const int number = std::stoi(text.substr(1));
    return number < 100 ? number : number - 60;
}

struct Pages {
    const char* name;
    int type, revision;
    Technician::Line line;
    // Counts the different texts of the lights shown, which depends on the presets too: Pike 60
    // over HART has 58, but 22 with kFeatureKey at 0x80.
    std::size_t lights;
    Presets presets = {};
};
// clang-format off
const Pages kPages[] = {
    {"Wend", DeviceType::Wend, 30, kHart, 13},             {"Sorn", DeviceType::Sorn, 30, kHart, 21},
    {"TarnHart", DeviceType::Tarn, 36, kHart, 30},         {"TarnModbus", DeviceType::Tarn, 36, kModbus, 31},
    {"Larka40", DeviceType::Larka, 40, kHart, 43},         {"Kaviki37", DeviceType::Kaviki, 37, kHart, 46},
    {"Kavikc44Hart", DeviceType::Kavikc, 44, kHart, 49},   {"Kavikc44Modbus", DeviceType::Kavikc, 44, kModbus, 49},
    {"Cobalt", DeviceType::Cobalt, 45, kModbus, 43},       {"Kavikf", DeviceType::Kavikf, 41, kModbus, 44},
    {"Pike60Hart", DeviceType::Pike, 60, kHart, 58},       {"Pike60Modbus", DeviceType::Pike, 60, kModbus, 60},
    {"Pike70Hart", DeviceType::Pike, 70, kHart, 69},       {"Pike70Modbus", DeviceType::Pike, 70, kModbus, 73},
    {"Fjorda", DeviceType::Fjorda, 20, kHart, 44},         {"Quilla", DeviceType::Quilla, 10, kHart, 44},
    {"Nickel", DeviceType::Nickel, 30, kModbus, 44},       {"Kavikc50", DeviceType::Kavikc, 50, kHart, 61},
    {"Kavika50", DeviceType::Kavika, 50, kModbus, 56},     {"Larki50", DeviceType::Larki, 50, kHart, 51},
    {"Kaviki50", DeviceType::Kaviki, 50, kHart, 58},       {"CalderNOC", DeviceType::CalderNOC, 10, kModbus, 43},
    {"FjordaTwoCurrents", DeviceType::Fjorda, 20, kModbus, 46, {{"wnc31138_OutputOptionBoard", 14}}},
    {"Pike60Pulses", DeviceType::Pike, 60, kHart, 22, {{kFeatureKey, 0x80}}},
    {"Pike70Pulses", DeviceType::Pike, 70, kModbus, 55, {{kFeatureKey, 0x80}}},
};
// clang-format on
struct EveryModel : Status, testing::WithParamInterface<Pages> {};

/// A round for each binary digit of the codes: no two alarms are raised in the same rounds.
TEST_P(EveryModel, EachLightFollowsItsOwnAlarm) {
    // A fatal failure in a helper only leaves that helper. The macro ends the test as well, so
    // nothing below runs without a connection.
    ASSERT_NO_FATAL_FAILURE(Start(GetParam().type, GetParam().revision, GetParam().line, GetParam().presets));
    OpenStatus();
    EXPECT_EQ(Lights().size(), GetParam().lights);
    ASSERT_TRUE(Shows({})) << testing::PrintToString(Those(Red)) << testing::PrintToString(Those(Grey));
    // Eight rounds, for the digits 1 to 128, are enough for the largest discrete code, 225. Code 3
    // is raised in rounds 1 and 2, code 5 in rounds 1 and 4.
    for (int digit = 1; digit < 256; digit *= 2) {
        Texts raised;
        for (const auto& [text, color] : Lights())
            if (const int code = CodeOfLight(text)) {
                // Alarms without this digit are cleared explicitly, or those of the round before
                // would stay. Lights without a code get no order but are still compared below, so
                // they must not turn red.
                transmitter->Tell((code & digit ? "alarm " : "clear ") + std::to_string(code));
                if (code & digit) raised.push_back(text);
            }
        // The result is dropped on purpose: this only waits for the lights to settle, and the
        // assertion after it prints both lists if they differ.
        Shows(raised);
        ASSERT_EQ(Those(Red), raised) << digit;
        const Texts tabs = RedTabs();
        // The bar is to report an alarm when a tab other than Informational is red, or when the
        // simulation light is among those raised. With red on Informational alone, NoAlarm is
        // expected.
        const bool isFault =
            (!tabs.empty() && tabs != Texts{L"Informational"}) || std::ranges::count(raised, kSimulation);
        EXPECT_EQ(Bar(), isFault ? StatusCode::Alarm : StatusCode::NoAlarm) << digit;
    }
}
// The prefix is empty and each case takes its name from the table, as in
// EveryModel.EachLightFollowsItsOwnAlarm/Wend. The names must therefore be unique and hold only
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(, EveryModel, testing::ValuesIn(kPages), [](const auto& p) { return p.param.name; });

/// By what each bit means to the transmitter, not by our table of alarms.
struct Bits {
    const char* name;
    int type, revision;
    Technician::Line line;
    std::vector<std::pair<const char*, int>> faults;  ///< by status word or byte; its other bits are none
};
// Both lines use this list. 0x0408 makes bits 3 and 10 of the first word faults and its other 14
// bits none; with 0x0000 no bit of the word may count as a fault.
const std::vector<std::pair<const char*, int>> kKavikc50 = {
    {"wbf30419", 0x0408}, {"wbf30420", 0x7BBF}, {"wbf30421", 0xFF8C}, {"wbf30422", 0xFE0F},
    {"wbf30423", 0x0005}, {"wbf30424", 0x004C}, {"wbf30433", 0x003C}, {"wbf30434", 0x0000}};
// clang-format off
const Bits kBits[] = {
    {"Kavikc50Hart", DeviceType::Kavikc, 50, kHart, kKavikc50},
    {"Kavikc50Modbus", DeviceType::Kavikc, 50, kModbus, kKavikc50},
    {"Kaviki37Hart", DeviceType::Kaviki, 37, kHart,
     {{"byStatus00", 0x7F}, {"byStatus01", 0xBF}, {"byStatus02", 0xFF}, {"byStatus03", 0x94}, {"byStatus04", 0xFF},
      {"byStatus05", 0x0F}, {"byStatus14", 0x01}, {"byStatus15", 0x05}}},
    {"Kaviki37Modbus", DeviceType::Kaviki, 37, kModbus,
     {{"wbf30419", 0x0008}, {"wbf30420", 0x7BBF}, {"wbf30421", 0xFF8C}, {"wbf30422", 0xFE0F}, {"wbf30423", 0x0005},
      {"wbf30424", 0x0044}, {"wbf30433", 0x0000}}},
    {"Pike70Modbus", DeviceType::Pike, 70, kModbus,
     {{"wbf30421", 0xFF8C}, {"wbf30422", 0xFE2F}, {"wbf30424", 0x09DC}, {"b10228", 0x0001}}},
    {"TarnHart", DeviceType::Tarn, 36, kHart,
     {{"byStatus00", 0x7F}, {"byStatus01", 0x3F}, {"byStatus02", 0xFF}, {"byStatus03", 0x1C}}},
};
// clang-format on
struct EachBit : Status, testing::WithParamInterface<Bits> {};

TEST_P(EachBit, TellsTheSameToBarLightAndLog) {
    ASSERT_NO_FATAL_FAILURE(Start(GetParam().type, GetParam().revision, GetParam().line));
    OpenStatus();
    ASSERT_TRUE(Shows({}));
    for (const auto& [word, faults] : GetParam().faults) {
        // The width follows from the name: 8 bits for "by", 16 for "w", and a single bit for the
        // rest, such as b10228.
        const int all = std::string_view(word).starts_with("by") ? 0xFF : word[0] == 'w' ? 0xFFFF : 1;
        // All bits that are no faults are set together: for a mask of 0x0005 that is 0xFFFA. The
        // bar must stay at NoAlarm even so.
        transmitter->Set(word, all & ~faults);
        EXPECT_EQ(Bar(), StatusCode::NoAlarm) << word;
        for (int bit = 1; bit <= all; bit *= 2) {
            if (!(faults & bit)) continue;
            // The lights follow with a delay, so the ones red before are remembered. Otherwise the
            // light of the previous bit, still red, could pass for that of the new one.
            const Texts before = Those(Red);
            transmitter->Set(word, bit);
            EXPECT_EQ(Bar(), StatusCode::Alarm) << word << " " << bit;
            // Exactly one light must be red, a different one than before, its tab must fit, and
            // the last row of the log must end with its text. All of it is checked in the same
            // look.
            ASSERT_TRUE(Wait([&] {
                const Texts red = Those(Red);
                return red.size() == 1 && red != before &&
                       (RedTabs() != Texts{L"Informational"} || red[0] == kSimulation) &&
                       Log().ends_with("  " + ToUtf8(red[0]) + " \r\n");
            })) << word
                << " " << bit << testing::PrintToString(Those(Red));
        }
        // Without this the last bit would keep its light red during the next word, and the count
        // of one red light could not be reached.
        transmitter->Set(word, 0);
    }
}
INSTANTIATE_TEST_SUITE_P(, EachBit, testing::ValuesIn(kBits), [](const auto& p) { return p.param.name; });

struct BothLines : Status, testing::WithParamInterface<Technician::Line> {};
TEST_P(BothLines, AnAlarmReachesTabAndLogAndAPulledLineIsGrey) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikc, 50, GetParam()));
    OpenStatus();
    EXPECT_EQ(Sheet().GetPage(1)->GetTitle(), L"Informational");
    ASSERT_TRUE(Shows({}));
    EXPECT_EQ(Log(), "");
    transmitter->Tell("alarm A105");
    ASSERT_TRUE(Shows({L"A105 - Slug Flow"}));
    EXPECT_TRUE(BarSays(L":  ALARMS"));
    EXPECT_EQ(RedTabs(), Texts{L"Operational"});
    // The whole log must match, so a row with another text fails. The plus sign accepts the same
    // row more than once.
    EXPECT_TRUE(std::regex_match(Log(), std::regex(R"((\d\d/\d\d/\d\d \d\d:\d\d:\d\d [AP]M  A105 - Slug Flow \r\n)+)")))
        << Log();
    Screen{*View()}.shot("status");
    // With the groups inactive the pages keep their red light although the transmitter has cleared
    // the alarm. Bar, which reads anew, already gives NoAlarm, while the text in the status bar
    // has to go on agreeing with the light until the pages are read again.
    for (int i = 0; i < Sheet().GetPageCount(); ++i) GroupOf(i).SetActive(false);
    transmitter->Tell("clear A105");
    EXPECT_EQ(Bar(), StatusCode::NoAlarm);
    SendMessage(app.mainFrame, WM_FAULTS_SHARED);
    EXPECT_TRUE(BarSays(L":  ALARMS")) << "under a red light";
    for (int i = 0; i < Sheet().GetPageCount(); ++i) GroupOf(i).SetActive(true);
    ASSERT_TRUE(Shows({}));
    EXPECT_TRUE(BarSays(L"NO ALARMS"));
    EXPECT_EQ(RedTabs(), Texts());

    transmitter->Misbehave({Misbehaviour::Silence});
    EXPECT_TRUE(Wait([&] { return Those(Grey).size() == Lights().size(); }, 60));
    EXPECT_TRUE(Front().shown(TemplateWithAdvice::Advice));
    transmitter->Behave();
    Screen{Sheet()}.key(ID_TABS, VK_F1);
    EXPECT_EQ(app.topics, std::vector<DWORD>{0x20000 + 204});
    Screen{Sheet()}.key(ID_TABS, VK_ESCAPE);
    EXPECT_TRUE(Wait([&] { return !dynamic_cast<SheetView*>(View()); }));
}
TEST_P(BothLines, WhatCantBeReadIsNotKnownAndBusyIsNoFaultOfTheLine) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikc, 50, GetParam()));
    // The clock moves by 5000 before each look, so the pane gets the chance to be renewed while
    // this waits.
    const auto says = [&](int pane, const wchar_t* text) {
        auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
        return Wait([&] {
            AdvanceClock(5000);
            return bar.GetPaneText(bar.CommandToIndex(pane)).find(text) != CString::npos;
        });
    };
    // FaultPane takes the next number, 59145, which is the command that BarSays looks up.
    enum { ConnectionPane = 59144, FaultPane };
    EXPECT_TRUE(says(FaultPane, L"NO ALARMS"));
    transmitter->Tell("alarm A014");  // in 30421
    EXPECT_TRUE(says(FaultPane, L":  ALARMS"));
    const bool isHart = GetParam() == kHart;
    // Over HART a reading is picked out by its command, over Modbus by its register address, so
    // each caller gives both for the same status word.
    const auto refuse = [&](int command, int address) {
        transmitter->Misbehave(isHart ? Misbehaviour{.kind = Misbehaviour::Code, .code = 64, .command = command}
                                      : Misbehaviour{.kind = Misbehaviour::Code, .code = 2, .address = address});
    };
    // The word with A014 itself can't be read now. The bar may claim neither an alarm nor the
    // absence of one.
    refuse(215, 30421);
    EXPECT_TRUE(says(FaultPane, L"UNKNOWN"));
    // Now the word with A014 can be read again and a different one is refused. One alarm that was
    // found is enough for ALARMS, whatever the refused word might hold.
    refuse(48, 30420);
    EXPECT_TRUE(says(FaultPane, L":  ALARMS")) << "another word has it";
    EXPECT_TRUE(says(ConnectionPane, L"Kavik"));
    transmitter->Misbehave({Misbehaviour::Busy});
    EXPECT_TRUE(says(ConnectionPane, L"BUSY"));
    EXPECT_TRUE(says(FaultPane, L"UNKNOWN"));
    // Only one request is answered with busy here, picked by command or by address, and the other
    // field is -1. The status words still come through.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = isHart ? 206 : -1, .address = isHart ? -1 : 40366});
    EXPECT_TRUE(says(FaultPane, L":  ALARMS")) << "it is busy only for the update rate";
    transmitter->Behave();
    EXPECT_TRUE(says(ConnectionPane, L"Kavik"));
}
INSTANTIATE_TEST_SUITE_P(, BothLines, testing::Values(kModbus, kHart));

TEST_F(Status, ALogThatCantBeWrittenIsToldOnceAndSwitchedOff) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikc, 50, kModbus));
    // Were this byte kept in front of the row, all pairs that Log reads would be shifted by one
    // and the text below could not come out.
    std::ofstream(StatusLogFile()) << "h";  // half a character
    // The fields are in the order of SYSTEMTIME, so the 3 is the day of the week and doesn't
    // appear in the row. Hour 14 is written as 14, with PM behind it.
    ASSERT_TRUE(AppendToStatusLog(Texts{L"A107 - Power Reset Occurred"}, {2007, 10, 3, 24, 14, 5, 9}));
    EXPECT_EQ(Log(), "10/24/07 14:05:09 PM  A107 - Power Reset Occurred \r\n");
    // This text has one byte per character. The row added to it must have that too, or zero bytes
    // would turn up in the comparison below.
    std::ofstream(StatusLogFile()) << "saved by an editor\n";
    ASSERT_TRUE(AppendToStatusLog(Texts{L"A107"}, {2007, 10, 3, 24, 14, 5, 9}));
    std::string edited;
    std::getline(std::ifstream(StatusLogFile()), edited, '\r');
    EXPECT_EQ(edited, "saved by an editor\n10/24/07 14:05:09 PM  A107 ");
    // A directory in place of the file makes each attempt to write fail. The two alarms turn two
    // tabs red, yet only one message may come.
    std::filesystem::remove(StatusLogFile());
    std::filesystem::create_directory(StatusLogFile());
    transmitter->Tell("alarm A003");
    transmitter->Tell("alarm A105");
    OpenStatus();
    EXPECT_TRUE(Wait([&] { return RedTabs().size() == 2; }));
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_FALSE(app.errorLogOn);
}

TEST_F(Status, APowerResetIsClearedOnlyWhileItsTabIsInFront) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Tarn, 36, kModbus));
    OpenStatus();
    transmitter->Tell("alarm A107");
    ASSERT_TRUE(Shows({L"Power/Reset"}));
    AdvanceClock(2000);
    EXPECT_TRUE(transmitter->writes().empty());
    Screen{Sheet()}.tab(L"Informational");
    AdvanceClock(2000);
    EXPECT_TRUE(Shows({}));
    // The clock runs on after the light has gone out, to show that the clearing was written once
    // and isn't repeated.
    AdvanceClock(2000);
    EXPECT_EQ(transmitter->writes().size(), 1u);

    CloseAllViews();
    transmitter->Tell("alarm A107");
    OpenScreen(L"ProcessVars");
    EXPECT_EQ(transmitter->Number("wbf30001_TransmitterStatus1"), 0) << "the process variables clear it too";
}

TEST_F(Status, WithoutNumbersLightsStayGreyAndNothingIsWritten) {
    entersNumbers = false;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Tarn, 36, kModbus));
    transmitter->Tell("alarm A107");
    OpenStatus();
    EXPECT_TRUE(Wait([&] { return Those(Red) == Texts{L"Power/Reset"}; }));
    // Together with the red one this makes 31, the number of lights that kPages has for this model
    // over Modbus.
    EXPECT_EQ(Those(Grey).size(), 30u);
    EXPECT_TRUE(Front().shown(TemplateWithAdvice::NumberAdvice));
    Screen{*View()}.shot("statuswithoutnumbers");
    Screen{Sheet()}.tab(L"Informational");
    // In the test before, the same step with this tab in front cleared the power reset. Here it
    // must write nothing.
    AdvanceClock(2000);
    EXPECT_TRUE(transmitter->writes().empty());
}

TEST_F(Status, TroubleHidesNoLight) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikc, 50, kModbus));
    OpenStatus();
    transmitter->Misbehave({Misbehaviour::Silence});
    ASSERT_TRUE(Wait([&] { return Front().shown(TemplateWithAdvice::Advice); }));
    Screen{*View()}.shot("statustrouble");
    // Window rectangles are in screen coordinates, so the notice and the lights can be compared
    // directly. A light that is shown must end at or above the top edge of the notice.
    const int notice = Front().w.GetDlgItem(TemplateWithAdvice::Advice)->GetWindowRect().top;
    for (const int light : StatusDialog::kLights)
        EXPECT_TRUE(!Front().shown(light) || Front().w.GetDlgItem(light)->GetWindowRect().bottom <= notice) << light;
}

TEST_F(Status, WhatHasAiBlocksTellsOfTheseInPlaceOfABurst) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikp, 40, kHart));
    transmitter->Tell("alarm A106");
    OpenStatus();
    // A106 is code 46, which the lights with short texts call "Burst Mode".
    EXPECT_TRUE(Shows({L"A106 - AI/AO Simulation Active"}));
}

TEST_F(Status, TheSimulatedStatusShowsOnThePages) {
    using namespace StatusSimulationDialog;
    // These are the control ids of the check boxes, each named after its alarm.
    constexpr int kA001 = 2470, kA029 = 2487, kA105 = 2494;
    ASSERT_NO_FATAL_FAILURE(Configure({}, ServicePort));
    Screen page = Open(L"ConfigStatusSimulation");
    EXPECT_FALSE(page.enabled(kA001));
    // EnableFixedStatus has to come first, since the box of A001 is disabled until then. The cast
    // gives all three elements the type int.
    for (const int box : {int(EnableFixedStatus), kA001, kA105}) page.click(box);
    EXPECT_FALSE(page.enabled(kA029)) << "only an enhanced core has it";
    EXPECT_EQ(Apply(page).size(), 3u);
    EXPECT_EQ(TakeMessages().size(), 1u) << "the question";
    OpenStatus();
    EXPECT_TRUE(Shows({L"A001 - (E)EPROM Checksum Error (CP)", L"A105 - Slug Flow"}));
}

// ---- The alarm log

class AlarmLog : public Sheets {
protected:
    IAlarmLog& Log() { return dynamic_cast<IAlarmLog&>(*dynamic_cast<ConfigPage&>(Front().w).GetGroup()); }
    // Reads the alarms of the page in front at once, on the calling thread, and doesn't wait for
    // the page to show them. Zero means success.
    DWORD ReadAllAlarms() { return dynamic_cast<QorGroup&>(Log()).ReadSpecialData(); }
    /// "A003 red open" for each row.
    Texts Rows() {
        using namespace AlarmLogDialog;
        Texts rows;
        // The rows are filled without gaps, so the first hidden box ends the list. There are 30 at
        // most.
        for (int row = 0; row < 30 && Front().shown(BoxOf(row)); ++row)
            rows.push_back(Front().text(BoxOf(row)).substr(0, 4) +
                           std::array{L" red", L" green", L" grey"}[ColorOf(Front().w, LightOf(row))] +
                           (Front().enabled(BoxOf(row)) ? L" open" : L""));
        return rows;
    }
    bool Says(DWORD advice) {
        return Wait([&] { return AdvanceClock(500), Front().text(TemplateWithAdvice::Advice) == LoadString(advice); });
    }
    bool Lists(const Texts& rows) {
        // The clock moves on before each look, so this can't be used where a test depends on how
        // recently the rows moved.
        return Wait([&] { return AdvanceClock(500), Rows() == rows; });
    }
    // The orders are given before the log is opened, so its first reading finds them. The wait is
    // for the page in front only.
    void OpenLog(std::initializer_list<const char*> orders, Line line = kModbus) {
        Start(DeviceType::Kavikc, 50, line);
        for (const char* order : orders) transmitter->Tell(order);
        Choose(ID_ALARM_LOG);
        EXPECT_TRUE(Wait([&] { return !Front().shown(AlarmLogDialog::Reading); }));
        AdvanceClock(500);  // the user reads it
    }
};

TEST_F(AlarmLog, AnAlarmLeavesWhenItIsAcknowledgedAndCleared) {
    OpenLog({"alarm A003", "alarm A033", "clear A033", "alarm A135"});
    EXPECT_TRUE(app.alarmLogOpenedFromMenu);
    ASSERT_EQ(Rows(), (Texts{L"A003 red open", L"A033 green open"}));
    EXPECT_TRUE(Wait([&] { return RedTabs() == Texts{L"High Priority", L"Low Priority"}; }));
    Front().click(AlarmLogDialog::BoxOf(0));
    Screen{*View()}.shot("alarmlog");
    Front().click(AlarmLogDialog::BoxOf(1));
    // Both rows are still there right after the clicks. A033 is green, so already cleared, and
    // leaves with the next reading; A003 stays until it is cleared as well.
    EXPECT_EQ(Rows(), (Texts{L"A003 red", L"A033 green"}));
    EXPECT_TRUE(Lists({L"A003 red"}));
    transmitter->Tell("clear A003");
    EXPECT_TRUE(Lists({}));
    EXPECT_TRUE(Front().shown(AlarmLogDialog::NoAlarms));
    EXPECT_EQ(RedTabs(), Texts{L"Low Priority"});
    transmitter->Tell("clear A135");
    EXPECT_TRUE(Wait([&] { return AdvanceClock(500), RedTabs().empty(); })) << "the page behind is read, too";
    transmitter->Tell("alarm A135");
    Screen{Sheet()}.tab(L"Low Priority");
    EXPECT_TRUE(Lists({L"A135 red open"}));
    Front().click(StatusDialog::CloseButton);
    EXPECT_TRUE(Wait([&] { return !app.alarmLogOpenedFromMenu; }));
}

TEST_F(AlarmLog, MovesNoButtonWhileItFills) {
    OpenLog({});
    const auto height = [&] { return View()->GetParentFrame()->GetWindowRect().Height(); };
    const int before = height();
    for (const char* order : {"alarm A003", "alarm A004", "alarm A005", "alarm A008", "alarm A010", "alarm A014"})
        transmitter->Tell(order);
    EXPECT_TRUE(Wait([&] { return AdvanceClock(500), Rows().size() == 6; }));
    // A change of size may still be waiting as a message, so it is carried out before the height
    // is compared.
    RunPending();
    EXPECT_EQ(height(), before);
}

TEST_F(AlarmLog, IsReadBehindTheOpenWindowTheTabInFrontFirst) {
    Start(DeviceType::Kavikc, 50, kModbus);
    for (const char* order : {"alarm A003", "alarm A100"}) transmitter->Tell(order);
    // Each answer is delayed, so the steps below can look at the log while it is being read.
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(20)});
    Choose(ID_ALARM_LOG);
    // The register holds the index of the alarm asked for last and so tells how far the reading
    // has come.
    const auto index = [&] { return transmitter->Number("wnc41237_AlarmIndexCode"); };
    EXPECT_LT(index(), 10) << "nobody waits for the log";
    EXPECT_TRUE(Front().shown(AlarmLogDialog::Reading));
    Screen{*View()}.shot("alarmlogreading");
    EXPECT_TRUE(Wait([&] { return Rows() == Texts{L"A003 red open"}; }));
    EXPECT_LT(index(), 20) << "it is shown when it is found";
    Screen{Sheet()}.tab(L"Low Priority");
    EXPECT_TRUE(Wait([&] { return Rows() == Texts{L"A100 red open"}; }));
    // A100 has the code 100 - 60 = 40, so its row can't appear before the index has got that far.
    EXPECT_GE(index(), 40);
    See().close();
    EXPECT_TRUE(Wait([&] { return !app.alarmLogOpenedFromMenu; }, 1));
}

TEST_F(AlarmLog, OfATransmitterThatStoresAfterEachWriteComesToo) {
    Connect({.type = DeviceType::Kavikc}, kModbus);
    transmitter->Tell("alarm A033");
    transmitter->Tell("storing 0.02");
    SetPauseScale(0.1);  // it waits for that
    Choose(ID_ALARM_LOG);
    EXPECT_TRUE(Wait([&] { return !Front().shown(AlarmLogDialog::Reading); }));
    EXPECT_EQ(Rows(), Texts{L"A033 red open"});
    EXPECT_FALSE(Front().shown(TemplateWithAdvice::Advice));
}

TEST_F(AlarmLog, AClickMeansTheAlarmThatTheRowShowed) {
    OpenLog({"alarm A005"});
    transmitter->Tell("alarm A001");
    // The new data has A001 in front, but the screen still shows A005 in its first row. The click
    // must go to A005.
    ASSERT_EQ(ReadAllAlarms(), 0u);
    Front().click(AlarmLogDialog::BoxOf(0));
    EXPECT_EQ(Rows(), (Texts{L"A001 red open", L"A005 red"}));
}

TEST_F(AlarmLog, AReadThatHadBegunBeforeDoesntUndoAnAcknowledgement) {
    OpenLog({"alarm A003"});
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(20)});
    auto read = std::async(std::launch::async, [this] { return ReadAllAlarms(); });
    // Past index 10 the running read has already fetched A003, whose code is 3, as not
    // acknowledged. When it ends, that older answer must not replace the click made meanwhile.
    ASSERT_TRUE(Wait([&] { return transmitter->Number("wnc41237_AlarmIndexCode") > 10; }));
    Front().click(AlarmLogDialog::BoxOf(0));
    EXPECT_EQ(read.get(), 0u);
    EXPECT_TRUE(Log().GetListedAlarms().rows.at(0).isAcknowledged);
}

TEST_F(AlarmLog, AClickRestsWhenTheRowsHaveJustMoved) {
    OpenLog({"alarm A005"});
    Front().wheel(AlarmLogDialog::BoxOf(0));  // the pointer is there now
    transmitter->Tell("alarm A001");
    const Texts moved{L"A001 red open", L"A005 red open"};
    // The rows are compared before the clock is moved. Lists would first add 500, and then the
    // click might no longer come too soon after the move.
    ASSERT_TRUE(Wait([&] { return Rows() == moved || (AdvanceClock(500), Rows() == moved); }));
    ClickAgain();
    EXPECT_EQ(Rows(), moved);
    AdvanceClock(500);
    ClickAgain();
    // The pointer hasn't moved, so this click goes to the alarm that is now in the first row, A001
    // and not A005.
    EXPECT_EQ(Rows(), (Texts{L"A001 red", L"A005 red open"}));
}

TEST_F(AlarmLog, AClickRestsWhenANewRowHasTakenTheButtonsPlace) {
    OpenLog({"alarm A005"});
    Front().wheel(StatusDialog::CloseButton);
    transmitter->Tell("alarm A010");
    const Texts longer{L"A005 red open", L"A010 red open"};
    ASSERT_TRUE(Wait([&] { return Rows() == longer || (AdvanceClock(500), Rows() == longer); }));
    ClickAgain();
    EXPECT_EQ(Rows(), longer);
}

TEST_F(AlarmLog, AnotherMasterThatReadsItMeanwhileIsNoticed) {
    OpenLog({"alarm A003", "alarm A005"});
    ASSERT_EQ(Rows(), (Texts{L"A003 red open", L"A005 red open"}));
    // Between our choice of index 3 and the use of the status register, the index becomes 5. The
    // acknowledgement meant for A003 therefore lands on A005.
    transmitter->Tell("meanwhile wnc41237_AlarmIndexCode 5 wnc41239_AlarmStatusCode");
    Front().click(AlarmLogDialog::BoxOf(0));
    EXPECT_EQ(TakeMessages().size(), 1u) << "it isn't said that A003 is acknowledged";
    EXPECT_TRUE(Lists({L"A003 red open", L"A005 red"}));
}

TEST_F(AlarmLog, IsReadAlsoBesideAScreenThatAsksAllTheTime) {
    Start(DeviceType::Kavikc, 50, kModbus, {{"w31202_CoreProcessorDeviceType", 40}});
    Choose(ID_FINGER_PRINT);
    Choose(ID_ALARM_LOG);
    transmitter->Tell("alarm A003");
    EXPECT_TRUE(Lists({L"A003 red open"}));
}

TEST_F(AlarmLog, FailuresKeepTheRows) {
    OpenLog({"alarm A003"});
    transmitter->RefuseWrites();
    Front().click(AlarmLogDialog::BoxOf(0));
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(Rows(), Texts{L"A003 red open"});
    EXPECT_FALSE(Front().w.Item<CCheckBox>(AlarmLogDialog::BoxOf(0))->GetCheck());

    {
        // It lasts to the end of the block only, because the checks after it need the pages to
        // read by themselves again.
        const DeviceAccess access;  // the pages' own reads wait
        // Two matching requests pass and one fails. That is the third status read, the one for
        // A003.
        transmitter->Misbehave(
            {.kind = Misbehaviour::Code, .code = 4, .command = 3, .times = 1, .after = 2, .address = 41239});
        EXPECT_NE(ReadAllAlarms(), 0u);
        EXPECT_EQ(Log().GetListedAlarms().rows.size(), 1u) << "only the read of this alarm failed";
    }
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .address = 41239});
    EXPECT_TRUE(Lists({L"A003 grey open"}));
    EXPECT_TRUE(Front().shown(TemplateWithAdvice::Advice));
    transmitter->Behave();
    EXPECT_TRUE(Lists({L"A003 red open"}));
    transmitter->Misbehave({Misbehaviour::Busy});
    EXPECT_TRUE(Says(IDS_NO_VALUES));
    transmitter->Unplug();
    EXPECT_TRUE(Lists({L"A003 grey open"}));
    EXPECT_TRUE(Says(IDS_PORT_GONE));
}

TEST_F(AlarmLog, AnAlarmThatCantBeReadHidesNoLaterOne) {
    OpenLog({"alarm A003"});
    // Only the status of alarm 3 is refused, so the reading has to go on to index 5 and list A005
    // beside the grey row.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .address = 41239, .alarm = 3});
    transmitter->Tell("alarm A005");
    EXPECT_TRUE(Lists({L"A003 grey open", L"A005 red open"}));
    EXPECT_TRUE(Says(IDS_NO_VALUES)) << "those that are marked are out of date";
    Screen{*View()}.shot("alarmlogpartly");
}

TEST_F(AlarmLog, ARefusedNumberIsPassedOverButNotAllOfThem) {
    // The transmitter refuses the numbers 1 and 2. This is taken as having no such alarm, so the
    // reading goes on to 3 and gives no advice.
    OpenLog({"nolog 1", "nolog 2", "alarm A003"});
    ASSERT_EQ(Rows(), Texts{L"A003 red open"});
    EXPECT_FALSE(Front().shown(TemplateWithAdvice::Advice));
    transmitter->Tell("clear A003");
    Front().click(AlarmLogDialog::BoxOf(0));
    ASSERT_TRUE(Lists({}));
    // Now the index register refuses every number. An empty result would look like a log without
    // alarms, so the reading has to fail.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .address = 41237});
    EXPECT_NE(ReadAllAlarms(), 0u) << "no news of any alarm";
    transmitter->Behave();
}

TEST_F(AlarmLog, ShowsThirtyOfMore) {
    OpenLog({});
    // These are 36 alarms, A100 to A135. The list ends after 30 rows with code 69, which is A129.
    for (int code = 40; code <= 75; ++code) transmitter->Tell("alarm " + std::to_string(code));
    Screen{Sheet()}.tab(L"Low Priority");
    ASSERT_TRUE(Wait([&] { return AdvanceClock(500), Rows().size() == 30; }));
    EXPECT_EQ(Rows().back(), L"A129 red open");
    RunPending();
    Screen{*View()}.shot("alarmlogfull");
    EXPECT_EQ(CrowdedIds(Front().w), std::vector<int>());
}

TEST_F(AlarmLog, OverHartItSaysWhatItNeeds) {
    OpenLog({"alarm A003"}, kHart);
    EXPECT_TRUE(Front().shown(AlarmLogDialog::NeedsModbus));
    Screen{*View()}.shot("alarmloghart");
}
}  // namespace
