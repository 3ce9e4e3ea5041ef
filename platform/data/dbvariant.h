// A database value with its type.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <variant>

struct TIMESTAMP {
    WORD year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    bool operator==(const TIMESTAMP&) const = default;
};

enum DBVariantType {
    DBVT_NULL,
    DBVT_BOOL,
    DBVT_UCHAR,
    DBVT_SHORT,
    DBVT_LONG,
    DBVT_SINGLE,
    DBVT_DOUBLE,
    DBVT_DATE,
    DBVT_WSTRING
};

/// Holds the alternative of its type: std::get<LONG>(v), std::get_if<CString>(&v). Binary data counts as null.
struct CDBVariant : std::variant<std::monostate, bool, BYTE, std::int16_t, LONG, float, double, TIMESTAMP, CString> {
    using variant::variant;
    DBVariantType Type() const { return DBVariantType(index()); }
};
