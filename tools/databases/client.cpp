/*
 * Reads the client's table files in a fixed order and writes each table to the database. Three
 * tables have writers of their own, the others go through Write with the translations. The SQL
 * script runs last, when the tables are there.
 */
#include "tools/databases/client.h"
#include "catalogue/alarms.h"

/// The transmitter's alarm log tells codes, the status bits: the names are the same.
static void AddAlarms(TextTable& codes) {
    // Alarms beyond A135 get no code here.
    for (const AlarmFacts& a : AllAlarms())
        if (a.alarm <= Alarm::A135)
            codes.rows.push_back({{std::to_string(int(a.alarm)), ToUtf8(a.text)}, {kEveryTransmitter}});
}

void BuildClient(Builder& db, const std::filesystem::path& data, const Translations& translations) {
    for (const char* file :
         {"transmitters", "units", "variables", "codes", "screens", "opcitems", "registers", "transfer"})
        for (TextTable& table : ReadTables(data / "client" / (std::string(file) + ".txt"))) {
            // Only adds rows to the table; the table itself is still written by the last branch
            // below.
            if (table.name == "AlarmCode") AddAlarms(table);
            if (table.name == "OpcItemId")
                WriteOpcItems(db, table);
            else if (table.name == "DataItems")
                WriteDataItems(db, table);
            else if (table.name == "TransferRegisters")
                WriteTransferItems(db, table);
            else
                Write(db, table, translations);
        }
    db.RunFile(data / "client.sql");
}
