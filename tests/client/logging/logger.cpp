// The data logger at work.
#include "catalogue/standins.h"
#include "catalogue/variables.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/group/group.h"
#include "client/logging/variables/database.h"
#include "client/logging/variables/names.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/scansrest.h"
#include "client/views/monitoring/processvars.h"
#include "platform/base/folder.h"
#include "platform/base/locale.h"
#include "shared/qorstore/clientdatabase.h"
#include "tests/client/logging/twojobs.h"
#include <algorithm>
#include <cmath>
#include <csignal>
#include <fstream>
#include <pthread.h>
#include <set>
#include <sys/resource.h>

namespace {
using namespace DataLoggerDialog;
using namespace OverwriteDialog;
using namespace std::chrono_literals;
// Date, time and elapsed seconds take columns 0 to 2, and the logged variables follow from here.
enum : std::size_t { kFirstValue = 3 };

struct Case {
    const char* name;
    int type, revision;
    Technician::Line line;
    bool timed;
    std::size_t atLeast;  // variables
    Texts headings;       // some of them
    bool special = false, unnumbered = false;
};
struct EveryVariable : Logging, testing::WithParamInterface<Case> {
    void Prepare() override {
        transmitter->Set("wnc40041_TemperatureUnitCode", 33);
        entersNumbers = !GetParam().unnumbered;
        if (!entersNumbers) transmitter->Tell("strangers");
        // The special unit has a text of its own in the transmitter instead of a known name. The
        // German locale is set along with it, so these cases also cover files with decimal commas.
        if (!GetParam().special) return;
        transmitter->Set("wnc40039_StdOrSpclMassFlowRateUnitCode", 253);
        transmitter->Set("str40052_SpecialMassFlowUnit_Str8", "SACK/H");
        transmitter->Set("str40056_SpecialMassTotalOrInventUnit_Str8", "SACK");
        SetUserLocale(Locale::German());
    }
    // The locale would outlast the test, and later cases expect decimal points. It is reset after
    // the base class has closed everything down.
    void TearDown() override { Logging::TearDown(), SetUserLocale(Locale::English()); }
    // Finds the value without the logger's help. Outputs and a few others come from registers of
    // their own; for the rest the client database gives the code for the name, and the transmitter
    // the value for that code.
    double Expected(const CString& name) {
        const std::map<CString, const char*> outputs = {{L"mA Output 1", "sfp3xxxx_Milliamp1Level"},
                                                        {L"mA Output 2", "sfp3xxxx_Milliamp2Level"},
                                                        {L"Frequency Output", "sfp3xxxx_FrequencyLevel"}};
        if (name == L"External Temperature" && !app.IsHart()) return transmitter->Number("sfp40449");
        if (name == L"External Pressure" && !entersNumbers) return transmitter->Number("sfp40451");
        if (outputs.contains(name)) return transmitter->Number(outputs.at(name));
        if (name == L"Live Zero" && app.GetTransmitter()->IsOstra()) return transmitter->Number("sfp30293_LiveZero");
        CString code;
        EXPECT_TRUE(app.GetClientDatabase()->GetFieldValue(L"ProcessVariable", L"Code", code, {{L"Name", name}}));
        return transmitter->Value(std::stoi(code));
    }
};

TEST_P(EveryVariable, StandsUnderItsName) {
    const Case& c = GetParam();
    ASSERT_NO_FATAL_FAILURE(OpenLogger({.type = c.type, .revision = c.revision, .clockRuns = false}, c.line));
    // Each code gets a value of its own, such as 103.25 for code 3, so a value that lands under
    // another variable's heading is noticed.
    for (int code = 0; code < 100; ++code) transmitter->Hold(code, 100.25 + code);
    Texts names;
    for (const int list : {ProcessVarsList, DiagnosticsList, OutputVarsList})
        for (const CString& name : Offered(list)) names.push_back(name);
    Add(names);
    if (c.unnumbered)  // there are not slots enough for all
        for (const CString& refusal : TakeMessages())
            std::erase_if(names, [&](const CString& name) { return refusal.starts_with(name + L" is "); });
    EXPECT_GE(names.size(), c.atLeast);
    if (app.IsHart() && app.GetTransmitter()->IsOstra()) {
        EXPECT_EQ(std::ranges::count(names, L"Live Zero"), 0) << "it might be another value";
    }
    Start(c.timed, L"50");
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    // Density changes during the run, and a further record is awaited after the new value has been
    // shown. The file's last row then holds 7, so values frozen at the start would fail.
    transmitter->Hold(Variable::Density, 7);
    const int row = int(std::ranges::find(names, L"Density") - names.begin());
    ASSERT_TRUE(Wait([&] { return Shown(row, 2).starts_with(L"7"); }));
    ASSERT_TRUE(WaitForMoreRecords(c.timed));
    See().click(Stop);

    const std::vector<Texts> rows = ReadCsv(Path());
    // The five other columns are date, time, elapsed seconds, status reports and notes.
    ASSERT_EQ(rows[0].size(), names.size() + 5);
    for (const CString& heading : c.headings) EXPECT_EQ(std::ranges::count(rows[0], heading), 1) << ToUtf8(heading);
    for (std::size_t i = 0; i < names.size(); ++i) {
        SCOPED_TRACE(ToUtf8(rows[0][kFirstValue + i]));
        EXPECT_TRUE(rows[0][kFirstValue + i].starts_with(names[i] + L"("));
        EXPECT_EQ(rows[0][kFirstValue + i].ends_with(L"()"), names[i] == L"API: CTL");
        CString value = rows.back().at(kFirstValue + i);
        // Values have eight decimals, so the separator is the ninth character from the end: in
        // 7,00000000 that is index 1 of 10. It is replaced by a point below because std::stod is
        // to read it.
        ASSERT_EQ(value.find(c.special ? L',' : L'.'), value.size() - 9);
        value[value.size() - 9] = L'.';
        const double expected = Expected(DatabaseName(names[i]));
        // The tolerance grows with the value, about 1e-4 at 100. A negative expected value would
        // make it negative, so the values held above are positive.
        EXPECT_NEAR(std::stod(value), expected, expected * 1e-6);
    }
}
using enum Technician::Line;
const Texts kSpecial = {L"Mass Flow Rate(SACK/H)", L"Mass Inventory(SACK)", L"ED: Net Mass Total(SACK)",
                        L"Board Temperature(degF)"},
            kFlowOnly = {L"Flow Rate(g/s)", L"Flow Total(g)", L"Temperature(degF)"};
INSTANTIATE_TEST_SUITE_P(
    Logger, EveryVariable,
    testing::Values(
        Case{"ModbusTimed", DeviceType::Kavikc, 50, ModbusRtu, true, 40, kSpecial, true},
        Case{"HartOnChange", DeviceType::Kavikc, 50, HartRs485, false, 40, kSpecial, true},
        Case{"PikeModbusOnChange", DeviceType::Pike, 70, ModbusRtu, false, 43, {L"Frequency Input Total(l)"}},
        Case{"EarlyPikeHartTimed", DeviceType::Pike, 50, HartRs485, true, 43, {L"Drive Gain(%)"}},
        Case{"TarnModbus", DeviceType::Tarn, 36, ModbusRtu, true, 18, {L"mA Output 2(mA)"}},
        Case{"TarnHart", DeviceType::Tarn, 36, HartRs485, true, 17, {L"Drive Gain(Volts)"}},
        Case{"Unnumbered", DeviceType::Kavikc, 50, ModbusRtu, true, 25, {L"Mass Total(g)"}, false, true},
        Case{"UnnumberedTarn", DeviceType::Tarn, 36, ModbusRtu, true, 5, {L"Mass Flow Rate(g/s)"}, false, true},
        Case{"Wend", DeviceType::Wend, 20, HartRs485, true, 9, kFlowOnly},
        Case{"SornOnChange", DeviceType::Sorn, 20, HartRs485, false, 6, kFlowOnly}),
    [](const auto& c) { return c.param.name; });

struct Currents {
    const char* name;
    int type, revision, optionBoard;
    Technician::Line line;
    int command;  // that reads the second one; 0: there is none
};
struct SecondCurrent : Logging, testing::WithParamInterface<Currents> {};
INSTANTIATE_TEST_SUITE_P(Logger, SecondCurrent,
                         testing::Values(Currents{"FjordSafeOneHart", DeviceType::Fjorda, 20, 14, HartRs485, 62},
                                         Currents{"FjordSafeTwoModbus", DeviceType::Fjorda, 20, 15, ModbusRtu, 4},
                                         Currents{"FjordOneHart", DeviceType::Fjorda, 20, 9, HartRs485, 0},
                                         Currents{"EarlyKavikHart", DeviceType::Kaviki, 44, 0, HartRs485, 60}),
                         [](const auto& c) { return c.param.name; });
TEST_P(SecondCurrent, IsOfferedAndReadAsOnOutputLevels) {
    const Currents& c = GetParam();
    const std::string board = "set wnc31138 " + std::to_string(c.optionBoard);
    ASSERT_NO_FATAL_FAILURE(OpenLogger({.type = c.type, .revision = c.revision, .orders = {board}}, c.line));
    const CString name = L"mA Output 2";
    // The variable must be offered exactly when the case names a command that reads it; the case
    // with 0 ends after this check.
    ASSERT_EQ(std::ranges::count(Offered(OutputVarsList), name), c.command != 0);
    if (!c.command) return;
    transmitter->Hold(int(transmitter->Number("wnc40013_SecondaryVariableCodeHART")), 0);
    transmitter->ForgetRequests();
    Add({name});
    // Adding the variable must already read it with this command, before any run has started.
    EXPECT_GT(std::ranges::count(transmitter->requests(), c.command, &ReceivedRequest::command), 0);
    Start(true, L"20");
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    EXPECT_NEAR(std::stod(Shown(0, 2)), transmitter->Number("sfp3xxxx_Milliamp2Level"), 1e-4);
    See().click(Stop);
}

struct OverBothLines : Logging, testing::WithParamInterface<Technician::Line> {};
INSTANTIATE_TEST_SUITE_P(Logger, OverBothLines, testing::Values(ModbusRtu, HartRs485));

TEST_P(OverBothLines, RaisedStatusBitsAppearByName) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    Add({L"Density"});
    Start(true, L"20");
    ASSERT_TRUE(WaitForMoreRecords(1));
    // The alarms are raised one after the other, so a scan may catch only one of them. Such a
    // report is removed further down before the comparison.
    for (const char* order : {"alarm A105", "alarm A31"}) transmitter->Tell(order);
    ASSERT_TRUE(WaitForMoreRecords(4));
    // Only the status read that brings A105 is refused. The other alarm keeps its name in the
    // report, with a remark that the list isn't complete.
    transmitter->Misbehave(
        {.kind = Misbehaviour::Busy, .command = app.IsHart() ? 48 : -1, .address = app.IsHart() ? -1 : 30421});
    ASSERT_TRUE(WaitForMoreRecords(4));
    See().click(Stop);
    std::vector<CString> reports;
    // Takes the status column only where it differs from the row before, so the number of records
    // between two changes doesn't matter.
    for (const Texts& row : ReadCsv(Path()))
        if (row[0] != L"Date" && (reports.empty() || reports.back() != row.back())) reports.push_back(row.back());
    for (const wchar_t* one : {L"A105 - Slug Flow", L"A031 - Low Power"}) std::erase(reports, one);  // a scan between
    EXPECT_EQ(reports, (Texts{L"", L"A105 - Slug Flow -- A031 - Low Power",
                              L"A031 - Low Power -- Not all alarms could be read"}));
}

