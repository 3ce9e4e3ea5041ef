// Why a number that the user typed wasn't taken.
#pragma once
#include "platform/base/text.h"
#include "shared/qorfault/resultcodes.h"

inline constexpr DWORD QOR_E_NOT_A_NUMBER = 0xE1000266, QOR_E_WRONG_DECIMAL_SIGN = 0xE1000267;
/// One of these, QOR_E_AMBIGUOUS_NUMBER, or QOR_E_VALUE_OUT_OF_RANGE when it is a number.
DWORD WhyRefused(CString typed);
