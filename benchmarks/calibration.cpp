// Fixing an output, Sorn's samples and the end of a zero on a paced line, beside the time that their characters need.
#include "client/views/calibration/outputs/outputs.ids.h"
#include "client/views/calibration/sensor/calibration.ids.h"
#include "tests/client/views/calibration/calibrating.h"

struct Paced : Calibrating {
    void Open(int type, int revision) {
        ConnectTo({.type = type, .revision = revision, .paced = true, .clockRuns = false}, HartRs485);
    }
    void Measure(const char* what, const std::function<void()>& work) {
        const Transmitter::Traffic before = transmitter->traffic();
        const auto start = std::chrono::steady_clock::now();
        work();
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        const Transmitter::Traffic after = transmitter->traffic();
        const int characters = after.received + after.sent - before.received - before.sent;
        std::printf("%s: %.0f ms; %d requests, %.0f ms on the line\n", what, time.count(),
                    after.requests - before.requests, characters * 11000.0 / Session().baudRate);
    }
};

TEST_F(Paced, FixAndZero) {
    using namespace CalibrationControls;
    Open(DeviceType::Kavika, 40);
    Choose(ID_FIX_MA1);
    IsFilled(See(), FixDialog::PresentOutput);
    See().type(FixDialog::Level, L"12.5");
    Measure("Fix to the output shown", [&] {
        Confirmed(See(), FixDialog::Fix);
        Shows(See(), FixDialog::PresentOutput, L"12.5");
    });
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        Confirmed(s, Calibrate);
        Wait([] { return false; }, 2);
        transmitter->Advance(std::chrono::minutes(1));
        Measure("End of a zero to its outcome", [&] { Shows(s, Outcome, L"done"); });
    });
}
TEST_F(Paced, Sorn) {
    using namespace CalibrationControls;
    Open(DeviceType::Sorn, 10);
    InDialog(ID_CAL_DENSITY_POINT2, [&](Screen s) {
        s.type(Reference, L"0.998");
        Measure("100 steps, 20 ms apart", [&] {
            Confirmed(s, Calibrate);
            while (!s.enabled(Calibrate)) RunPending();  // Wait would sleep through its timer
        });
    });
}
