// The data logger's pace and memory, and many starts and stops for the thread sanitizer. Without a display set
// QT_QPA_PLATFORM=offscreen.
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "tests/client/logging/twojobs.h"
#include <cmath>
#include <cstdio>
#include <fstream>

namespace {
using namespace DataLoggerDialog;

struct Benchmark : Logging {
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
    const auto ms = [&](std::size_t row) { return std::round(1000 * std::stod(rows[row][2])); };
    const double intervals = double(rows.size() - 2);
    int within = 0;
    for (std::size_t row = 2; row < rows.size(); ++row) within += std::abs(ms(row) - ms(row - 1) - 100) <= 10;
    std::printf("%d baud: %.1f %% of %.0f intervals within 10 ms of 100; the time had room for %.1f\n",
                app.baudRate.load(), 100 * within / intervals, intervals, (ms(rows.size() - 1) - ms(1)) / 100);
}

TEST_F(Benchmark, Memory) {
    ASSERT_NO_FATAL_FAILURE(OpenAlone(false, ModbusAscii));  // RTU demands milliseconds of silence for each request
    Start(true, L"0");
    const double early = ResidentPagesAt(10'000), late = ResidentPagesAt(100'000);
    See().click(Stop);
    std::printf("memory after %d records: %.3f times that after 10,000\n", Records(), late / early);
}

TEST_F(Benchmark, StartsAndStops) {
    ASSERT_NO_FATAL_FAILURE(OpenAlone(false));
    for (int run = 0; run <= 100; ++run) {
        if (run) See().click(Stop), Answer(OverwriteDialog::AppendButton);
        Start(run % 2, L"0");
        ASSERT_TRUE(Wait([&] { return run % 3 == 0 || Records() > 0; }));
    }
    app.EndConnection();
}

struct BesideAJob : TwoJobs, testing::WithParamInterface<std::tuple<TwoJobs::Job, bool>> {};
TEST_P(BesideAJob, Records) {
    static constexpr const char* kNames[] = {"alarm log open", "save", "send", "capture opens", "trigger chosen"};
    const auto [job, timed] = GetParam();
    const Course c = LogBeside(job, timed, true);
    std::printf("%-14s %5.1f s beside a log %s: %3d records, longest gap %.1f s\n", kNames[job], c.seconds,
                timed ? "each 0.5 s" : "on change ", c.records, c.longestGap);
}
INSTANTIATE_TEST_SUITE_P(Jobs, BesideAJob,
                         testing::Combine(testing::Values(TwoJobs::AlarmLog, TwoJobs::Save, TwoJobs::Send,
                                                          TwoJobs::CaptureOpens, TwoJobs::TriggerChosen),
                                          testing::Bool()));
}  // namespace
