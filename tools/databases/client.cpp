#include "tools/databases/client.h"

void BuildClient(Builder& db, const std::filesystem::path& data) {
    const Translations translations = ReadTranslations(data / "client");
    for (const char* file :
         {"transmitters", "units", "variables", "codes", "screens", "opcitems", "registers", "transfer"})
        for (const TextTable& table : ReadTables(data / "client" / (std::string(file) + ".txt")))
            if (table.name == "OpcItemId")
                WriteOpcItems(db, table);
            else if (table.name == "DataItems")
                WriteDataItems(db, table);
            else if (table.name == "TransferRegisters")
                WriteTransferItems(db, table);
            else
                Write(db, table, translations);
    db.RunFile(data / "client.sql");
}
