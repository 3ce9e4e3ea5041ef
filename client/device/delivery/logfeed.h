// A log loses nothing: what the server reports of its groups waits for no window, no token and no other job.
#pragma once
#include "client/device/delivery/requestqueue.h"
#include <functional>

/// While it lives, the group's values go to the receiver, on the server's thread, and its scans rest for nobody.
class LogFeed {
public:
    using Receiver = std::function<void(std::unique_ptr<ServerData>)>;
    LogFeed(int group, Receiver);
    LogFeed(const LogFeed&) = delete;
    ~LogFeed();  ///< waits for a call under way

    static bool IsOf(int group);
    static bool Take(std::unique_ptr<ServerData>&);  ///< false: it is for a screen
    static void ReportSilence();                     ///< in the server's place, for all that is subscribed

private:
    const int m_group;
};
