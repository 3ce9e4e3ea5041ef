// The platform's fixed-width types and result codes.
#pragma once
#include <cstdint>

using BOOL = int;
using BYTE = std::uint8_t;
using WORD = std::uint16_t;
using DWORD = std::uint32_t;
using LONG = std::int32_t;
using ULONG = std::uint32_t;
using UINT = unsigned;
using HRESULT = std::int32_t;
using LCID = DWORD;
using WPARAM = std::uintptr_t;
using LPARAM = std::intptr_t;
using LRESULT = std::intptr_t;
using COLORREF = std::uint32_t;  // 0x00BBGGRR

// As a count of milliseconds this would be some 49.7 days; WaitUntil takes it as no deadline at
// all.
inline constexpr DWORD INFINITE = 0xFFFFFFFF;

// Codes from 0x80000000 up turn negative: 0x80004005 becomes -2147467259. SUCCEEDED and FAILED
// test just the sign, so S_FALSE counts as success.
constexpr HRESULT HR(std::uint32_t code) { return static_cast<HRESULT>(code); }
constexpr bool SUCCEEDED(HRESULT h) { return h >= 0; }
constexpr bool FAILED(HRESULT h) { return h < 0; }

inline constexpr HRESULT S_OK = 0, S_FALSE = 1, E_NOTIMPL = HR(0x80004001), E_NOINTERFACE = HR(0x80004002),
                         E_POINTER = HR(0x80004003), E_ABORT = HR(0x80004004), E_FAIL = HR(0x80004005),
                         E_UNEXPECTED = HR(0x8000FFFF), E_ACCESSDENIED = HR(0x80070005), E_OUTOFMEMORY = HR(0x8007000E),
                         E_INVALIDARG = HR(0x80070057), DISP_E_TYPEMISMATCH = HR(0x80020005),
                         DISP_E_OVERFLOW = HR(0x8002000A);

/// 100-nanosecond steps since 1601, UTC.
struct FILETIME {
    // The low half comes first, so ordering member by member would be wrong. Compare Value() to
    // learn which moment is later.
    DWORD dwLowDateTime = 0, dwHighDateTime = 0;
    // Widened before the shift, since shifting a 32-bit value by 32 is undefined.
    constexpr std::uint64_t Value() const { return std::uint64_t(dwHighDateTime) << 32 | dwLowDateTime; }
    static constexpr FILETIME From(std::uint64_t v) { return {DWORD(v), DWORD(v >> 32)}; }
    friend constexpr bool operator==(FILETIME, FILETIME) = default;
};
