/*
 * Finds the reason to show for a typed number that was refused, by testing how else it could be
 * read.
 */
#include "shared/qorfault/typednumber.h"
#include "shared/qortools/numbers.h"
#include <charconv>

/// In "C" form. One that is too large for any type is a number too.
static bool IsNumber(const CString& text) {
    std::string number = ToUtf8(text);
    if (number.starts_with('+')) number.erase(0, 1);
    double value = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    // from_chars also takes "inf" and "nan"; the search for an n turns both away.
    return error != std::errc::invalid_argument && !*end && number.find_first_of("nN") == number.npos;
}

DWORD WhyRefused(CString typed) {
    QorUtility::TrimRight(typed);
    typed.erase(0, typed.find_first_not_of(L' '));
    const bool isAmbiguous = QorUtility::IsAmbiguousNumber(typed);
    if (!isAmbiguous && IsNumber(QorUtility::GetWriteFormatString(typed))) return QOR_E_VALUE_OUT_OF_RANGE;

    constexpr std::size_t kThousand = 3;
    const std::size_t sign = typed.find_first_of(L".,");
    // In "1,234" the sign is at 1 and the size is 1 + 1 + 3, so an ambiguous text like this isn't
    // blamed on its decimal sign.
    const bool mayPartThousands = isAmbiguous && typed.size() == sign + 1 + kThousand;
    if (sign != typed.npos && !mayPartThousands && IsNumber(CString(typed).replace(sign, 1, L".")))
        return QOR_E_WRONG_DECIMAL_SIGN;
    return isAmbiguous ? QOR_E_AMBIGUOUS_NUMBER : QOR_E_NOT_A_NUMBER;
}