TEST_P(OverBothLines, WhatWasNotMeasuredIsNeitherLoggedNorCounted) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({.link = (registry.folder() / "port").string()}, GetParam()));
    transmitter->Hold(Variable::MassFlow, 10);
    Add({L"Mass Flow Rate", L"Drive Gain"});
    Start(true, L"20");
    const auto shows = [&](const wchar_t* text) { return Wait([&] { return Shown(0, 2) == text; }, 40); };
    ASSERT_TRUE(shows(L"10.00000000"));
    // A NAN is shown as such, but must not enter the average, the minimum or the maximum, or it
    // would spoil them for the rest of the run.
    transmitter->Hold(Variable::MassFlow, NAN);
    ASSERT_TRUE(shows(L"NAN"));
    transmitter->Unplug();
    ASSERT_TRUE(Wait([&] { return Shown(0, 2) == L"- -" && Shown(1, 2) == L"- -"; }));
    transmitter->Hold(Variable::MassFlow, 30);
    transmitter->Plug();
    ASSERT_TRUE(shows(L"30.00000000"));
    See().click(Stop);

    std::map<CString, int> counts;
    for (const Texts& row : ReadCsv(Path())) ++counts[row[kFirstValue]];
    EXPECT_GT(counts[L""], 0);
    const double tens = counts[L"10.00000000"], thirties = counts[L"30.00000000"];
    // The average is worked out again from the rows in the file: 30 records of 10 and 10 records
    // of 30 give 600 / 40 = 15. Rows that are empty or hold a NAN count for nothing.
    EXPECT_NEAR(std::stod(Shown(0, 3)), (10 * tens + 30 * thirties) / (tens + thirties), 1e-3);
    EXPECT_EQ((Texts{Shown(0, 4), Shown(0, 5)}), (Texts{L"10.000000", L"30.000000"}));
}

