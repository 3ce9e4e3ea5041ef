// Opening the client database for one transmitter, beside reading the same rows with SQLite's own calls.
#include "platform/base/resource.h"
#include "shared/qorstore/clientdatabase.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <sqlite3.h>

namespace {
constexpr int kType = 36, kRevision = 45, kLanguage = 1033;
// The client database is opened by the number 13000, and this text leads from it to the database's
// name.
constexpr ResourceText kTexts[] = {{13000, L"NewCorvaneDB"}};
const Module texts(L"benchmark", kTexts);

template <class F>
double Milliseconds(F f) {
    const auto start = std::chrono::steady_clock::now();
    f();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Runs the client's own queries and touches every column's text, so that SQLite really has to
// deliver it. The sum serves only to keep that work from being dropped, and gives 0 rows when no
// text came at all.
int ReadPlainly() {
    int rows = 0;
    std::size_t sum = 0;
    sqlite3* db = nullptr;
    sqlite3_open(DataSourceFile(L"NewCorvaneDB").c_str(), &db);
    for (const CacheRecordDef& definition : MakeCacheDefinitions(kLanguage)) {
        sqlite3_stmt* query = nullptr;
        // The definitions are templates: type and revision have to be filled in before SQLite can
        // prepare them.
        sqlite3_prepare_v2(db, ToUtf8(ParseSQL(definition.query, kType, kRevision)).c_str(), -1, &query, nullptr);
        for (; sqlite3_step(query) == SQLITE_ROW; ++rows)
            for (int i = 0; i < sqlite3_column_count(query); ++i)
                if (const unsigned char* text = sqlite3_column_text(query, i)) sum += text[0];
        sqlite3_finalize(query);
    }
    sqlite3_close(db);
    return sum ? rows : 0;
}
}  // namespace

int main() {
    // Larger than any real time, so the first round replaces it. The minimum is kept because
    // disturbances only ever add time.
    double plain = 1e9, opening = 1e9;  // the best of rounds that take turns
    int rows = 0;
    ClientDatabase client(13000, kLanguage);
    for (int round = 0; round < 20; ++round) {
        plain = std::min(plain, Milliseconds([&] { rows = ReadPlainly(); }));
        opening = std::min(opening, Milliseconds([&] { client.Open(kType, kRevision); }));
        // Outside the timing, and needed so that the next round opens from the start again.
        client.Close();
    }
    std::printf("%d rows: plain reading %.1f ms, client database %.1f ms, ratio %.2f (goal: below 2)\n", rows, plain,
                opening, opening / plain);
}
