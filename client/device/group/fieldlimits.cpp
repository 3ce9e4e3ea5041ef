/*
 * Tests a value against the field that is to carry it before a write. FitToField finds the field
 * by the last part of the item's ID, then sends texts to FitText, which may change them, and whole
 * numbers to FitWholeNumber.
 */
#include "client/device/group/fieldlimits.h"
#include "catalogue/hartcatalogue.h"
#include "client/device/access/servergroup.h"
#include "platform/base/text.h"
#include "shared/qorfault/textroom.h"

namespace {
DWORD FitText(const HartField& field, CString& text) {
    const bool isPacked = field.type == Wire::Packed;
    const std::size_t room = std::size_t(isPacked ? field.length * 8 / 6 : field.length);
    // Trailing blanks don't count. A text of blanks alone gives npos + 1, which is 0, and fits.
    if (text.find_last_not_of(L' ') + 1 > room) return TextTooLong(room);
    for (wchar_t& c : text) {
        if (isPacked && c >= L'a' && c <= L'z') c += L'A' - L'a';
        if (isPacked ? c < L' ' || c > L'_' : c > 0xFF) return QOR_E_CHARACTER_NOT_ALLOWED;
    }
    return 0;
}
DWORD FitWholeNumber(const HartField& field, const VARIANT& value) {
    VARIANT number;
    if (VariantChangeType(number, value, VT_R8) != S_OK) return QOR_E_VALUE_OUT_OF_RANGE;
    // One byte allows 0 to 255, two 65535, three 16777215.
    return number.dblVal >= 0 && number.dblVal < 1 << 8 * field.length ? 0 : QOR_E_NUMBER_DOES_NOT_FIT;
}
}  // namespace

DWORD FitToField(std::wstring_view itemId, VARIANT& value) {
    if (IsServerSetting(itemId)) return 0;
    const std::string name = ToUtf8(itemId.substr(itemId.rfind(L'.') + 1));
    if (name.starts_with("str") && name.find("_Str") == name.npos && name.find("_Pck") == name.npos) return 0;
    HartField field;
    typeOf(name, field);  // texts are named alike over both protocols
    if (field.type == Wire::Text || field.type == Wire::Packed)
        return value.vt == VT_BSTR ? FitText(field, value.bstrVal) : 0;
    const bool isWhole = field.type == Wire::Byte || field.type == Wire::Word || field.type == Wire::Triple;
    // Numbers are tested for IDs under COM1 only; booleans pass.
    return isWhole && itemId.starts_with(L"COM1.") && value.vt != VT_BOOL ? FitWholeNumber(field, value) : 0;
}
