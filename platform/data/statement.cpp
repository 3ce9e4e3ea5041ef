/*
 * Wraps one prepared SQLite statement, turning its codes into HRESULTs and its stored values into
 * typed ones. Prepare compiles the text, binds the values and notes the declared type of each
 * result column; Step then moves through the rows, and the Get overloads read from the row it
 * stands on. The overloads for plain types go by how the value is stored, and the one for
 * CDBVariant also by the declared type. FindSource and SourceColumn trace result columns back to
 * their table, which a recordset needs for writing.
 */
#include "platform/data/statement.h"
#include "platform/base/registry.h"
#include <cmath>
#include <cwchar>
#include <limits>
#include <optional>
#include <sqlite3.h>

namespace {
HRESULT ToResult(int code) {
    // Extended SQLite codes keep the primary code in the low byte: 264, SQLITE_READONLY_RECOVERY,
    // is 0x108 and becomes 8, SQLITE_READONLY.
    switch (code & 0xFF) {  // the rest is detail
        case SQLITE_OK:
        case SQLITE_ROW:
            return S_OK;
        // S_FALSE passes SUCCEEDED, so a caller that needs a row has to compare with S_OK.
        case SQLITE_DONE:
            return S_FALSE;
        case SQLITE_NOMEM:
            return E_OUTOFMEMORY;
        case SQLITE_READONLY:
            return DB_E_READONLY;
        case SQLITE_ERROR:
            return DB_E_ERRORSINCOMMAND;
        case SQLITE_CORRUPT:
        case SQLITE_NOTADB:
            return ERROR_FILE_CORRUPT;
        default:
            return E_FAIL;
    }
}

// The comparison is exact and minds case. An expression has no declared type and arrives as null,
// which gives DBVT_NULL: the value is then taken as stored.
DBVariantType DeclaredType(const char* declared) {
    static constexpr std::pair<std::string_view, DBVariantType> types[] = {{"BOOLEAN", DBVT_BOOL},
                                                                           {"TINYINT", DBVT_UCHAR},
                                                                           {"SMALLINT", DBVT_SHORT},
                                                                           {"SINGLE", DBVT_SINGLE},
                                                                           {"DATETIME", DBVT_DATE}};
    for (auto& [name, type] : types)
        if (declared && name == declared) return type;
    return DBVT_NULL;
}

std::string ToText(const TIMESTAMP& t) {
    return ToUtf8(Format(L"%04d-%02d-%02d %02d:%02d:%02d", t.year, t.month, t.day, t.hour, t.minute, t.second));
}
std::optional<TIMESTAMP> ToTimestamp(const CString& text) {
    TIMESTAMP t;
    int length = 0;
    const int fields = std::swscanf(text.c_str(), L"%4hu-%2hu-%2hu %2hu:%2hu:%2hu%n", &t.year, &t.month, &t.day,
                                    &t.hour, &t.minute, &t.second, &length);
    // %n isn't counted among the fields. "2024-01-31 08:05:00" gives 6 fields and length 19, the
    // whole text; a bare date gives 3 fields, and text behind the seconds makes length too small.
    return fields == 6 && std::size_t(length) == text.size() ? std::optional(t) : std::nullopt;
}

int BindText(sqlite3_stmt* s, int at, const std::string& text) {
    // SQLITE_TRANSIENT makes SQLite copy the text, which is needed because the callers pass
    // temporaries.
    return sqlite3_bind_text(s, at, text.data(), int(text.size()), SQLITE_TRANSIENT);
}
// Chooses the bind call by the alternative that the variant holds. bool, BYTE and 16-bit values
// have no overload of their own and go to the one for LONG.
struct Binder {
    sqlite3_stmt* s;
    int at;
    int operator()(std::monostate) const { return sqlite3_bind_null(s, at); }
    int operator()(LONG v) const { return sqlite3_bind_int(s, at, v); }
    int operator()(double v) const { return sqlite3_bind_double(s, at, v); }
    int operator()(float v) const { return sqlite3_bind_double(s, at, double(v)); }
    int operator()(const TIMESTAMP& v) const { return BindText(s, at, ToText(v)); }
    int operator()(const CString& v) const { return BindText(s, at, ToUtf8(v)); }
};
}  // namespace

