// The data logger: its pace and memory, what it holds of short events and after a silence, and many starts and stops
// for the thread sanitizer. Without a display set QT_QPA_PLATFORM=offscreen.
#include "catalogue/variables.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "tests/client/logging/twojobs.h"
#include <cmath>
#include <cstdio>
#include <fstream>
#include <set>

namespace {
using namespace DataLoggerDialog;
using namespace std::chrono_literals;

// Opens a logger with the mass flow as its one variable and offers the measure of memory. The
// tests and the fixtures below build on it.
struct Benchmark : Logging {
    // The other views are closed first, so that their reading doesn't share the line with the
    // logger. The log itself isn't started here; the tests call Start with their own interval.
    void OpenAlone(bool paced, Line line = ServicePort) {
        ASSERT_NO_FATAL_FAILURE(ConnectTo({.paced = paced}, line));
        CloseAllViews();
        Choose(ID_DATA_LOGGER);
        Add({L"Mass Flow Rate"});
        See().click(LogStatus);
    }
    double ResidentPagesAt(int records) {
        // The simulated transmitter lives in this process, and would remember every request.
        Wait([&] { return transmitter->ForgetRequests(), Records() >= records; }, 3600);
        // The first number in statm is the size of the whole process and the second its resident
        // part, both in pages, so the first has to be read to reach the second. This works on
        // Linux.
        double size = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> size >> resident;
        return resident;
    }
};

TEST_F(Benchmark, Pace) {
    ASSERT_NO_FATAL_FAILURE(OpenAlone(true));
    Start(true, L"100");
    Wait([&] { return Records() >= 600; }, 120);
    See().click(Stop);
    const std::vector<Texts> rows = ReadCsv(Path());
    // The third column holds the elapsed seconds; they are rounded to whole milliseconds before
    // they are compared.
    const auto ms = [&](std::size_t row) { return std::round(1000 * std::stod(rows[row][2])); };
    // Row 0 is the heading and row 1 the first record, so 602 rows hold 601 records and 600
    // intervals.
    const double intervals = double(rows.size() - 2);
    int within = 0;
    // Starts at the second record, as each is compared with the one before. Intervals from 90 to
    // 110 ms count, so 93 does and 115 doesn't.
    for (std::size_t row = 2; row < rows.size(); ++row) within += std::abs(ms(row) - ms(row - 1) - 100) <= 10;
    // The last figure is the logged time divided by 100 ms. If it is well above the number of
    // intervals, records were missed: 66 s have room for 660.
    std::printf("%d baud: %.1f %% of %.0f intervals within 10 ms of 100; the time had room for %.1f\n",
                app.baudRate.load(), 100 * within / intervals, intervals, (ms(rows.size() - 1) - ms(1)) / 100);
}

TEST_F(Benchmark, Memory) {
    ASSERT_NO_FATAL_FAILURE(OpenAlone(false, ModbusAscii));  // RTU demands milliseconds of silence for each request
    Start(true, L"0");
    // The order is needed, since the log goes on between the two readings. Declarators are
    // initialised from left to right, so the one at 10,000 records comes first. A ratio near 1
    // means that memory doesn't grow with the log.
    const double early = ResidentPagesAt(10'000), late = ResidentPagesAt(100'000);
    See().click(Stop);
    std::printf("memory after %d records: %.3f times that after 10,000\n", Records(), late / early);
}

TEST_F(Benchmark, StartsAndStops) {
    ASSERT_NO_FATAL_FAILURE(OpenAlone(false));
    // Run 0 has no log to stop, so 101 starts face 100 stops. Odd runs log by time and even ones
    // on change. Every third is stopped without waiting for a record: run 3 ends at once, run 4
    // after its first record.
    for (int run = 0; run <= 100; ++run) {
        if (run) See().click(Stop), Answer(OverwriteDialog::AppendButton);
        Start(run % 2, L"0");
        ASSERT_TRUE(Wait([&] { return run % 3 == 0 || Records() > 0; }));
    }
    // The last log is still running here, so the connection ends underneath it.
    app.EndConnection();
}

/// What lasts little longer than a scan's pause, and how much of it a log on change holds.
struct ShortEvents : Benchmark {
    static constexpr int kCount = 20;
    // Starts a log on change with a pause of 500 ms and a steady flow of 10. The 2 s at the end
    // let that flow get into the log before the first event.
    void Open(Line line) {
        ASSERT_NO_FATAL_FAILURE(OpenLogger({.paced = true}, line));
        transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 40ms});
        transmitter->Hold(Variable::MassFlow, 10);
        Add({L"Mass Flow Rate"});
        Start(false, L"500");
        Pass(2s);
    }
    static void Pass(std::chrono::milliseconds time) {
        const auto end = std::chrono::steady_clock::now() + time;
        Wait([&] { return std::chrono::steady_clock::now() >= end; });
    }
    /// Each 1.2 s long, after a pause in which nothing changes.
    void Repeat(const std::function<void(int)>& begin, const std::function<void()>& end) {
        for (int i = 0; i < kCount; ++i) {
            begin(i);
            Pass(1200ms);
            end();
            // The pause grows from 1700 ms by 37 ms a round to 2403 ms, so that the events begin
            // at different points of the scan's 500 ms and don't all meet the same one.
            Pass(1700ms + i * 37ms);
        }
        See().click(Stop);
    }
    // Counts in the finished file which events were caught, and checks the two columns of time
    // against each other.
    void Print(const char* what, int count) {
        std::set<CString> flows;
        int alarms = 0;
        double before = 0, earliest = 1e9, latest = -1e9;
        int back = 0;
        // The status is declared in the loop's head because it has to outlive a row: an alarm is
        // counted where the status changes to A105, so ten rows of one alarm count once.
        for (CString status; const Texts& row : ReadCsv(Path())) {
            if (row[0] == L"Date") continue;
            if (!row[3].empty()) flows.insert(row[3]);
            alarms += row[4] != status && row[4].starts_with(L"A105");
            status = row[4];
            const double elapsed = std::stod(row[2]);
            back += elapsed < before;
            before = elapsed;
            const Texts time = Split(row[1], L":");
            // The time of day at which the log began, as this row tells it: 10:00:05 with 5.2 s
            // elapsed gives 35999.8. Rows that agree give nearly the same. As stoi drops any
            // fraction of the second, a spread of almost 1 s can arise from that alone.
            const double start = std::stoi(time[0]) * 3600 + std::stoi(time[1]) * 60 + std::stoi(time[2]) - elapsed;
            earliest = std::min(earliest, start), latest = std::max(latest, start);
        }
        // One is taken off the flows for the steady 10, which is no event.
        std::printf("%s: %zu flows and %d alarms of %d; %d times back, 'Time' within %.3f s\n", what, flows.size() - 1,
                    alarms, count, back, latest - earliest);
    }
};
struct ShortEventsOver : ShortEvents, testing::WithParamInterface<Technician::Line> {};
INSTANTIATE_TEST_SUITE_P(Lines, ShortEventsOver, testing::Values(Technician::ModbusRtu, Technician::HartRs485));
TEST_P(ShortEventsOver, Alarms) {
    ASSERT_NO_FATAL_FAILURE(Open(GetParam()));
    Repeat([&](int) { transmitter->Tell("alarm A105"); }, [&] { transmitter->Tell("clear A105"); });
    Print("alarms", kCount);
}
TEST_P(ShortEventsOver, Flows) {
    ASSERT_NO_FATAL_FAILURE(Open(GetParam()));
    // Each event has a flow of its own, from 20 to 39, so the set in Print counts it once, however
    // many rows hold it.
    Repeat([&](int i) { transmitter->Hold(Variable::MassFlow, 20 + i); },
           [&] { transmitter->Hold(Variable::MassFlow, 10); });
    Print("flows", kCount);
}

