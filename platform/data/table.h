// Reads whole tables by the position of their columns; their names don't matter.
#pragma once
#include "platform/data/statement.h"
#include <functional>
#include <tuple>

/// A text column of at most Size - 1 characters; a longer text fails the reading.
template <std::size_t Size>
struct STR : CString {};

namespace table {
HRESULT Open(const CDatabase&, std::wstring_view name, int columns, Statement& rows);
template <class Value>
HRESULT Get(const Statement& row, int column, Value& value) {
    return row.Get(column, value);
}
template <std::size_t Size>
HRESULT Get(const Statement& row, int column, STR<Size>& value) {
    if (row.IsNull(column)) return DB_E_CANTCONVERTVALUE;
    const HRESULT result = row.Get(column, static_cast<CString&>(value));
    return value.size() >= Size ? DB_E_DATAOVERFLOW : result;
}
}  // namespace table

/// Hands every row of a table to `onRecord`, in the table's order, until it answers anything but S_OK.
/// A row names its members (LONG, bool, double, STR<n>) in the order of the columns:
///     struct Folder { LONG ID, ParentID; STR<51> Name; bool Simulate; auto Columns() { return std::tie(ID, ...); } };
/// Further columns of the table are passed over. Every column of every row must hold a value.
template <class Row>
HRESULT ReadTable(const CDatabase& db, std::wstring_view name,
                  const std::type_identity_t<std::function<HRESULT(const Row&)>>& onRecord) {
    Statement rows;
    HRESULT result = table::Open(db, name, std::tuple_size_v<decltype(Row().Columns())>, rows);
    while (result == S_OK && (result = rows.Step()) == S_OK) {
        Row row{};
        int column = 0;
        const auto get = [&](auto& value) { return (result = table::Get(rows, column++, value)) == S_OK; };
        std::apply([&](auto&... value) { (get(value) && ...); }, row.Columns());
        if (result == S_OK) result = onRecord(row);
    }
    return result == S_FALSE ? S_OK : result;
}