HRESULT Statement::Prepare(const CDatabase& db, std::wstring_view sql, std::span<const CDBVariant> values) {
    Close();
    if (!db.IsOpen()) return E_UNEXPECTED;
    const std::string text = ToUtf8(sql);
    sqlite3_stmt* s = nullptr;
    int result = sqlite3_prepare_v2(db.m_db.get(), text.c_str(), int(text.size()) + 1, &s, nullptr);
    // Sharing the connection keeps it open as long as this statement needs it. m_stmt is declared
    // after m_db, so on destruction the statement is finalized first.
    m_db = db.m_db;
    m_stmt.reset(s, sqlite3_finalize);
    // SQLite counts markers from 1, the span from 0. A value without a marker ends in an error,
    // while a marker without a value stays NULL.
    for (int at = 1; result == SQLITE_OK && at <= int(values.size()); ++at)
        result = std::visit(Binder{s, at}, static_cast<const CDBVariant::variant&>(values[std::size_t(at) - 1]));
    if (result != SQLITE_OK) {
        Close();
        return ToResult(result);
    }
    m_types.clear();
    // One entry for each result column, so the size of m_types also serves as the column count.
    for (int i = 0; i < sqlite3_column_count(s); ++i) m_types.push_back(DeclaredType(sqlite3_column_decltype(s, i)));
    return S_OK;
}

HRESULT Statement::OpenTable(const CDatabase& db, std::wstring_view name, int columns) {
    const CDBVariant wanted[] = {CString(name)};
    HRESULT result = Prepare(db, L"SELECT 1 FROM sqlite_master WHERE name = ? COLLATE NOCASE", wanted);
    // Looking the name up first tells a missing table, DB_E_NOTABLE, from a command that fails to
    // compile. The second Prepare then replaces this statement, and the rows start at the first
    // Step.
    if (result == S_OK) result = Step();
    if (result == S_FALSE) result = DB_E_NOTABLE;
    if (result == S_OK) result = Prepare(db, L"SELECT * FROM \"" + CString(name) + L"\"");
    return result == S_OK && Columns() < columns ? DB_E_BADORDINAL : result;
}

HRESULT Statement::Step() { return IsOpen() ? ToResult(sqlite3_step(m_stmt.get())) : E_UNEXPECTED; }
// Bound values survive a reset. After a failed step sqlite3_reset returns that step's error again,
// so Restart reports it too.
HRESULT Statement::Restart() { return IsOpen() ? ToResult(sqlite3_reset(m_stmt.get())) : E_UNEXPECTED; }

CString Statement::ColumnName(int column) const {
    const char* name = sqlite3_column_name(m_stmt.get(), column);
    const std::string_view text = name ? name : "";
    return FromUtf8(text.substr(0, text.find(':')));  // a repeated name comes as "Code:2"
}

bool Statement::IsNull(int column) const { return sqlite3_column_type(m_stmt.get(), column) == SQLITE_NULL; }

HRESULT Statement::Get(int column, LONG& value) const {
    // SQLite would convert a text or a fraction silently; checking the stored type first refuses
    // both.
    if (sqlite3_column_type(m_stmt.get(), column) != SQLITE_INTEGER) return DB_E_CANTCONVERTVALUE;
    const sqlite3_int64 wide = sqlite3_column_int64(m_stmt.get(), column);
    value = LONG(wide);
    // The cut-off number is already in value when this fails: 3000000000 becomes -1294967296,
    // which differs from wide.
    return value == wide ? S_OK : DB_E_DATAOVERFLOW;
}

HRESULT Statement::Get(int column, bool& value) const {
    LONG number = 0;
    const HRESULT result = Get(column, number);
    // Set on failure too: a refused value leaves number at 0 and so reads as false.
    value = number != 0;
    return result;
}

HRESULT Statement::Get(int column, double& value) const {
    const int type = sqlite3_column_type(m_stmt.get(), column);
    // Whole numbers may be stored as integers, so both kinds are taken.
    if (type != SQLITE_FLOAT && type != SQLITE_INTEGER) return DB_E_CANTCONVERTVALUE;
    value = sqlite3_column_double(m_stmt.get(), column);
    return S_OK;
}