TEST_P(OverBothLines, OnChangeASteadyValueGivesNoRecords) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    Add({L"Density"});
    See().click(LogStatus);
    Start(false, L"20");
    transmitter->ForgetRequests();
    // More than 25 requests show that the value was polled again and again, so the few records
    // aren't due to an idle line.
    ASSERT_TRUE(Wait([&] { return transmitter->requests().size() > 25; }));
    See().click(Stop);
    EXPECT_LE(Records(), 3) << "the start's read, and the subscription's first values";
}

TEST_P(OverBothLines, OnChangeAnAlarmThatHasArrivedIsLoggedThoughItIsOver) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    const auto isStatus = [&](const ReceivedRequest& r) {
        // Over Modbus the status may come within a larger block, so any read counts whose range
        // includes 30421.
        return r.hart ? r.command == 48 : r.first <= 30421 && 30421 < r.first + r.count;
    };
    Add({L"Density"});
    // The delay leaves time to end the alarm between the arrival of the request and its answer.
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 20ms});
    Start(false, app.IsHart() ? L"30000" : L"20");  // over HART the values' own reads would see it
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    const LineUse busy(Need::Token);  // the status bar asks nothing
    transmitter->ForgetRequests();
    ASSERT_TRUE(Wait([&] { return std::ranges::count_if(transmitter->requests(), isStatus) > 1; }));
    transmitter->Tell("alarm A105");
    // Cleared after the alarm was raised, so the status request found next is surely one that
    // arrived later and can tell it.
    transmitter->ForgetRequests();
    while (std::ranges::none_of(transmitter->requests(), isStatus)) std::this_thread::yield();
    transmitter->Tell("clear A105");  // while the answer is on its way
    EXPECT_TRUE(Wait([&] { return ReadUtf16(Path()).find(L"A105") != CString::npos; }, 10));
    See().click(Stop);
}

TEST_P(OverBothLines, RowsStandInTheOrderOfTheirTimes) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    Add({L"Density"});
    See().click(LogStatus);
    // An answer takes three times as long as the update rate, so a record is nearly constantly
    // waiting for its values.
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 60ms});
    Start(true, L"20");
    for (int i = 0; i < 30; ++i) {
        transmitter->ForgetRequests();
        while (transmitter->requests().empty()) std::this_thread::yield();
        // The note gets its time after the pending record got its own. It must not overtake that
        // record in the file, or the elapsed times would run backwards.
        See().type(NoteText, L"valve shut\n");  // while a record is under way
        ASSERT_TRUE(WaitForMoreRecords(1));
    }
    See().click(Stop);
    double last = 0;
    std::set<double> starts;
    for (const Texts& row : ReadCsv(Path())) {
        if (row[0] == L"Date") continue;
        const double elapsed = std::stod(row[2]);
        EXPECT_GE(elapsed, last) << ToUtf8(row.back());
        last = elapsed;
        // The time of day minus the elapsed time gives the second at which the run began: 07 and
        // 2.3 give 4.7. It should be the same for each row, apart from the fraction that the whole
        // seconds leave out.
        starts.insert(std::stoi(row[1].substr(row[1].rfind(L':') + 1)) - elapsed);
    }
    // When the minute turns, the seconds drop by 60 and so does the result. A spread of 59.6
    // therefore means 0.4, which is why the smaller of spread and 60 - spread counts.
    const double spread = *starts.rbegin() - *starts.begin();
    EXPECT_LT(std::min(spread, 60 - spread), 1.002) << "the time of day is a second off";
}

TEST_F(Logging, OverHartValuesComeAsSoonAsTheTransmitterAnswersAgain) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, HartRs485));
    Add({L"Mass Flow Rate"});
    Start(true, L"300");
    ASSERT_TRUE(WaitForMoreRecords(3));
    using Clock = std::chrono::steady_clock;
    const auto begun = Clock::now();
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    transmitter->ForgetRequests();
    // More than five unanswered requests make a silence of several seconds, long enough for
    // records that are due to pile up.
    ASSERT_TRUE(Wait([&] { return transmitter->requests().size() > 5; }));  // each waits for 2 s
    transmitter->Behave();
    const auto answers = Clock::now();
    transmitter->Hold(Variable::MassFlow, 77);
    ASSERT_TRUE(Wait([&] { return Shown(0, 2).starts_with(L"77"); }));
    // The new value must come in less than half the time of the silence. A run that first worked
    // off what it had missed would take longer.
    EXPECT_LT(Clock::now() - answers, (answers - begun) / 2);
    ASSERT_TRUE(WaitForMoreRecords(3));
    EXPECT_EQ(See().text(Trouble), L"") << "the line isn't slow";
    See().click(Stop);
}

TEST_F(Logging, InASilenceNoLastValueLooksLiveThoughTheNextRecordIsFar) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    Add({L"Mass Flow Rate"});
    // The next record is so far off that it can't refresh the display within the test. The silence
    // itself has to remove the last value, and the first answer has to bring it back.
    Start(true, L"3600000");
    const auto hasValue = [&] { return Shown(0, 2) != L"- -"; };
    ASSERT_TRUE(Wait(hasValue));
    transmitter->Misbehave({Misbehaviour::Silence});
    EXPECT_TRUE(Wait([&] { return !hasValue(); }, 20));
    transmitter->Behave();
    EXPECT_TRUE(Wait(hasValue, 20));
    See().click(Stop);
}

