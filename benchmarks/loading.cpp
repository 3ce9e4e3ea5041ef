// Loading the HART server's address space, beside reading the same rows with SQLite's own calls.
#include "platform/data/database.h"
#include "server/hart/loopgate.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <sqlite3.h>

namespace {
// Runs f ten times and keeps the shortest time, since other work on the machine can only add to
// it. The start value of 1e9 ms gives way to the first round.
template <class F>
double Milliseconds(F f) {  // the best of some rounds
    double best = 1e9;
    for (int round = 0; round < 10; ++round) {
        const auto start = std::chrono::steady_clock::now();
        f();
        best =
            std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

// The yardstick: steps through all rows of nine tables and touches every column, without building
// anything from them.
void ReadPlainly(const char* file) {
    sqlite3* db = nullptr;
    sqlite3_open(file, &db);
    for (const char* table : {"Conversions", "SimulationSignals", "DigitalAlarmDefinitions", "LimitAlarmDefinitions",
                              "DeviceParameters", "Ports", "Devices", "Commands", "DataItems"}) {
        sqlite3_stmt* rows = nullptr;
        sqlite3_prepare_v2(db, ("SELECT * FROM " + std::string(table)).c_str(), -1, &rows, nullptr);
        // Volatile, so that the compiler can't drop the reads as unused. A text adds its first
        // byte, which for an empty one is the closing zero, and other types add their integer
        // value, 0 for NULL.
        volatile std::int64_t sum = 0;
        while (sqlite3_step(rows) == SQLITE_ROW)
            for (int i = 0; i < sqlite3_column_count(rows); ++i)
                sum = sum + (sqlite3_column_type(rows, i) == SQLITE_TEXT ? sqlite3_column_text(rows, i)[0]
                                                                         : sqlite3_column_int(rows, i));
        // Has to come before sqlite3_close, which refuses to close a database with open
        // statements.
        sqlite3_finalize(rows);
    }
    sqlite3_close(db);
}
}  // namespace

int main() {
    const std::string file = DataSourceFile(L"LoopgateServerDB").string();
    std::size_t items = 0;
    const double plain = Milliseconds([&] { ReadPlainly(file.c_str()); });
    // Both objects live inside the timed function, so opening, loading and destroying them all
    // count. If no round can load, the line printed below says 0 items.
    const double loading = Milliseconds([&] {
        CDatabase database;
        CLoopgateConfiguration configuration;
        if (FAILED(database.OpenFile(file)) || FAILED(configuration.Load(database))) return;
        // Set back in each round, so that the sum is that of one load and not of ten.
        items = 0;
        // The items hang three levels below the root, under port, device and command. The casts
        // rely on the nodes of these levels being branches.
        for (const auto& port : configuration.GetAddressSpace()->GetRoot().GetChildren())
            for (const auto& device : static_cast<COPCMemoryBranch&>(*port).GetChildren())
                for (const auto& command : static_cast<COPCMemoryBranch&>(*device).GetChildren())
                    items += static_cast<COPCMemoryBranch&>(*command).GetChildren().size();
    });
    std::printf("%zu items: plain reading %.1f ms, address space %.1f ms, ratio %.1f (goal: at most 5)\n", items, plain,
                loading, loading / plain);
}
