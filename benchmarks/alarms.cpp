// Alarms over Modbus at 9600 baud, the line at its real speed: from an alarm to its light, and a pass of the alarm log.
// Without a display set QT_QPA_PLATFORM=offscreen.
#include "client/views/connect/connect.h"
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/status/status.h"
#include "client/views/monitoring/status/statuspage.h"
#include "tests/client/views/monitoring/watching.h"
#include <cstdio>

namespace {
using Clock = std::chrono::steady_clock;
// A character takes eleven bits and 9.6 bits pass in a millisecond, so this is about 1.146 ms.
constexpr double kCharacterMs = 11 / 9.6;
double MsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

class Alarms : public Watching {
protected:
    // Connects over Modbus RTU on a paced line, closes the views left open by connecting, so that
    // they add no requests of their own, and opens the command's screen. The command must lead to
    // a sheet: the cast to a reference throws for any other view.
    CPropertyPage& FirstPageOf(int command) {
        Begin({.paced = true});
        See().click(ConnectDialog::ModbusRtuButton);
        See().click(ConnectDialog::Baud9600);
        See().type(ConnectDialog::Address, L"1");
        See().click(ConnectDialog::Connect);
        CloseAllViews();
        Choose(command);
        return *dynamic_cast<SheetView&>(*View()).GetSheet().GetPage(0);
    }
};

TEST_F(Alarms, ToTheLight) {
    auto& page = dynamic_cast<StatusPage&>(FirstPageOf(ID_STATUS));
    const auto awaits = [&](Color color) {
        return Wait([&] { return ColorOf(page, StatusDialog::kLights[0]) == color; });
    };
    // The light has to be green first, or the first alarm would change nothing that can be timed.
    ASSERT_TRUE(awaits(Green));
    for (const Color color : {Red, Green, Red}) {  // each just after a scan, which is the worst time
        // Forgotten before the alarm, so that the requests printed below belong to this change
        // alone.
        transmitter->ForgetRequests();
        const auto start = Clock::now();
        transmitter->Tell(color == Red ? "alarm A001" : "clear A001");
        ASSERT_TRUE(awaits(color));
        std::printf("light %.0f ms; period %d ms; requests:", MsSince(start), page.GetGroup()->GetUpdateRate());
        // Each request is shown as its first register and its count.
        for (const ReceivedRequest& r : transmitter->requests()) std::printf(" %d+%d", r.first, r.count);
        std::printf("\n");
    }
}

TEST_F(Alarms, APassOfTheLog) {
    QorGroup& log = *dynamic_cast<ConfigPage&>(FirstPageOf(ID_ALARM_LOG)).GetGroup();
    const DeviceAccess access;  // the page's own reads wait
    const Transmitter::Traffic before = transmitter->traffic();
    const auto start = Clock::now();
    ASSERT_EQ(log.ReadSpecialData(), 0u);
    const double ms = MsSince(start);
    const Transmitter::Traffic after = transmitter->traffic();
    const int requests = after.requests - before.requests;
    // Modbus RTU keeps 3.5 characters of silence around a frame, and a request with its answer
    // makes two frames, hence seven. For example, 300 characters in 10 requests count as 370,
    // about 424 ms.
    const double line = (after.received + after.sent - before.received - before.sent + 7 * requests) * kCharacterMs;
    // The last figure is the time over the line time: 1.00 would mean that nothing but the line
    // held up the pass.
    std::printf("pass %.0f ms, %d requests; line with the frames' silences %.0f ms: %.2f\n", ms, requests, line,
                ms / line);
}
}  // namespace
