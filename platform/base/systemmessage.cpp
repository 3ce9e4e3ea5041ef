#include "platform/base/resource.h"

namespace {
constexpr DWORD kWin32 = 0x80070000;  // a Win32 error code as an HRESULT
constexpr ResourceText kTexts[] = {
    {kWin32 | 2, L"The file was not found."},
    {kWin32 | 3, L"The folder was not found."},
    {kWin32 | 5, L"Access is denied."},
    {kWin32 | 14, L"There is not enough memory."},
    {kWin32 | 29, L"The device or disk could not be written to."},
    {kWin32 | 32, L"The file is in use by another process."},
    {kWin32 | 87, L"A parameter is incorrect."},
    {kWin32 | 112, L"There is not enough space on the disk."},
    {kWin32 | 1392, L"The file is damaged and can't be read."},
    {0x80004001, L"Not implemented."},
    {0x80004002, L"No such interface is supported."},
    {0x80004003, L"Invalid pointer."},
    {0x80004004, L"The operation was aborted."},
    {0x80004005, L"Unspecified error."},
    {0x8000FFFF, L"Unexpected failure."},
    {0x8001000F, L"The data received from the other program is invalid."},
    {0x80010104, L"The other program failed during the call."},
    {0x80010108, L"The connection to the other program is lost."},
    {0x8001011F, L"The other program did not answer in time."},
    {0x80020005, L"The value has the wrong type."},
    {0x8002000A, L"The value is out of range."},
    {0x80040154, L"The class is not registered."},
    {0x80080005, L"The server could not be started."},
    {0x80080008, L"The server is shutting down."},
};
const Module kSystem(L"system", kTexts);
}  // namespace

CString SystemMessage(DWORD code) { return LoadString(nullptr, code <= 0xFFFF ? kWin32 | code : code); }
