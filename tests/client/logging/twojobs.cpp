/*
 * Runs the data logger next to a second job and measures how steadily records still arrive.
 * LogBeside starts a log over a flow that another thread keeps changing, times the job through Do,
 * then stops the log and works out the longest gap from the CSV file. Do leaves the two file
 * transfers to Transfer.
 */
#include "tests/client/logging/twojobs.h"
#include "catalogue/variables.h"
#include "client/logging/devicedatalogger.h"
#include "client/shell/app/commands.h"
#include "client/transfer/uploaddownload.h"
#include <algorithm>
#include <atomic>
#include <thread>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

void TwoJobs::Transfer(int command) {
    ExpectFile(Path("configuration"));
    ExpectDialog([](CWnd& dialog) {
        SendMessage(dialog.GetSafeHwnd(), WM_COMMAND, IDOK);
        // OK being enabled again counts as the end of the transfer; Cancel before that would cut
        // it short.
        EXPECT_TRUE(Wait([&] { return Screen{dialog}.enabled(IDOK); }, 300));
        Screen{dialog}.click(IDCANCEL);
    });
    Choose(command);
    TakeMessages();
}
void TwoJobs::Do(Job job) {
    switch (job) {
        case AlarmLog:
            Choose(ID_ALARM_LOG);
            transmitter->ForgetRequests();
            EXPECT_TRUE(Wait([&] { return transmitter->requests().size() > 200; }));
            return;
        case Save:
            return Transfer(ID_LOAD_CONFIGURATION);
        case Send:
            return Transfer(ID_SEND_CONFIGURATION);
        case CaptureOpens:
            Choose(ID_DEVICE_DATA_CAPTURE);
            break;
        case TriggerChosen:
            See().pick(CaptureDialog::TriggerNumber, L"Trigger 3");
            break;
    }
    EXPECT_TRUE(Wait([&] { return See().enabled(CaptureDialog::TriggerNumber); }));
}
TwoJobs::Course TwoJobs::LogBeside(Job job, bool timed, bool paced) {
    OpenLogger({.paced = paced}, ModbusRtu);
    // A fatal failure in OpenLogger only leaves that function, so it has to be asked for here.
    if (HasFatalFailure()) return {};
    const Screen logger = See();
    Add({L"Mass Flow Rate"});
    // Sending needs the file that a save leaves at the same path.
    if (job == Send) Do(Save);
    if (job == TriggerChosen) Do(CaptureOpens), Choose(ID_DATA_LOGGER);
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = paced ? 40ms : 4ms});
    std::atomic<int> value = 0;
    // Declared after `value`, so it is stopped and joined before the counter it uses goes away.
    const std::jthread flow([&](std::stop_token stop) {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(paced ? 700ms : 5ms))
            transmitter->Hold(Variable::MassFlow, ++value);
    });
    const auto start = Clock::now();
    const auto now = [&] { return std::chrono::duration<double>(Clock::now() - start).count(); };
    Start(timed, paced ? L"500" : L"50");
    EXPECT_TRUE(WaitForMoreRecords(3));
    if (job == TriggerChosen) Choose(ID_DEVICE_DATA_CAPTURE);

    const double from = now();
    const int before = value;
    Do(job);
    const double to = now();
    const int changes = value - before;
    SendMessage(logger.w.GetSafeHwnd(), WM_COMMAND, DataLoggerDialog::Stop);
    std::vector<double> moments{from};
    // The heading counts as 0 and drops out, since `from` is later than the start.
    for (const Texts& row : ReadCsv(Path()))
        if (const double moment = row[0] == L"Date" ? 0 : std::stod(row[2]); moment > from && moment < to)
            moments.push_back(moment);
    moments.push_back(to);
    // With from 2, records at 2.5 and 3.6 and to 4, the longest gap is 1.1 and the records are 4 -
    // 2 = 2.
    double longest = 0;
    for (std::size_t i = 1; i < moments.size(); ++i) longest = std::max(longest, moments[i] - moments[i - 1]);
    return {to - from, int(moments.size()) - 2, changes, longest};
}
