// A server's configuration database for one test. Rows may be short: 0 stands for what they leave out.
#pragma once
#include "tests/platform/data/scratch.h"
#include <algorithm>
#include <map>

struct ConfigDatabase : ScratchDatabase {
    using Table = std::pair<const wchar_t*, int>;
    // With synchronous=OFF, SQLite doesn't wait for the disk; nothing here has to survive a crash.
    ConfigDatabase(std::initializer_list<Table> further) : ScratchDatabase({L"PRAGMA synchronous=OFF"}) {
        for (const auto& [name, columns] : further) Create(name, columns);
        for (const auto& [name, columns] : {Table{L"Conversions", 12},
                                            {L"SimulationSignals", 11},
                                            {L"DeviceParameters", 39},
                                            {L"Ports", 14},
                                            {L"Devices", 14}})
            Create(name, columns);
    }
    void Add(const CString& table, const CString& values) {
        CString row = values;
        // Commas are counted, so a text must contain none. Ports has 14 columns: "1,0,'COM1'" has
        // 3 values and gets 11 zeros.
        for (auto n = std::count(values.begin(), values.end(), L',') + 1; n < m_columns[table]; ++n) row += L",0";
        EXPECT_EQ(db.ExecuteSQL(L"INSERT INTO " + table + L" VALUES(" + row + L")"), S_OK) << ToUtf8(row);
    }

private:
    void Create(const CString& table, int columns) {
        CString list;
        // Columns are c1, c2 and so on, without a type, so SQLite keeps numbers and texts as they
        // were inserted.
        for (int i = 1; i <= columns; ++i) list += (i > 1 ? L",c" : L"c") + std::to_wstring(i);
        EXPECT_EQ(db.ExecuteSQL(L"CREATE TABLE " + table + L"(" + list + L")"), S_OK);
        // Add looks the number up here, so a table must be created before rows go in.
        m_columns[table] = columns;
    }
    std::map<CString, int> m_columns;
};
