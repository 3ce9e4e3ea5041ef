#pragma once
#include "platform/base/types.h"

class CWnd;
class QorGroupHelper;
class QorWindowUpdater;

/// What every "Apply" does: asks, writes the changed controls, and reports a failure with the screen's context. True
/// when there was nothing to write or the transmitter has taken it.
bool ApplyChanges(CWnd&, QorGroupHelper&, QorWindowUpdater&, DWORD contextId, bool confirm, bool& writeFailed);