HRESULT Statement::Get(int column, float& value) const {
    double wide = 0;
    const HRESULT result = Get(column, wide);
    // A finite number beyond float, such as 1e39, is refused before the cast and leaves value
    // alone. Infinity and NaN pass, since float has them too.
    if (std::isfinite(wide) && std::abs(wide) > double(std::numeric_limits<float>::max())) return DB_E_DATAOVERFLOW;
    value = float(wide);
    return result;
}

HRESULT Statement::Get(int column, CString& value, std::size_t maxLength) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_stmt.get(), column));
    if (!text) return DB_E_CANTCONVERTVALUE;
    // The length must be asked for after sqlite3_column_text, because that call may convert the
    // value and so change its size in bytes.
    value = FromUtf8({text, std::size_t(sqlite3_column_bytes(m_stmt.get(), column))});
    // The limit counts characters after the conversion from UTF-8, not bytes. A text that is too
    // long is still left in value.
    return value.size() > maxLength ? DB_E_DATAOVERFLOW : S_OK;
}

HRESULT Statement::Get(int column, CDBVariant& value) const {
    // The stored type decides first and must be read before a conversion to text, after which
    // SQLite no longer defines it. The declared type just refines it: text in a BOOLEAN column
    // stays text, and a whole number in a SINGLE column comes as LONG.
    const int stored = sqlite3_column_type(m_stmt.get(), column);
    HRESULT result = S_OK;
    if (stored == SQLITE_NULL || stored == SQLITE_BLOB) {
        value = {};
    } else if (stored == SQLITE_TEXT) {
        CString text;
        Get(column, text);
        if (m_types[std::size_t(column)] != DBVT_DATE) {
            value = std::move(text);
        } else if (auto time = ToTimestamp(text)) {
            value = *time;
        } else {
            // The caller's value keeps what it held.
            result = DB_E_CANTCONVERTVALUE;
        }
    } else if (stored == SQLITE_FLOAT) {
        const double number = sqlite3_column_double(m_stmt.get(), column);
        if (m_types[std::size_t(column)] == DBVT_SINGLE)
            value = float(number);
        else
            value = number;
    } else {
        LONG number = 0;
        result = Get(column, number);
        switch (m_types[std::size_t(column)]) {
            case DBVT_BOOL:
                value = number != 0;
                break;
            case DBVT_UCHAR:
                value = BYTE(number);
                // 300 in a TINYINT column becomes 44 and is reported as overflow. The check never
                // clears result, so an overflow already found for LONG remains.
                if (BYTE(number) != number) result = DB_E_DATAOVERFLOW;
                break;
            case DBVT_SHORT:
                value = std::int16_t(number);
                if (std::int16_t(number) != number) result = DB_E_DATAOVERFLOW;
                break;
            default:
                value = number;
        }
    }
    return result;
}

Statement::Source Statement::FindSource() const {
    Source source;
    const char* table = IsOpen() && Columns() ? sqlite3_column_table_name(m_stmt.get(), 0) : nullptr;
    for (int i = 0; table && i < Columns(); ++i) {
        const char* column = sqlite3_column_origin_name(m_stmt.get(), i);
        int isKey = 0;
        // An expression has no origin, and the null test must come first because a string_view
        // can't be made from null. One such column, or one of another table, gives an empty table
        // and key -1, which makes a recordset refuse changes.
        if (!column || std::string_view(sqlite3_column_table_name(m_stmt.get(), i)) != table) return {};
        sqlite3_table_column_metadata(m_db.get(), nullptr, table, column, nullptr, nullptr, nullptr, &isKey, nullptr);
        // With ID as the primary key of Folder, "SELECT Name, ID FROM Folder" gives key 1, and
        // "SELECT Name FROM Folder" gives -1.
        if (isKey && source.key < 0) source.key = i;
    }
    source.table = FromUtf8(table ? table : "");
    return source;
}

CString Statement::SourceColumn(int column) const {
    // The origin name looks behind an alias: for "Name AS N" this gives Name, where ColumnName
    // gives N.
    const char* name = sqlite3_column_origin_name(m_stmt.get(), column);
    return FromUtf8(name ? name : "");
}