TEST_F(Logging, OnChangeOverHartAValueThatNoLongerComesIsNotLoggedBesideTheOthers) {
    constexpr int kOutputs = 62;
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, HartRs485));
    Add({L"Mass Flow Rate", L"mA Output 2"});
    Start(false, L"20");
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    // Only the command that reads the second output falls silent. The flow goes on arriving and
    // causes records by itself.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .command = kOutputs});
    for (const int flow : {11, 12}) {  // the second one's poll begins in the silence
        transmitter->Hold(Variable::MassFlow, flow);
        ASSERT_TRUE(Wait([&] { return Shown(0, 2).starts_with(std::to_wstring(flow)); }));
    }
    transmitter->Behave();
    See().click(Stop);
    const std::vector<Texts> rows = ReadCsv(Path());
    EXPECT_NE(rows[1][kFirstValue + 1], L"");
    // The row with 12 was polled entirely in the silence, so the output's column must be empty
    // there and not repeat the value of the first row.
    const auto later = std::ranges::find(rows, L"12.00000000", [](const Texts& row) { return row[kFirstValue]; });
    ASSERT_NE(later, rows.end());
    EXPECT_EQ(later->at(kFirstValue + 1), L"");
}

TEST_F(Logging, OverHartAValueFromBeforeASilenceStandsUnderItsOwnTime) {
    constexpr int kOutputs = 62;  // asked after the flow
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, HartRs485));
    transmitter->Hold(Variable::MassFlow, 10);
    Add({L"Mass Flow Rate", L"mA Output 2"});
    Start(true, L"20");
    ASSERT_TRUE(WaitForMoreRecords(3));
    // One request goes unanswered in the middle of a record whose flow of 10 has already been
    // read. That record must keep the time at which its value was read.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .command = kOutputs, .times = 1});
    transmitter->ForgetRequests();
    while (!std::ranges::count(transmitter->requests(), kOutputs, &ReceivedRequest::command)) std::this_thread::yield();
    transmitter->Hold(Variable::MassFlow, 20);
    ASSERT_TRUE(Wait([&] { return Shown(0, 2).starts_with(L"20"); }));
    See().click(Stop);
    const std::vector<Texts> rows = ReadCsv(Path());
    const auto next = std::ranges::find(rows, L"20.00000000", [](const Texts& row) { return row[kFirstValue]; });
    // At least three records of 10 have to come first, so that next[-1] and next[-2] are both
    // records and not the heading.
    ASSERT_GT(next - rows.begin(), 3);
    const auto timeOf = [](const Texts& row) { return std::stod(row[2]); };
    EXPECT_GT(timeOf(*next) - timeOf(next[-1]), 1) << "the silence";
    // The last 10 follows its predecessor closely; had it been given the time after the silence,
    // the gap would be here instead of before the first 20.
    EXPECT_LT(timeOf(next[-1]) - timeOf(next[-2]), 1);
}

TEST_F(Logging, OnChangeNoValueIsLostWhenATransferBegins) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    Add({L"Mass Flow Rate", L"Drive Gain", L"mA Output 1"});
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 100ms});
    Start(false, L"100");
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    for (int flow = 11; flow < 15; ++flow) {
        transmitter->Hold(Variable::MassFlow, flow);
        transmitter->ForgetRequests();
        // With a second request seen, a scan is under way and may already hold the new flow when
        // it is told to rest.
        ASSERT_TRUE(Wait([&] { return transmitter->requests().size() > 1; }));
        // Tells the windows that their scans are to rest, as at the start of a transfer. On change
        // a value that was fetched and then dropped wouldn't count as new again, and the wait
        // below would run out.
        app.GetMainFrame().SendMessageToDescendants(WM_SCANS_REST);
        EXPECT_TRUE(Wait([&] { return Shown(0, 2).starts_with(std::to_wstring(flow)); }, 5));
    }
    See().click(Stop);
}

TEST_F(Logging, OnChangeNoValueFromBeforeASilenceStandsUnderALaterTime) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    Add({L"Mass Flow Rate", L"Density", L"Temperature", L"Drive Gain"});
    transmitter->Hold(Variable::MassFlow, 10);
    // Taken before the start, so the measured time is a little longer than the elapsed time in the
    // file. Together with the 0.1 s this leaves a margin for records that were written just before
    // the silence.
    const auto start = std::chrono::steady_clock::now();
    Start(false, L"20");
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    transmitter->Misbehave({.kind = Misbehaviour::Silence});  // in the midst of the first scan
    transmitter->Hold(Variable::MassFlow, 20);
    const std::chrono::duration<double> silence = std::chrono::steady_clock::now() - start;
    ASSERT_TRUE(Wait([] { return CurrentGuard()->HasLoss(); }));
    transmitter->Behave();
    ASSERT_TRUE(Wait([&] { return Shown(0, 2).starts_with(L"20"); }));
    See().click(Stop);
    for (const Texts& row : ReadCsv(Path()))
        EXPECT_FALSE(row[kFirstValue].starts_with(L"10") && std::stod(row[2]) > silence.count() + 0.1)
            << ToUtf8(row[2]);
}

