// Brings a log into its file, on a thread of its own: a slow disk delays no measurement. What a full disk, or a network
// drive that hangs, doesn't take yet is kept, also after the run.
#pragma once
#include "client/logging/files/logfile.h"
#include "client/logging/run/thread.h"
#include <atomic>
#include <chrono>

class LogWriter {
public:
    static std::shared_ptr<LogWriter> Start(std::unique_ptr<CLogFile>, CString path);  ///< null: no thread is to spare
    void Write(CLogMessage message) { m_queue.Push(std::move(message)); }
    const CString& GetPath() const { return m_path; }
    std::uint64_t GetBytesWritten() const { return m_bytes; }
    bool IsHeldUp() const;  ///< the file takes nothing

    // On the user-interface thread
    static void End(const std::shared_ptr<LogWriter>&);  ///< nothing follows. The file is finished without its screen
    bool Wait(DWORD ms) { return m_thread.Wait(ms); }    ///< false: it isn't finished yet
    void TellFailure();                                  ///< once finished, if the file lacks something
    static void FinishAll();                             ///< or lets the user give them up

private:
    LogWriter(std::unique_ptr<CLogFile> file, CString path) : m_file(std::move(file)), m_path(std::move(path)) {}
    void Run();
    void Insist(const std::function<bool()>& write);

    using Clock = std::chrono::steady_clock;
    const std::unique_ptr<CLogFile> m_file;
    const CString m_path;
    LogMessageQueue<CLogMessage> m_queue;
    std::atomic<std::uint64_t> m_bytes = 0;
    std::atomic<Clock::time_point> m_triesSince = Clock::time_point::max();
    std::atomic<bool> m_hasFailed = false;
    CEvent m_isGivenUp{true};
    CThread m_thread;
};
