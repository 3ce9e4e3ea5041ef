// For an index that was moved to read other entries.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"

class QorGroup;

/// Writes it until it reads as such, a few times: on a shared line an answer may be lost.
[[nodiscard]] DWORD PutIndexBack(QorGroup&, const CString& itemId, int index, int pauseMs);
