// databases <folder of the sources> <folder of the language packs> <folder of the databases>
#include "tools/databases/tables.h"

int main(int count, char** arguments) {
    // The count includes the program's own name, so three folders make 4.
    if (count != 4) Fail("wants the folders of the sources, the language packs and the databases");
    const std::filesystem::path data = arguments[1], out = arguments[3];
    // Read once, for the client's and the logger's databases.
    const Translations translations = ReadTranslations(data / "client", arguments[2]);

    // The databases are finished one after the other: a failure in a later one leaves those before
    // it complete and in place.
    Builder loopgate(out / "LoopgateServerDB.db");
    loopgate.RunFile(data / "servers.sql");
    loopgate.RunFile(data / "loopgate.sql");
    BuildLoopgate(loopgate);
    loopgate.Finish();

    Builder busgate(out / "BusgateServerDB.db");
    busgate.RunFile(data / "servers.sql");
    busgate.RunFile(data / "busgate.sql");
    BuildBusgate(busgate);
    busgate.Finish();

    Builder client(out / "NewCorvaneDB.db");
    BuildClient(client, data, translations);
    client.Finish();

    Builder dataLogger(out / "DataLoggerDB.db");
    // The script has to come first, because the code after it inserts into tables that it doesn't
    // create, such as HartCommands.
    dataLogger.RunFile(data / "datalogger.sql");
    BuildDataLogger(dataLogger, data, translations);
    dataLogger.Finish();
}
