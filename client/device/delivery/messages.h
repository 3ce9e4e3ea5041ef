// The client's own messages. "Token": the message carries the processing token (requestqueue.h) as its cargo.
#pragma once
#include "platform/base/message.h"

enum : UINT {
    TM_PROCESS_SERVER_DATA = WM_USER + 1,  ///< to DoServerRequestsThread: one more record waits

    // To HartHelperThread. wParam: the group's number, lParam: the window's id.
    TM_REFRESH_GROUP = WM_USER + 3,       ///< read the group and deliver its values
    TM_START_GROUP = WM_USER + 9,         ///< start and activate it
    TM_STOP_GROUP = WM_USER + 10,         ///< deactivate it
    TM_REOPEN_GROUP = WM_USER + 11,       ///< give it its previous active state back
    TM_REQUEST_WRITE = WM_USER + 12,      ///< ask the window to write, with the token; wParam is passed on
    TM_REFRESH_ED_VARS = WM_USER + 14,    ///< posted on to the window when no values are under way
    TM_REFRESH_GROUP_RAW = WM_USER + 20,  ///< read the group, leave the changed flags to the read
    TM_CHECK_IDENTITY = WM_USER + 39,     ///< TransmitterGuard::CheckAhead; no parameters
    TM_READ_STATUS = WM_USER + 40,        ///< see HartHelperThread::RequestStatus

    // To windows
    WM_DATA_ARRIVED = WM_USER + 101,  ///< token. New values: wParam kAfterRefresh or 0; lParam: the group's number, or
                                      ///< 0 for the window's own group
    WM_DATA_STEP = WM_USER + 102,     ///< the same with wParam kStep and no token: a part of the values is ready
    WM_DEVICE_STATUS_CHANGED = WM_USER + 103,  ///< to the main frame: look at the monitor group again
    WM_REFRESH_INTERRUPTED = WM_USER + 104,    ///< token. wParam 1: it gave way to the user, and should go on
    WM_REFRESH_PAUSE = WM_USER + 105,  ///< to the main frame: a screen's refresh leaves the line alone for a while
    WM_REFRESH_VIEW = WM_USER + 110,
    WM_QUERY_PROCEED = WM_USER + 112,  ///< kProceed: go on; -1: the window is closing
    WM_WRITE_REQUEST = WM_USER + 114,  ///< token. To a configuration page: write now
    WM_POLL_PROGRESS = WM_USER + 115,
    WM_TRANSFER_STEP = WM_USER + 116,
    WM_WRITE_COMPLETE = WM_USER + 117,  ///< wParam 1: the write succeeded
    WM_SYNC_CONFIG_PAGES = WM_USER + 130,
    WM_API_OPTION_CHANGED = WM_USER + 134,
    WM_ED_OPTION_CHANGED = WM_USER + 135,
    WM_SET_DEVICE_FLAG1 = WM_USER + 140,
    WM_SET_DEVICE_FLAG2 = WM_USER + 141,
    WM_SET_DEVICE_FLAG3 = WM_USER + 142,
    WM_ED_VIEW_CHANGED = WM_USER + 150,
    WM_ED_CURVE_CHANGED = WM_USER + 151,
    WM_ZERO_CAL_DONE = WM_USER + 152,
    WM_OPEN_CONNECT_VIEW = WM_APP + 3,
    WM_DEVICE_STATUS_READ,                   ///< wParam: how that read ended, a result code
    WM_TRANSMITTER_EXCHANGED = WM_APP + 20,  ///< to the main frame: another one answers on the line
};
inline constexpr LRESULT kProceed = 10;
inline constexpr WPARAM kAfterRefresh = 1, kStep = 100;
