// What all calibrations share: the question, the start, the wait, and the transmitter's own word on how it ended.
#pragma once
#include "client/device/delivery/lineuse.h"
#include "client/shell/screen/closingquestion.h"
#include "client/shell/screen/windialog.h"
#include "client/views/calibration/rows.h"
#include "client/views/calibration/sensor/calibration.h"
#include <functional>
#include <memory>
#include <optional>

inline constexpr Line kOutcomeRow = Row(Ctl<CNotice>(CalibrationControls::Outcome, L"", Hidden));
inline constexpr Line kFailureRow = AlarmLight({1338, L"Calibration Failure"}, CalibrationControls::Failure);
inline constexpr Line kProgressRow = ActivityLight({1337, L"Calibration in Progress"}, CalibrationControls::InProgress);
inline constexpr Line kRunRows[] = {kOutcomeRow, Box(1339, L"Status"), kProgressRow, kFailureRow, EndBox()};
inline constexpr Control kCloseButton = button(IDCANCEL, L"Close");
inline constexpr Line kCalibrateButtons = Buttons(button(CalibrationControls::Calibrate, L"Calibrate"), kCloseButton);

/// Its group binds the lights InProgress and Failure; Wend has no bit for the first, and is silent instead.
class CalibrationDialog : public WinDialog {
public:
    CalibrationDialog(const DialogTemplate& t, DWORD contextId, ScreenGroup<> group)
        : WinDialog(t, contextId, std::move(group)) {}
    bool OnMessage(MSG&) override;

protected:
    virtual DWORD StartCalibration() = 0;  ///< with the token, after the edited fields were written
    virtual void Follow();                 ///< once it is known to run
    virtual CString GoodOutcome() const;   ///< when the failure bit is clear
    virtual void OnEnded() {}
    virtual DWORD ClosingQuestionText() const;
    virtual void UpdateButtons() { Offer(CalibrationControls::Calibrate, !IsBusy()); }

    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange&) override;
    bool DDX_Edited(CDataExchange&, int id, float& number);  ///< false: the user hasn't changed it
    void OnValuesShown() override;
    void OnCancel() override;
    void OnOK() override {}  // Enter starts nothing, and closes nothing

    bool IsBusy() const;  ///< also with a calibration that somebody else has started
    bool IsFollowing() const { return m_run.has_value(); }
    bool CanTellOutcome() const;
    const ClientSideItem* NewConstant() const;         ///< as it was read after the end; null if it wasn't
    DWORD Command(const std::function<DWORD()>&);      ///< as Act; on a slow line it says why the window stands still
    DWORD Undisturbed(const std::function<DWORD()>&);  ///< the same for whoever has the token
    /// Has the transmitter do something, and shows what that changed. False after a failure, which is reported.
    bool Perform(const std::function<DWORD()>&, int changed);
    DWORD ReadAndShow(int control);
    void ShowRunning();
    void Say(const CString&, bool isFailure = false);
    void End(const CString& outcome, bool isFailure = false);
    static CString DoneText();
    static CString StoppedText();
    void Offer(int button, bool);  ///< but never one whose register has no number

private:
    enum : UINT { PollTimer = 300 };
    struct Run {
        Run() {}  // Clang can't emplace it in a member without this
        LineUse line{Need::Table};
        std::optional<FILETIME> settledAt;  // from when on the status tells of this calibration
        std::optional<FILETIME> endedAt;    // of the status that told of its end
        std::optional<FILETIME> askedAt;    // while a poll is under way
        int silentPolls = 0, finalPolls = 0;
    };
    void OnCalibrate();
    std::unique_ptr<CWnd> ExplainWait();
    void FollowAnother();
    void Poll();
    void OnProgressNews(Run&);
    void OnPollAnswered(const ClientSideItem& status);
    bool CountSilence();  // true: it was too much
    void EndInSilence();
    ClientSideItem* Polled() const;
    ClientSideItem* Constant() const;  // that the calibration changes, if the group has it
    void NoteConstant();
    DWORD BitsOf(int light) const;
    CString FailureText() const;

    std::optional<Run> m_run;
    ClosingQuestion m_closing;
    VARIANT m_constantAtStart;
    bool m_isStartDoubtful = false;  // neither confirmed nor seen to run
    bool m_wentSilent = false;       // nobody knows how the last run has ended
    bool m_hasStarted = false;       // a run; the last one may have been taken to be over too soon
};
