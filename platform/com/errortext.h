#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"

/// What servers say of a result code, also for a client whose server has gone. E_INVALIDARG: no words for it.
HRESULT GetErrorText(HRESULT error, CString& text);