TEST_P(OverBothLines, NoValueStandsUnderAnotherUnit) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    constexpr char kUnit[] = "wnc40039_StdOrSpclMassFlowRateUnitCode";
    constexpr int kKgPerSecond = 73, kKgPerMinute = 74;
    Add({L"Mass Flow Rate"});
    // The unit changes after the variable was added and can't be read at the start, so the unit
    // that the list shows is outdated when the first records come.
    transmitter->Set(kUnit, kKgPerMinute);
    const Misbehaviour unitUnread{
        .kind = Misbehaviour::Busy, .command = app.IsHart() ? 33 : -1, .address = app.IsHart() ? -1 : 40039};
    transmitter->Misbehave(unitUnread);
    Start(false, L"20");
    See().type(NoteText, L"early\n");
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    transmitter->Behave();
    ASSERT_TRUE(Wait([&] { return Shown(0, 1) == L"kg/min"; }));
    // The same flow is 15 kg/min and 15 / 60 = 0.25 kg/s. The maximum has to start again from
    // 0.25, as 15 would belong to the former unit.
    transmitter->Set(kUnit, kKgPerSecond);
    ASSERT_TRUE(Wait([&] { return Shown(0, 1) == L"kg/s"; }));
    EXPECT_EQ(Shown(0, 5), L"0.250000") << "the maximum of the other unit is forgotten";
    // With the unit unreadable again, the change that follows can't be named. The value must
    // disappear instead of standing under kg/s.
    transmitter->Misbehave(unitUnread);
    transmitter->Set(kUnit, kKgPerMinute);
    ASSERT_TRUE(Wait([&] { return Shown(0, 2) == L"- -"; }));
    See().click(Stop);

    std::set<CString> seen;
    // The heading is kept from row to row, because a change of unit writes a new heading row that
    // holds for the rows after it. A value before any heading would enter the set without a unit
    // and fail the comparison.
    for (CString heading; const Texts& row : ReadCsv(Path()))
        if (row[0] == L"Date")
            heading = row[kFirstValue];
        else if (heading.empty() || (!row[kFirstValue].empty() && !heading.ends_with(L"()")))
            seen.insert(row[kFirstValue] + L" " + heading);
    // Exactly these two pairs may occur. A 15 under kg/s or a 0.25 under kg/min would show that
    // value and unit were taken from different moments.
    EXPECT_EQ(seen, (std::set<CString>{L"15.00000000 Mass Flow Rate(kg/min)", L"0.25000000 Mass Flow Rate(kg/s)"}));
}

TEST_P(OverBothLines, AUnitWithoutANameIsLoggedByItsCode) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    transmitter->Set("wnc40040_DensityUnitCode", 199);
    Add({L"Density"});
    EXPECT_EQ(Shown(0, 1), L"Unit 199");
}

TEST_F(Logging, OverHartAnotherScreenAsksBeforeItEndsTheRun) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, HartRs485));
    Add({L"Density"});
    Start(true, L"0");
    // The first answer keeps the run and the logger's screen; the second lets the run end, so that
    // the status screen can have the line.
    AnswerMessages({IDNO, IDYES});
    Choose(ID_STATUS);
    EXPECT_TRUE(app.isLogging);
    Choose(ID_STATUS);
    EXPECT_FALSE(app.isLogging);
    EXPECT_EQ(TakeMessages().size(), 2u);
}
TEST_F(Logging, ChosenAgainOverHartItComesToTheFront) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, HartRs485));
    Add({L"Density"});
    Start(true, L"0");
    Choose(ID_DATA_LOGGER);
    EXPECT_TRUE(app.isLogging);
    EXPECT_EQ(TakeMessages(), Texts());
}

TEST_P(OverBothLines, ALineThatIsSlowerThanTheUpdateRateIsNamed) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    Add({L"Density"});
    See().click(LogStatus);
    // An answer takes 300 ms where a record is due each 100 ms, so the rate can't be kept. The
    // notice has to go once the answers are quick again.
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 300ms});
    Start(true, L"100");
    ASSERT_TRUE(Wait([&] { return See().text(Trouble).starts_with(L"The line is slower"); }));
    transmitter->Behave();
    EXPECT_TRUE(Wait([&] { return !See().shown(Trouble); }));
}
TEST_P(OverBothLines, AStartThatTakesLongMakesNoSlowLine) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, GetParam()));
    Add({L"Density"});
    See().click(LogStatus);
    // Only one answer is late, by more than three update intervals. This belongs to the start and
    // must not be taken for the speed of the line.
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = 1500ms, .times = 1});
    Start(true, L"400");
    ASSERT_TRUE(WaitForMoreRecords(3));
    EXPECT_EQ(See().text(Trouble), L"");
}

TEST_F(Logging, OverModbusAnotherScreenStaysLive) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    // Holds on to the logger's own window, since See() gives the process variables once that
    // screen is chosen.
    Screen logger = See();
    See().shot("logger-idle");
    Add({L"Mass Flow Rate", L"Density"});
    transmitter->Set("wnc40039_StdOrSpclMassFlowRateUnitCode", 74);
    Start(false, L"0");
    logger.type(NoteText, L"valve shut\n");
    ASSERT_TRUE(Wait([&] { return Records() > 0; }));
    logger.shot("logger-at-work");
    EXPECT_EQ(CrowdedIds(logger.w), std::vector<int>());
    EXPECT_FALSE(logger.enabled(FileChoiceRows::FileName) || logger.enabled(DataLoggerDialog::Add));
    Choose(ID_PROCESS_VARIABLES);
    for (const int flow : {11, 12}) {
        transmitter->Hold(Variable::MassFlow, flow);
        EXPECT_TRUE(Wait([&] { return See().text(ProcessVarsDialog::MassFlow).starts_with(std::to_wstring(flow)); }));
        // The first round runs beside the log. Then the log is stopped and the screen chosen
        // again, so the second round checks that it stays live without the logger too.
        if (app.isLogging) logger.click(Stop), Choose(ID_PROCESS_VARIABLES);
    }
    const std::vector<Texts> rows = ReadCsv(Path());
    EXPECT_EQ(rows[0][kFirstValue], L"Mass Flow Rate(kg/min)") << "the unit at the start";
    // Three leading columns, two values, status and notes make seven, so the note is at index 6.
    // It was typed once and must be in the file once.
    EXPECT_EQ(std::ranges::count_if(rows, [](const Texts& r) { return r.size() == 7 && r[6] == L"valve shut"; }), 1);

    Choose(ID_DATA_LOGGER);
    for (const auto& [coil, name] : {std::pair{"b00072_EnableAPI2540", L"API: CTL"},
                                     {"b00078_EnableGasStdVolCalcs", L"Gas Standard Volume Total"}})
        for (const bool on : {true, false, true}) {
            transmitter->Set(coil, on);
            PostMessage(app.mainFrame, WM_DEVICE_STATUS_CHANGED);
            EXPECT_TRUE(Wait([&] { return std::ranges::count(Offered(AllVarsList), name) == on; })) << coil;
            EXPECT_EQ(std::ranges::count(Offered(AllVarsList), L"Density"), 0) << "it is in the log's list";
        }
}

