// Starts, follows and aborts the transmitter's stiffness test, for the wizard's page and for the window of its own.
#pragma once
#include "client/device/delivery/lineuse.h"
#include "client/shell/screen/closingquestion.h"
#include "client/shell/screen/restore.h"
#include "client/verification/wizard/pages.h"
#include "platform/ui/readout.h"
#include <functional>
#include <optional>

class StiffnessRun {
public:
    static constexpr Line kStartRows[] = {
        Row(Ctl<CButton>(StiffnessDialog::StartAbort, L"Start Meter Verification"),
            Ctl<CProgressCtrl>(StiffnessDialog::Progress),
            Ctl<CEdit>(StiffnessDialog::Percent, L"", ReadOnly | Narrow | KeepsRoom),
            {StiffnessDialog::PercentSign, L"%", KeepsRoom},
            {StiffnessDialog::State, L"Meter Verification  Inactive."}),
        Row({2419, L"Meter Verification Counter"}, Ctl<CEdit>(StiffnessDialog::Counter, L"", ReadOnly | Narrow)),
    };
    static constexpr Line kStatusRows[] = {
        Row(Ctl<CPicture>(StiffnessDialog::StatusLight), {StiffnessDialog::StatusText}),
    };
    struct Outcome {
        bool passed;
        int lpoOutOfLimits, rpoOutOfLimits;
    };

    /// The screen has the rows above. `idleLight`: while the transmitter knows of no test.
    StiffnessRun(CWnd& screen, IFCFVStiffness& device, int idleLight)
        : m_screen(screen), m_device(device), m_idleLight(idleLight) {}
    /// Told the outcome of a run that was seen to its end, and told none when another run begins.
    std::function<void(std::optional<Outcome>)> onOutcome = [](auto) {};

    void OnValues();  ///< shows them; tells the user of the end, once for a run
    void OnStartAbort();
    bool IsRunning() const { return m_device.GetAlgorithmState() != 0; }  ///< also when that can't be read
    bool MayClose();                                                      ///< asks before it aborts a running test
    /// Aborts a test that was started here or whose progress has been seen, and waits no longer for its end.
    void Leave();

private:
    void ShowRunState();
    void WatchAlarmsOnly(bool on);
    void HandleRunEnd();
    void StartRun(std::optional<int> outputs = {});  ///< their state meanwhile; else it stays
    DWORD SendStart(std::optional<int> outputs, bool& isSent);
    void AbortRun(Patience);
    bool IsCompleted() const;
    bool ShowsRunBefore() const;
    CString AbortMessage() const;

    CWnd& m_screen;
    IFCFVStiffness& m_device;
    const int m_idleLight;
    ClosingQuestion m_closing;
    bool m_isStarting = false;  // a start was sent and not refused, but no progress shows it yet
    int m_counterBefore = -1;   // of the runs, when it was sent
    bool m_wasRunning = false;  // when the transmitter last told its state
    bool m_sawProgress = false;
    bool m_wasSilent = false;       // since then; it may have restarted
    std::optional<LineUse> m_line;  // while it runs
};
