/*
 * Turns a database value into text through a visitor with an overload for each type it can hold.
 * ClientDatabase makes its record keys and comparisons with it, so another format here also
 * changes which records are found.
 */
#include "shared/qorstore/values.h"

namespace {
struct ToText {
    CString operator()(std::monostate) const { return {}; }
    CString operator()(bool v) const { return v ? L"1" : L"0"; }
    // A byte counts as a character: 65 gives "A", not "65".
    CString operator()(BYTE v) const { return CString(1, wchar_t(v)); }
    CString operator()(std::int16_t v) const { return std::to_wstring(v); }
    CString operator()(LONG v) const { return std::to_wstring(v); }
    CString operator()(float v) const { return Format(L"%f", v); }
    CString operator()(double v) const { return Format(L"%e", v); }
    CString operator()(const TIMESTAMP& t) const {
        return Format(L"%d/%d/%d %d:%d:%d", t.month, t.day, t.year, t.hour, t.minute, t.second);
    }
    CString operator()(const CString& v) const { return v; }
};
}  // namespace

CString QorUtility::toString(const CDBVariant& value) {
    return std::visit(ToText(), static_cast<const CDBVariant::variant&>(value));
}
