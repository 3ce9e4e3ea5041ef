// Fixing an output, Sorn's samples and the end of a zero on a paced line, beside the time that their characters need.
#include "client/views/calibration/outputs/outputs.h"
#include "client/views/calibration/sensor/calibration.h"
#include "tests/client/views/calibration/calibrating.h"
#include <cstdio>

// Puts each piece of work on a line at its real speed and prints its duration beside the time that
// the characters sent and received meanwhile need.
struct Paced : Calibrating {
    void Open(int type, int revision, Line line = HartRs485) {
        // The transmitter's clock stands still, so a zero ends when a test advances the clock and
        // not somewhere within a measurement.
        ConnectTo({.type = type, .revision = revision, .paced = true, .clockRuns = false}, line);
    }
    void Measure(const char* what, const std::function<void()>& work) {
        // Traffic counts on from the connection's start, so the work's share is the difference
        // between two readings.
        const Transmitter::Traffic before = transmitter->traffic();
        transmitter->ForgetRequests();
        const auto start = std::chrono::steady_clock::now();
        work();
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        const Transmitter::Traffic after = transmitter->traffic();
        const int characters = after.received + after.sent - before.received - before.sent;
        // Eleven bits per character, in milliseconds: 100 characters take about 917 ms at 1200
        // baud. The silences between frames aren't included.
        std::printf("%s: %.0f ms; %d requests, %.0f ms on the line", what, time.count(),
                    after.requests - before.requests, characters * 11000.0 / Session().baudRate);
        // On the slow line single commands matter, so they are listed.
        if (Session().baudRate == 1200)
            for (const ReceivedRequest& request : transmitter->requests()) std::printf(" %d", request.command);
        std::puts("");
    }
};

TEST_F(Paced, FixAndZero) {
    using namespace CalibrationControls;
    Open(DeviceType::Kavika, 40);
    Choose(ID_FIX_MA1);
    // The screen's own first reads must be over, or they would count as part of the fix.
    IsFilled(See(), FixDialog::PresentOutput);
    See().type(FixDialog::Level, L"12.5");
    Measure("Fix to the output shown", [&] {
        Confirmed(See(), FixDialog::Fix);
        Shows(See(), FixDialog::PresentOutput, L"12.5");
    });
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        Confirmed(s, Calibrate);
        // The condition never holds, so this simply lets the program run for two seconds with the
        // zero under way.
        Wait([] { return false; }, 2);
        // Takes the zero past its end in one step; what is measured next is how long the program
        // needs to notice.
        transmitter->Advance(std::chrono::minutes(1));
        Measure("End of a zero to its outcome", [&] { Shows(s, Outcome, L"done"); });
    });
}
/// The zeros end at different points of the screen's and the status bar's cycles. An exchange takes about 720 ms with
/// the master's turn, and the refresh pauses for 5 s.
struct OverBell202 : Paced, testing::WithParamInterface<Connection> {};
INSTANTIATE_TEST_SUITE_P(, OverBell202,
                         testing::Values(Connection{DeviceType::Kavika, 40, kHart},
                                         Connection{DeviceType::Sorn, 10, kHart}),
                         kByConnection);
TEST_P(OverBell202, Zero) {
    using namespace CalibrationControls;
    Open(GetParam().type, GetParam().revision, Bell202);
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        IsFilled(s, ZeroDialog::Offset);
        // Each length puts the end of the zero at another point of the cycles described above.
        for (const int seconds : {3, 5, 7, 9, 11}) {
            Measure("Start", [&] { Confirmed(s, Calibrate); });
            Measure("Running", [&] { Wait([] { return false; }, seconds); });
            transmitter->Advance(std::chrono::minutes(1));
            // Waits up to 60 s, as the refresh may be in its pause and an exchange is slow here.
            Measure("End of a zero to its outcome", [&] { Wait([&] { return Has(s.text(Outcome), L"done"); }, 60); });
        }
    });
}
TEST_F(Paced, Sorn) {
    using namespace CalibrationControls;
    Open(DeviceType::Sorn, 10);
    InDialog(ID_CAL_DENSITY_POINT2, [&](Screen s) {
        s.type(Reference, L"0.998");
        // The gaps alone come to about 2 s, so the time can't come down to the line time.
        Measure("100 steps, 20 ms apart", [&] {
            Confirmed(s, Calibrate);
            while (!s.enabled(Calibrate)) RunPending();  // Wait would sleep through its timer
        });
    });
}
