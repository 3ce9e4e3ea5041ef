// show [type [revision]]: what the client knows about a transmitter.
#include "platform/base/resource.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qorstore/clientdatabase.h"
#include "shared/qorstore/values.h"
#include <cstdio>
#include <cstdlib>
#include <utility>

namespace {
// The database is opened by this number, not by the name itself, so kTexts has to hold a text for
// it.
constexpr DWORD kDataSource = 13000;
constexpr ResourceText kTexts[] = {{kDataSource, L"NewCorvaneDB"}};
const Module kProgram(L"show", kTexts);

void Print(ClientDatabase& database, const CString& table) {
    constexpr int most = 5;
    int count = 0;
    CString first;
    // A result of 0 means that there is a record; any other ends the loop. All records are
    // counted, but only five are listed: seven rows print the count 7, five entries and the dots.
    // An empty table prints nothing.
    for (DWORD result = database.GetFirstRecord(table); result == 0; result = database.GetNextRecord(), ++count) {
        const ClientDatabase::iterator& at = database.GetActiveTableIterator();
        CString name;
        database.GetFieldValue(L"Name", name, at);
        if (count < most) first += L"  " + at.record->first + (name.empty() ? L"" : L" " + name);
    }
    if (count)
        std::printf("%-34s%6d%s%s\n", ToUtf8(table).c_str(), count, ToUtf8(first).c_str(), count > most ? "  ..." : "");
}
}  // namespace

int main(int count, char** words) {
    constexpr int english = 1033;
    // The revision is ten times the one printed: 50 appears as 5.0. Words that aren't numbers
    // become 0.
    const int type = count > 1 ? std::atoi(words[1]) : 36, revision = count > 2 ? std::atoi(words[2]) : 50;
    ClientDatabase database(kDataSource, english);
    if (const DWORD result = database.Open(type, revision)) {
        CreateQorError(result)->ReportError();
        return 1;
    }
    CString name = L"unknown";
    database.GetFieldValue(L"Transmitter", L"Name", type, name);
    std::printf("Transmitter type %d, %s, revision %.1f\n\n%-34s%6s  first entries\n", type, ToUtf8(name).c_str(),
                revision / 10.0, "table", "rows");
    CString last;
    // A table may have several definitions. It is printed once if they stand next to each other,
    // as each name is compared only with the one before.
    for (const CacheRecordDef& d : MakeCacheDefinitions(english))
        if (std::exchange(last, d.name) != d.name) Print(database, d.name);
    return 0;
}
