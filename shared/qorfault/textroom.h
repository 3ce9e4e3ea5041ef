// QOR_E_TEXT_TOO_LONG with the number of characters that fit, which its message names.
#pragma once
#include "shared/qorfault/resultcodes.h"

constexpr DWORD TextTooLong(std::size_t room) { return QOR_E_TEXT_TOO_LONG | DWORD(room & 0xFF) << 16; }
constexpr bool IsTextTooLong(DWORD code) { return (code & 0xFF00FFFF) == QOR_E_TEXT_TOO_LONG; }
constexpr int RoomOf(DWORD textTooLong) { return int(textTooLong >> 16 & 0xFF); }