TEST_F(Logging, EndingARunInAnyWayLosesNothing) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    // Each entry ends a run in its own way. Those that ask are refused first, which must leave the
    // run going, and then allowed; closing also has to open the logger again for the next entry.
    const std::function<void()> endings[] = {
        [&] {
            AnswerMessages({IDNO, IDYES});
            See().click(ClearAll);
            EXPECT_TRUE(app.isLogging);
            See().click(ClearAll);
            EXPECT_EQ(TakeMessages().size(), 2u);
        },
        [&] {
            AnswerMessages({IDNO, IDYES});
            See().click(CloseWindow);
            EXPECT_TRUE(app.isLogging);
            See().click(CloseWindow);
            EXPECT_EQ(TakeMessages().size(), 2u);
            Choose(ID_DATA_LOGGER);
        },
        [&] { app.EndConnection(); },
    };
    See().click(FileChoiceRows::DifButton);
    for (const auto& end : endings) {
        Add({L"Density"});
        // From the second run on the file exists already, so the logger asks what to do with it.
        if (&end != endings) Answer(OverwriteButton);
        Start(true, L"0");
        // Fifty notes are sent without waiting for the file, so many may still be queued when the
        // run ends. Splitting the file at the note must then give 51 pieces.
        for (int i = 0; i < 50; ++i) {
            View()->SetDlgItemText(NoteText, L"note");
            SendMessage(View()->GetSafeHwnd(), WM_COMMAND, AddNote);
        }
        end();
        EXPECT_FALSE(app.isLogging);
        EXPECT_EQ(Split(ReadUtf16(Path("log.dif")), L"0,note").size(), 51u);
        EXPECT_TRUE(ReadUtf16(Path("log.dif")).ends_with(L"EOD\r\n"));
    }
}

// Stands in for a full disk by limiting the size of files. Beyond the limit the system sends
// SIGXFSZ, which would end the program by default; once that is ignored, the write just fails.
struct FullDisk : Logging {
    void SetUp() override {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual);
    }
    // The limit holds for the whole process, so it is lifted before the base class cleans up and
    // before the next test writes.
    void TearDown() override { SetRoom(usual.rlim_cur), Logging::TearDown(); }
    void SetRoom(rlim_t bytes) {
        const rlimit limit{bytes, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    bool ShowsTrouble() { return See().shown(Trouble); }
    rlimit usual;
};
TEST_F(FullDisk, TheRecordsWaitUntilThereIsRoomAgain) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    Add({L"Density"});
    // The number is odd, so a UTF-16 unit is cut in two as well.
    SetRoom(1001);  // ends within a record
    Start(true, L"20");
    ASSERT_TRUE(Wait([&] { return ShowsTrouble(); }));
    EXPECT_EQ(CrowdedIds(*View()), std::vector<int>());
    SetRoom(usual.rlim_cur);
    See().shot("logger-full-disk");
    ASSERT_TRUE(Wait([&] { return !ShowsTrouble(); }));
    // Leaves a little more room than the file now takes, so the trouble comes a second time during
    // the same run.
    SetRoom(std::filesystem::file_size(ToUtf8(Path())) + 501);
    ASSERT_TRUE(Wait([&] { return ShowsTrouble(); }));
    See().click(Stop);
    EXPECT_FALSE(app.isLogging);
    EXPECT_TRUE(ShowsTrouble());
    Answer(OverwriteDialog::AppendButton);
    // The stopped run still has records to write to this file. A new run would mix with them, so
    // it must be refused and not just delayed.
    Start(true, L"20");
    EXPECT_EQ(TakeMessages(), Texts{Path() + L" still awaits records of the last log. Please choose another file."});
    SetRoom(usual.rlim_cur);
    ASSERT_TRUE(Wait([&] { return !ShowsTrouble(); }));
    const std::vector<Texts> rows = ReadCsv(Path());
    // One heading and one row for each counted record: what waited for room is neither lost nor
    // written twice.
    EXPECT_EQ(std::ssize(rows), Records() + 1);
    EXPECT_TRUE(std::ranges::all_of(rows, [&](const Texts& row) { return row.size() >= 5; }));
}
TEST_F(FullDisk, TheEndOfTheProgramAsksBeforeTheRestIsLost) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    Add({L"Density"});
    SetRoom(1001);
    Start(true, L"20");
    // Twenty records need more than 1001 bytes, so some of them are surely still waiting when the
    // window is closed.
    ASSERT_TRUE(WaitForMoreRecords(20));
    See().click(CloseWindow);
    EXPECT_EQ(TakeMessages().size(), 1u) << "whether to end the log";
    AnswerMessages({IDNO});
    app.ExitInstance();
    const Texts questions = TakeMessages();
    ASSERT_EQ(questions.size(), 1u);
    EXPECT_TRUE(questions[0].starts_with(Path() + L" doesn't take the last records"));
    // Although the limit fell within a record, the last row must be whole: three leading columns,
    // the value and the status.
    EXPECT_EQ(ReadCsv(Path()).back().size(), 5u);
}

TEST_F(Logging, WhatCantBeSetUpIsSaid) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    Add({L"Density"});
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // The settings need more than 100 bytes, so saving fails halfway. The earlier file must keep
    // its contents, and the failure must be told.
    const rlimit tiny{100, limit.rlim_max};
    std::ofstream(ToUtf8(Path("settings.txt"))) << "earlier";
    ExpectFile(Path("settings.txt"));
    setrlimit(RLIMIT_FSIZE, &tiny);
    See().click(SaveSettings);
    // Lifted at once, before the later steps write files of their own.
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(TakeMessages().size(), 1u);
    std::string kept;
    std::getline(std::ifstream(ToUtf8(Path("settings.txt"))), kept);
    EXPECT_EQ(kept, "earlier");

    See().type(UpdateRate, L"0.5");
    See().click(DataLoggerDialog::Start);
    EXPECT_EQ(TakeMessages(), Texts{L"Please enter a whole number."});
    See().type(UpdateRate, L"5");
    See().type(FileChoiceRows::FileName, L"no/such/folder.csv");
    See().click(DataLoggerDialog::Start);
    EXPECT_EQ(TakeMessages(), Texts{L"Unable to open file."});
}

