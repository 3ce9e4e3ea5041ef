// A database in the making. It gets its name when it is complete.
#pragma once
#include "platform/data/database.h"
#include <string_view>

class Builder {
public:
    explicit Builder(std::filesystem::path file);
    void RunFile(const std::filesystem::path& script);  ///< SQL statements, each ended by ";" at the end of a line
    void Run(std::wstring_view sql);
    void Index(const CString& table, const CString& columns) {
        Run(L"CREATE INDEX by_" + table + L" ON " + table + L" (" + columns + L")");
    }
    /// `columns` as in SQL: "ID, Name".
    void Insert(std::wstring_view table, std::wstring_view columns, std::span<const CDBVariant> values);
    void Insert(std::wstring_view table, std::wstring_view columns, std::initializer_list<CDBVariant> values) {
        Insert(table, columns, std::span(values.begin(), values.size()));
    }
    void Finish();

private:
    std::filesystem::path m_file, m_draft;
    CDatabase m_db;
};

[[noreturn]] void Fail(const std::string& what);  ///< ends the program

void BuildLoopgate(Builder&);
void BuildBusgate(Builder&);
