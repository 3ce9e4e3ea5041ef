// One transfer from its start to its end, setting by setting. An error is logged, and the next setting follows.
#pragma once
#include "client/transfer/road.h"
#include "client/transfer/text/draftfile.h"
#include <atomic>

inline const UINT WM_COMPARE_STEP = NewMessage();

class Transfer {
public:
    Transfer(Direction, TransferOptions, CString path, HWND window);

    // ---- On the user-interface thread
    /// Opens the file. False when there is nothing to run; the user knows why.
    bool Prepare();
    int GetTotal() const;
    void Stop() { m_stop = true; }  ///< after the setting in work
    void ReportEnd();

    /// On the worker thread. The window gets WM_TRANSFER_STEP for each setting, then WM_COMPARE_STEP with the numbers
    /// of those that are through and of all.
    void Run(QorGroup&);

private:
    bool PrepareLoad();
    bool PrepareSend();
    CString TellMissing() const;
    bool LoadRecord(Road&, int index);
    bool SendLines(Road&);  ///< false: some are left
    bool SendLine(Road&, int index, bool mayWait);
    void Compare(Road&);
    void LogOverwritten();
    std::optional<CString> FindMissingUnit(const ItemLine&) const;
    void FollowChange(const ItemLine& sent);
    bool LeavesProtocol(const std::string& setting) const;
    bool GoesOn();
    void StopIfOutOfReach();
    void FollowToNewPlace(const std::string& setting, int value);
    void Tell(const CString& text) const;

    const CString m_path;
    const HWND m_window;
    const std::shared_ptr<QorTransmitter> m_transmitter;
    ItemFilter m_filter;
    std::vector<TransferRecord> m_records;
    ConfigFile m_source;
    DraftFile m_target;
    Settings m_taken;  ///< settings that the transmitter has confirmed
    Settings m_kept;   ///< settings of the file that it isn't sent
    ErrorLog m_log;
    std::atomic<bool> m_stop = false;
    int m_sent = 0;  // settings that the transmitter has confirmed
    bool m_wasStopped = false, m_wentThrough = false, m_isWritten = true, m_isComplete = false, m_hasMoved = false,
         m_isDone = false, m_isLocked = false;
};