TEST_F(Logging, WithoutAThreadNothingClaimsToLog) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    Add({L"Density"});
    See().click(FileChoiceRows::DifButton);
    pthread_attr_t usual, impossible;
    pthread_getattr_default_np(&usual);
    pthread_attr_init(&impossible);
    // A stack of 2 to the power of 50 bytes can't be provided, so creating a thread fails while
    // this is the default. The usual default returns right after the start.
    pthread_attr_setstacksize(&impossible, 1ull << 50);
    pthread_setattr_default_np(&impossible);
    Start(true, L"0");
    pthread_setattr_default_np(&usual);
    EXPECT_EQ(TakeMessages(), Texts{L"Logging could not be started: the system has no thread to spare."});
    EXPECT_FALSE(app.isLogging || See().shown(InProgress));
    // The failed start has left a file, so the second one asks. Though it appends, the result must
    // begin with TABLE like a new file.
    Answer(AppendButton);
    Start(true, L"0");
    See().click(Stop);
    EXPECT_TRUE(ReadUtf16(Path("log.dif")).starts_with(L"TABLE"));
}

TEST_F(Logging, TheStatusIsWatchedDuringAFastRun) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    const auto t = app.GetTransmitter();
    const int healthy = t->GetFaultStatus();
    Add({L"Density"});
    Start(true, L"20");
    ASSERT_TRUE(WaitForMoreRecords(1));
    // The client's own copy of the status changes only when it is read again, so this shows that a
    // fast log leaves room on the line for that.
    transmitter->Tell("alarm A105");
    EXPECT_TRUE(Wait([&] { return t->GetFaultStatus() != healthy; }));
    See().click(Stop);
}

struct BesideALongJob : TwoJobs, testing::WithParamInterface<TwoJobs::Job> {};
TEST_P(BesideALongJob, ALogOnChangeGoesOn) {
    const Course c = LogBeside(GetParam(), false, false);
    EXPECT_GT(c.records, 5) << "in " << c.seconds << " s";
    // The records must be spread over the job. A log that stood still for most of it and caught up
    // later would have one long gap.
    EXPECT_LT(c.longestGap, c.seconds / 2);
}
TEST_F(TwoJobs, ATransferReadsSeveralSettingsBetweenTwoRecords) {
    const Course c = LogBeside(Save, true, false);
    std::ifstream file(ToUtf8(Path("configuration")));
    const auto settings = std::count(std::istreambuf_iterator(file), {}, '\n');
    EXPECT_GT(settings, 100);
    // Each line of the saved file counts as a setting. More than three of them must go with each
    // record: 300 settings allow 99 records at most, as 3 x 99 = 297. The next check keeps the log
    // from starving instead.
    EXPECT_LT(3 * c.records, settings);
    EXPECT_GT(c.records, 5);
}
INSTANTIATE_TEST_SUITE_P(Logger, BesideALongJob,
                         testing::Values(TwoJobs::AlarmLog, TwoJobs::Save, TwoJobs::Send, TwoJobs::CaptureOpens,
                                         TwoJobs::TriggerChosen));

struct Schedule : Logging {
    /// Settings that arm the start for the next second but one. The clock's timer comes only after that second.
    void LoadAndSleep(const std::function<void()>& meanwhile = [] {}) {
        const CTime start(CTime::GetCurrentTime().GetTime() + 2);
        std::ofstream(ToUtf8(Path("settings.txt"))) << ToUtf8(start.Format(L"STARTDATE:%d:%m:%Y\nSTARTTIME:%H:%M:%S\n"))
                                                    << "TIMERSTART:1\nAPPEND:0\nVARIABLE:Density";
        // The window's own clock is stopped and one tick is sent by hand 1.1 s after the start's
        // time. The log must begin although no tick fell in that very second.
        View()->KillTimer(kClock);
        ExpectFile(Path("settings.txt"));
        See().click(LoadSettings);
        // Runs after the settings are loaded and before the start is due, so a test can change
        // something in between.
        meanwhile();
        std::this_thread::sleep_until(std::chrono::system_clock::from_time_t(start.GetTime()) + 1100ms);
        SendMessage(View()->GetSafeHwnd(), WM_TIMER, kClock);
    }
    int StopAndCountHeaders(const char* name) {
        See().click(Stop);
        // Each heading holds the word Notes once, so the pieces less one are the headings: 1 after
        // overwriting, 2 after one append.
        return int(Split(ReadUtf16(Path(name)), L"Notes").size()) - 1;
    }
    static constexpr UINT kClock = 684;
};
TEST_F(Schedule, OverwritesOnlyTheFileThatTheUserWasAskedAbout) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    LoadAndSleep();
    EXPECT_EQ(StopAndCountHeaders("log.csv"), 1);
    std::filesystem::copy_file(ToUtf8(Path()), ToUtf8(Path("other.csv")));

    Answer(OverwriteButton);
    // The permission to overwrite was given for the file named at loading. The name changes
    // afterwards, so the existing other.csv must be appended to, which gives its second heading.
    LoadAndSleep([&] { See().type(FileChoiceRows::FileName, L"other.csv"); });
    EXPECT_EQ(StopAndCountHeaders("other.csv"), 2);

    Answer(OverwriteButton);
    LoadAndSleep();
    ASSERT_TRUE(app.isLogging);
    const CTime stop(CTime::GetCurrentTime().GetTime() + 1);
    for (const int picker : {StopDate, StopTime}) View()->Item<CDateTimeCtrl>(picker)->SetTime(COleDateTime(stop));
    See().click(StopEnable);
    // The clock runs again here, faster than usual, because the end of the run has to be noticed
    // by the window itself.
    View()->SetTimer(kClock, 100);
    EXPECT_TRUE(Wait([&] { return !app.isLogging; }));
    // Two pieces mean one heading: this time the user was asked about this very file, so it has
    // been overwritten.
    EXPECT_EQ(Split(ReadUtf16(Path("other.csv")), L"Notes").size(), 2u);
}

TEST_F(Schedule, ClosingAsksBeforeALogThatIsToStartLaterIsLost) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    LoadAndSleep([&] {
        // The start's time is over, yet no tick has come, so the log is still pending. Closing
        // must ask in this state too; after No, the tick that LoadAndSleep sends starts the log.
        std::this_thread::sleep_for(2s);  // its second has come, but the clock hasn't seen it yet
        TakeMessages();
        AnswerMessages({IDNO});
        See().click(CloseWindow);
        EXPECT_EQ(TakeMessages().size(), 1u);
    });
    EXPECT_TRUE(app.isLogging);
}

