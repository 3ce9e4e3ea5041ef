// The client's own messages. "Token": the message carries the processing token (requestqueue.h) as its cargo.
#pragma once
#include "platform/base/message.h"

enum : UINT {
    TM_PROCESS_SERVER_DATA = WM_USER + 1,  ///< to DoServerRequestsThread: one more record waits

    // To HartHelperThread. wParam: the group's number, lParam: the window's id.
    TM_REFRESH_GROUP = WM_USER + 3,  ///< read the group and deliver its values

    // To windows
    WM_DATA_ARRIVED = WM_USER + 101,  ///< new values, mostly with the token. wParam: kAfterRefresh or 0; lParam: the
                                      ///< group's number, or 0 for the window's own group
    WM_DEVICE_STATUS_CHANGED = WM_USER + 103,  ///< to the main frame: look at the monitor group again
    WM_REFRESH_VIEW = WM_USER + 110,
    WM_QUERY_PROCEED = WM_USER + 112,  ///< kProceed: go on; -1: the window is closing
    WM_TRANSFER_STEP = WM_USER + 116,
    WM_WRITE_COMPLETE = WM_USER + 117,  ///< wParam 1: the write succeeded
    WM_SYNC_CONFIG_PAGES = WM_USER + 130,
    WM_API_OPTION_CHANGED = WM_USER + 134,
    WM_GSV_OPTION_READ = WM_USER + 140,  ///< to the main frame; lParam: whether the transmitter has it on now
    WM_DI_OPTION_READ = WM_USER + 141,   ///< the same
    WM_DEVICE_LOGGING_OPTION_READ = WM_USER + 142,  ///< the same
    WM_ED_VIEW_CHANGED = WM_USER + 150,
    WM_ZERO_CAL_DONE = WM_USER + 152,
    WM_OPEN_CONNECT_VIEW = WM_APP + 3,
};
inline const UINT
    // To HartHelperThread
    TM_CHECK_IDENTITY = NewMessage(),  ///< TransmitterGuard::CheckAhead; no parameters
    TM_READ_STATUS = NewMessage(),     ///< see HartHelperThread::RequestStatus

    // To windows
    WM_INDEX_FREE = NewMessage(),    ///< to the alarm tab, when the log has gone
    WM_INDEX_NEEDED = NewMessage(),  ///< to a tab whose edits belong to the index that a new screen is about to move.
                                     ///< Answers 1 when the user keeps them
    WM_REFRESH_INTERRUPTED = NewMessage(),  ///< token. wParam 1: it gave way to the user, and goes on at once
    WM_REFRESH_PAUSE = NewMessage(),        ///< to the main frame: a screen's refresh leaves the line alone for a while
    WM_DEVICE_STATUS_READ = NewMessage(),   ///< to the main frame. wParam: how that read ended, a result code
    WM_TRANSMITTER_EXCHANGED = NewMessage();  ///< to the main frame: another one answers on the line
inline constexpr LRESULT kProceed = 10;
inline constexpr WPARAM kAfterRefresh = 1;
