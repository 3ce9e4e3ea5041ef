// databases <folder of the sources> <folder of the databases>
#include "tools/databases/builder.h"

int main(int count, char** arguments) {
    if (count != 3) Fail("wants the folder of the sources and that of the databases");
    const std::filesystem::path data = arguments[1], out = arguments[2];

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
    BuildClient(client, data);
    client.Finish();

    Builder dataLogger(out / "DataLoggerDB.db");
    dataLogger.RunFile(data / "datalogger.sql");
    BuildDataLogger(dataLogger, data / "client");
    dataLogger.Finish();
}
