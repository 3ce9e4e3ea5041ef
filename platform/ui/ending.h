// A logout, a shutdown or Ctrl+C end the program as its Exit does, so that its screens put back what they have changed.
#pragma once
#include <memory>

/// While it lives, SIGTERM, SIGINT and SIGHUP close the dialogs, the innermost first, and then the main frame.
class EndOnSignals {
public:
    EndOnSignals();
    EndOnSignals(const EndOnSignals&) = delete;
    ~EndOnSignals();

private:
    struct Watch;
    std::unique_ptr<Watch> m_watch;
};

/// Such a signal has come, and nobody may be there to answer: a window that is told to close does so without a
/// question. Message boxes go to the standard error, and count as cancelled.
bool IsProgramEnding();
