/*
 * Looks up a screen's class name in the client database, then swaps or clears it for particular
 * cores and transmitters. An empty string stands for a screen that isn't found as well as for one
 * that doesn't suit.
 */
#include "client/shell/screen/availability.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "shared/qorstore/clientdatabase.h"

CString GetScreenClassName(const CString& screen) {
    const auto transmitter = Session().GetTransmitter();
    const ClientDatabase* database = Session().GetClientDatabase();
    CString name;
    if (!transmitter || !database || !database->IsOpen()) return name;
    const std::wstring_view forOtherProtocol = IsHartProtocol() ? L"bModbusOnly" : L"bHartOnly";
    // Rows kept for the other protocol are passed over: over HART a row needs bModbusOnly = 0,
    // otherwise bHartOnly = 0.
    database->GetFieldValue(L"Screens", L"Name", name, {{L"CategoryName", screen}, {forOtherProtocol, L"0"}});
    if (name.empty()) return name;

    const int core = transmitter->GetAttachedCoreDeviceType();
    if (core == DeviceType::Cobalt && name == L"ConfigSensorSimulation") return {};
    if (core == DeviceType::Nickel) {
        if (name == L"CoreProcessorDiagnostics") return L"CoreProcessorDiagnosticsFjorda";
        if (name == L"ConfigEDTab1") return L"ConfigEDTabPlover";
        if (name == L"ConfigEDTab2") return L"ConfigEDTabSkua";  // the core has the curves: a column more
        if (name == L"EDProcessVars") return L"EDProcessVarsNickel";
    }
    // These two cases go by the screen asked for and not by the class name found, unlike those of
    // the core above.
    if (transmitter->Is("Fjorda") && transmitter->HasSafeOutputs()) {
        if (screen == L"ConfigAnalogOutput") return L"ConfigAnalogOutputIS";
        if (screen == L"OutputLevels") return L"OutputLevelsPike";
    }
    return name;
}
