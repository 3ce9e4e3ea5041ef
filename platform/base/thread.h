#pragma once
#include "platform/base/message.h"
#include <memory>

/// A thread with a queue: OnMessage gets what is posted to it.
class CWinThread {
public:
    CWinThread();
    CWinThread(const CWinThread&) = delete;
    virtual ~CWinThread();  ///< Stop() must have run
    void Start();           ///< comes back after InitInstance
    void Stop();            ///< WM_QUIT, then waits; messages sent to the caller are served meanwhile
    bool IsRunning() const { return m_run != nullptr; }
    bool PostThreadMessage(UINT message, WPARAM = 0, LPARAM = 0, std::unique_ptr<Cargo> = nullptr);
    virtual bool OnMessage(MSG&) { return false; }

protected:
    virtual void InitInstance() {}
    virtual void ExitInstance() {}

private:
    struct Run;
    std::unique_ptr<Run> m_run;
};
