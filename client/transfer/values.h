// Values as a configuration file holds them: the same text under every locale, and nothing lost.
#pragma once
#include "platform/base/variant.h"
#include <optional>

class ClientSideItem;

CString FloatText(float);  ///< five decimals, or as many as it takes to get this float back
CString FixedText(double, int decimals);
std::optional<CString> FileTextOf(const ClientSideItem&);

// Nothing for a text that isn't wholly such a number.
std::optional<double> ParseDecimal(std::wstring_view);
std::optional<float> ParseFloat(std::wstring_view);  ///< or "NAN"
std::optional<std::int64_t> ParseWhole(std::wstring_view, std::int64_t lowest, std::int64_t highest);

bool IsSameValue(const CString&, const CString&);  ///< but for rounding, and for blanks behind a text

bool IsTextRegister(std::wstring_view name);
/// In the type that the register's name tells; nothing when the register can't hold it.
std::optional<VARIANT> RegisterValue(const CString& name, const CString& text);