struct AfterASilence : ShortEvents, testing::WithParamInterface<std::tuple<Technician::Line, bool>> {};
TEST_P(AfterASilence, Values) {
    const auto [line, timed] = GetParam();
    ASSERT_NO_FATAL_FAILURE(OpenLogger({.paced = true}, line));
    Add({L"Mass Flow Rate", L"Density"});
    Start(timed, L"1000");
    Pass(5s);
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    Pass(20s);
    // Taken before the transmitter answers again, so both printed times count from the end of the
    // silence.
    const auto end = std::chrono::steady_clock::now();
    const auto since = [&] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - end).count(); };
    transmitter->Behave();
    // A flow that wasn't there before the silence, so a value left on the screen can't be taken
    // for a fresh one.
    transmitter->Hold(Variable::MassFlow, 77);
    Wait([&] { return Shown(0, 2).starts_with(L"77") && Shown(1, 2) != L"- -"; });
    const double first = since();
    double notice = 0;
    // Looks every 100 ms until 25 s after the silence and keeps the last moment at which the
    // notice was shown, or 0 if it wasn't seen in this loop.
    while (since() < 25) {
        Pass(100ms);
        if (See().shown(Trouble)) notice = since();
    }
    See().click(Stop);
    std::printf("line %d, %s: values %.1f s after a silence; the notice of a slow line until %.1f s\n", line,
                timed ? "each second" : "on change", first, notice);
}
INSTANTIATE_TEST_SUITE_P(Lines, AfterASilence,
                         testing::Combine(testing::Values(Technician::ModbusRtu, Technician::HartRs485,
                                                          Technician::Bell202),
                                          testing::Bool()));

struct BesideAJob : TwoJobs, testing::WithParamInterface<std::tuple<TwoJobs::Job, bool>> {};
TEST_P(BesideAJob, Records) {
    // Indexed by the job, so the order has to be that of the enumerators in TwoJobs::Job.
    static constexpr const char* kNames[] = {"alarm log open", "save", "send", "capture opens", "trigger chosen"};
    const auto [job, timed] = GetParam();
    const Course c = LogBeside(job, timed, true);
    std::printf("%-14s %5.1f s beside a log %s: %3d records, %d changes, longest gap %.1f s\n", kNames[job], c.seconds,
                timed ? "each 0.5 s" : "on change ", c.records, c.changes, c.longestGap);
}
INSTANTIATE_TEST_SUITE_P(Jobs, BesideAJob,
                         testing::Combine(testing::Values(TwoJobs::AlarmLog, TwoJobs::Save, TwoJobs::Send,
                                                          TwoJobs::CaptureOpens, TwoJobs::TriggerChosen),
                                          testing::Bool()));
}  // namespace
