/*
 * Fills a draft file next to the target and gives it the target's name at the end. The constructor
 * opens the draft and begins a transaction, Run, RunFile and Insert work inside it, and Finish has
 * to be the last call. A failed statement goes to Fail, which ends the program before the rename.
 */
#include "tools/databases/builder.h"
#include <cstdlib>
#include <fstream>
#include <iostream>

void Fail(const std::string& what) {
    std::cerr << "databases: " << what << "\n";
    std::exit(1);
}

Builder::Builder(std::filesystem::path file) : m_file(std::move(file)), m_draft(m_file.string() + ".new") {
    std::filesystem::create_directories(m_file.parent_path());
    // Empties a draft that an interrupted run has left, since its tables would collide with the
    // new ones.
    std::ofstream(m_draft, std::ios::trunc).close();
    if (FAILED(m_db.OpenFile(m_draft))) Fail("can't write " + m_draft.string());
    Run(L"PRAGMA journal_mode = OFF");
    Run(L"BEGIN");
}

void Builder::RunFile(const std::filesystem::path& script) {
    std::ifstream in(script);
    if (!in) Fail("can't read " + script.string());
    std::string sql;
    for (std::string line; std::getline(in, line);) {
        if (line.starts_with("--")) continue;
        sql += line + "\n";
        if (!line.ends_with(';')) continue;
        Run(FromUtf8(sql));
        sql.clear();
    }
}

void Builder::Run(std::wstring_view sql) {
    if (FAILED(m_db.ExecuteSQL(sql))) Fail("doesn't work: " + ToUtf8(sql));
}

void Builder::Insert(std::wstring_view table, std::wstring_view columns, std::span<const CDBVariant> values) {
    // The text starts with one placeholder, so three values give "(?, ?, ?)". `values` must not be
    // empty.
    CString sql = L"INSERT INTO " + CString(table) + L" (" + CString(columns) + L") VALUES (?";
    for (std::size_t i = 1; i < values.size(); ++i) sql += L", ?";
    if (FAILED(m_db.ExecuteSQL(sql + L")", values))) Fail("a row doesn't fit: " + ToUtf8(sql));
}

void Builder::Finish() {
    // The order matters: the rows are committed and the file is closed before it moves to its
    // final name.
    Run(L"COMMIT");
    m_db.Close();
    std::filesystem::rename(m_draft, m_file);
}
