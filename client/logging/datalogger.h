// The view that logs chosen variables to a file on the PC. Its set-up and the settings are in dataloggersetup.cpp.
#pragma once
#include "client/logging/listtab.h"
#include "client/logging/run/logrun.h"
#include "client/logging/schedule.h"
#include "client/shell/app/documents.h"
#include "client/shell/screen/winformview.h"

namespace DataLoggerDialog {
enum Id : int {
    Tabs = 1002,
    Add = 1011,
    AddNote = 1012,
    NoteText = 1015,
    Remove = 1016,
    Animation = 1022,
    RecordCount = 1023,
    OnDataChange = 1024,
    LogList = 1025,
    FileSize = 1026,
    ElapsedTime = 1029,
    OnInterval = 1030,
    StartEnable = 1034,
    StopEnable = 1035,
    LogStatus = 1109,
    Favorites = 1469,
    ClearAll = 1470,
    SaveSettings = 1471,
    LoadSettings = 1472,
    SaveConfiguration = 1473,
    UpdateRate = 1475,
    CurrentDate = 1477,
    CurrentTime = 1479,
    Start = 1489,
    Stop = 1490,
    UpdateUnits = 1491,
    CloseWindow = 1873,
    StartDate = 2651,
    StopDate = 2652,
    StopTime = 2653,
    StartTime = 2654,
    Trouble = 2899,
    InProgress = 2900,
    ProcessVarsList = 2901,
    DiagnosticsList,
    OutputVarsList,
    FavoritesList,
    AllVarsList,
};
}

class DataLogger : public WinFormView, public WorkingView {
public:
    DataLogger();
    bool OnMessage(MSG&) override;
    bool PreTranslateMessage(MSG&) override;
    bool MayClose() override;

private:
    void OnInitialUpdate() override;
    void OnDestroy();
    void UpdateControlStates();
    void OnSaveTransmitterConfiguration();
    void OnCloseWindow();

    // ---- The choice of variables
    void FillLists();
    void FollowOptions() override;
    CString NameHere(const CString& inAnyLanguage);  ///< as the database has it now
    bool IsChosen(const CString& name) const;
    CListTab& CurrentList() const;
    CListCtrl& Log() const;
    void OnAdd();
    void AddVariables(const std::vector<CString>& names);
    bool RemoveVariable(int row);
    void OnRemove();
    void OnClearAll();
    void OnFavorites();

    // ---- Settings
    void ReadProfile();
    void SaveProfile() const;
    LoggerSettings GetSettings() const;
    void OnSaveSettings();
    void OnLoadSettings();

    // ---- The run
    void OnStart();
    void StartLogging(bool append);
    void StopLogging();
    LogRun::Plan GetPlan() const;
    void DoDataExchange(CDataExchange&) override;
    void OnAddNote();
    void ShowProgress();
    void OnClock();
    void OnStartTimeEnable();
    void OnStopTimeEnable() { m_stop.Arm(m_stop.IsArmed()); }

    QorGroup m_statusGroup;
    CDataLoggerDB m_database;
    const std::unique_ptr<ProtocolGroup> m_values;  // in the order of the log list's rows
    StatusReports m_status{m_statusGroup};
    FileChoice m_file{*this, FileChoice::SaveDialog};
    ScheduledMoment m_start, m_stop;
    CTime m_lastClock = CTime::GetCurrentTime();
    bool m_append = false;   // the answer for the scheduled start, as a settings file keeps it
    CString m_mayOverwrite;  // the one file that this start may overwrite, once
    std::unique_ptr<LogRun> m_run;
    std::optional<CProcessVarMessage> m_latest;  // record of the run
    std::shared_ptr<LogWriter> m_writer;         // also after the run, until the file is finished
};
