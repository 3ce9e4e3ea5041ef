#pragma once
#include "client/device/access/groupconnection.h"
#include "client/device/connection/identity.h"
#include "client/device/delivery/lineuse.h"
#include "client/shell/screen/devicescreen.h"
#include "platform/ui/app.h"
#include "platform/ui/clickrest.h"

/// What a button has the transmitter do. The token has gone back when the result comes, so that can be reported.
template <class Operation>
DWORD Act(CWnd& screen, Operation operation) {
    ForgetClick();
    const CWaitCursor wait;
    const LineUse use(Need::Action);
    const ProcessingToken token = TakeToken(&screen);
    const DeviceAccess access;  // between another's index and its read the transmitter may still store the index
    EndSuspension();
    return operation();
}
