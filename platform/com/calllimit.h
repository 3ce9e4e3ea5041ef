#pragma once
#include "platform/base/types.h"

/// While it lives, this thread's calls to another process may take no longer. One that does answers RPC_E_TIMEOUT and
/// ends the connection; a server that this process has started is ended too, so that it frees its port and sends
/// nothing late.
class CallLimit {
public:
    explicit CallLimit(DWORD ms);
    CallLimit(const CallLimit&) = delete;
    ~CallLimit();

private:
    const DWORD m_former;
};
