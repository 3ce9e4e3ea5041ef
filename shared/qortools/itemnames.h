// Item IDs of both servers, taken apart and put together.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"

namespace QorUtility {
CString GetHartCommandName(std::wstring_view itemId);  ///< "COM1.Common.C033_Read.sfpValue0": "C033_Read"
CString TrimRegisterName(std::wstring_view itemId);    ///< what follows the last point
CString ExpandRegisterName(std::wstring_view name, std::wstring_view prefix);  ///< empty when the name is
DWORD GetHartDelay(int baudRate);  ///< milliseconds between two polls of a view
}  // namespace QorUtility