TEST_F(Logging, SettingsAndFavoritesOutliveTheView) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({.type = DeviceType::Wend, .revision = 20}, HartRs485));
    See().pick(ProcessVarsList, L"Flow Rate");
    See().click(Favorites);
    See().key(ProcessVarsList, VK_RETURN);
    EXPECT_EQ(Offered(FavoritesList), Texts()) << "while it is logged";
    See().type(FileChoiceRows::FileName, L"Tank 1.5");
    See().click(FileChoiceRows::TxtButton);
    See().pick(FileChoiceRows::Delimiter, L"<tab>");
    See().pick(UpdateUnits, L"HOURS");
    ExpectFile(Path("settings.txt"));
    See().click(SaveSettings);
    // The settings hold the name from the database, not Flow Rate as this transmitter's screen
    // shows it.
    EXPECT_TRUE(ReadUtf16(Path("settings.txt")).ends_with(L"VARIABLE:Mass Flow Rate\r\n"));
    ShowPage(FavoritesList);

    ExpectFile(L"");
    ExpectDialog([](CWnd& transfer) { Screen{transfer}.click(IDCANCEL); });
    See().click(SaveConfiguration);
    EXPECT_FALSE(View()) << "over HART it takes the line";
    CDataLoggerDB database(app.dataLogger, 1033, DeviceType::Wend, 20);
    // Favorites may have been stored under names in another language. They have to be offered
    // under the names of the current one.
    for (const wchar_t* inGerman : {L"Durchfluss", L"Dichte"}) database.InsertFavorite(inGerman);
    Choose(ID_DATA_LOGGER);
    // The .5 in the typed name isn't taken for an extension, so .txt is added after it.
    EXPECT_EQ((Texts{See().text(FileChoiceRows::FileName), See().text(FileChoiceRows::Delimiter),
                     See().text(UpdateUnits), See().text(Favorites)}),
              (Texts{L"Tank 1.5.txt", L"<tab>", L"HOURS", L"Remove from Favorites"}));
    EXPECT_EQ(Offered(FavoritesList), (Texts{L"Density", L"Flow Rate"}));

    // The first name holds quotes that would change a query if it were pasted in. It must be
    // looked up as plain text and named in full as unavailable, while the two German names are
    // still found.
    std::ofstream(ToUtf8(Path("more.txt"))) << "VARIABLE:x' OR '1'='1\nVARIABLE:Durchfluss\nVARIABLE:Dichte\n";
    ExpectFile(Path("more.txt"));
    See().click(LoadSettings);
    EXPECT_EQ(TakeMessages(), Texts{L"x' OR '1'='1 is unavailable on this transmitter."});
    EXPECT_EQ((Texts{Shown(0, 0), Shown(1, 0)}), (Texts{L"Flow Rate", L"Density"}));
    std::ofstream(ToUtf8(Path("more.txt"))) << "Date,Time,Density\n";
    ExpectFile(Path("more.txt"));
    See().click(LoadSettings);
    EXPECT_EQ(TakeMessages(), Texts{Path("more.txt") + L" holds no settings of the data logger."});
    EXPECT_EQ(Shown(1, 0), L"Density") << "the choice stands";
    // A variable in the log isn't offered among the favorites, so it has to leave the log before
    // it can be chosen there.
    View()->Item<CListCtrl>(LogList)->SetSel(0);
    See().click(Remove);
    See().pick(FavoritesList, L"Flow Rate");
    See().click(Favorites);
    // Removing the shown name must also remove the one stored in German; only Dichte remains.
    EXPECT_EQ(database.ListValues(L"Favorites", L"Name"), Texts{L"Dichte"});
    EXPECT_EQ(database.ListValues(L"AllVars", L"1 + 1"), Texts()) << "no column of the database";
}

TEST_F(Logging, ADamagedFileOfFavoritesIsNamed) {
    const auto file = UserDataFolder() / "DataLoggerFavorites.db";
    // Written before the logger opens, so that the logger meets the damaged file when it goes to
    // its favorites.
    std::ofstream(file) << "no database";
    ASSERT_NO_FATAL_FAILURE(OpenLogger({}, ModbusRtu));
    See().pick(ProcessVarsList, L"Density");
    See().click(Favorites);
    EXPECT_EQ(TakeMessages(), Texts{L"The favorites could not be saved in " + FromUtf8(file.string()) +
                                    L". If this file is damaged, rename it and open the data logger again."});
}

TEST_F(Logging, AlarmsThatOnlyTheDiagnosticsTellAreLoggedToo) {
    ASSERT_NO_FATAL_FAILURE(OpenLogger({.type = DeviceType::Quilla, .revision = 10}, HartRs485));
    CDataLoggerDB database(app.dataLogger, 1033, DeviceType::Quilla, 10);
    const Texts paths = database.ListValues(L"HartStatusParams", L"ParamPath");
    EXPECT_EQ(std::ranges::count_if(paths, [](auto& p) { return p.find(L".wStatusWord") != p.npos; }), 5);
}
}  // namespace

TEST_F(Logging, ASlotThatAnotherMasterTakesIsReplacedAndItsValueIsNeverLogged) {
    entersNumbers = false;
    ASSERT_NO_FATAL_FAILURE(OpenLogger({.orders = {"strangers", "hold 2 12.5"}}, ModbusRtu));
    Add({L"Mass Total"});
    Choose(ID_PROCESS_VARIABLES);  // shares the slot
    Choose(ID_DATA_LOGGER);
    Start(true, L"20");
    ASSERT_TRUE(WaitForMoreRecords(2));
    const auto index = [](int slot) { return "w" + std::to_string(40751 + slot); };
    int slot = kFirstSlot;
    while (slot < kLastSlot && int(transmitter->Number(index(slot))) != Variable::MassTotal) ++slot;
    // Another master now claims the slot, whose value is a temperature from here on. The client
    // has to notice this and take another slot; the new 13.5 can only be shown if it does.
    transmitter->Set(index(slot), Variable::Temperature);
    transmitter->Hold(Variable::MassTotal, 13.5);
    EXPECT_TRUE(Wait([&] { return Shown(0, 2).starts_with(L"13.5"); }));
    See().click(Stop);
    for (const Texts& row : ReadCsv(Path()))
        EXPECT_TRUE(row[0] == L"Date" || row[kFirstValue].empty() || row[kFirstValue].starts_with(L"1"))
            << ToUtf8(row[kFirstValue]);
    // The slot must be left to the other master and not be taken back.
    EXPECT_EQ(transmitter->Number(index(slot)), Variable::Temperature);
}
