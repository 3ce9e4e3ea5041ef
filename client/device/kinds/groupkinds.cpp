/*
 * Turns the number of a kind of group into its settings, and chooses the group for the flow
 * configuration by the type of device. FindGroupKind looks the number up in a sorted table and
 * combines the row with the connected protocol, which gives the server group's name, whether
 * values come by subscription from the start, and the HART rate. Both functions ask for the
 * protocol or the device type at the time of the call, so what they return fits the connection of
 * that moment and doesn't follow a later change.
 */
#include "client/device/kinds/groupbase.h"
#include "client/device/kinds/groups.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include <algorithm>

namespace {
// Bits, to be combined in a row and tested one at a time by FindGroupKind. Single isn't the sum of
// Modbus and Hart: a row with only those two is not active for a kind with one class.
enum ActiveFor { None = 0, Modbus = 1, Hart = 2, Single = 4 };  // Single: a kind with one class for both protocols
struct Row {
    // Numbers have gaps, such as 16 to 18 and 94. Two numbers may have the same name, as 3 and 4
    // do.
    int number;
    const wchar_t* name;
    int active;         ///< whose groups get values by subscription from the start
    // Used over HART only; over Modbus FindGroupKind gives -1 whatever the row says. Row 112
    // therefore gives 1000 over HART and -1 over Modbus.
    int hartRate = -1;  ///< milliseconds
    // Set only where the name differs over HART: row 54 is DEVICE over Modbus and CONFIG_DEVICE
    // over HART. Null means that `name` serves both.
    const wchar_t* hartName = nullptr;
};
// Sorted by number.
constexpr Row kKinds[] = {
    {1, L"PROCESS_VARS", Modbus},
    {2, L"OUTPUT_LEVELS", Modbus | Hart | Single},
    {3, L"CONNECT", None},
    {4, L"CONNECT", None},
    {5, L"PRECONNECT", None},
    {6, L"DIAGNOSTIC_INFO", Modbus | Hart},
    {7, L"BATCHER_RUN", Modbus},
    {8, L"FILLER_RUN", Modbus},
    {9, L"BATCHER_INVENTORY", Modbus},
    {10, L"TOTALIZER_CONTROL", Modbus | Single},
    {11, L"ED_TOTALIZER_CONTROL", Modbus},
    {12, L"H_API_TOTALIZER_CONTROL", Modbus | Hart},
    {13, L"CP_DIAGNOSTICS", Single},
    {14, L"BYTE_SWAP_CP_DIAGNOSTICS", Single},
    {15, L"CHANGEABLE_CP_DIAGNOSTICS", Single},
    {19, L"STATUS_CRITICAL_DEFAULT", Modbus | Hart},
    {20, L"STATUS_OPERATIONAL_DEFAULT", Modbus | Hart},
    {21, L"STATUS_INFORMATIONAL_DEFAULT", Modbus | Hart},
    {37, L"CONFIG_FLOW", None},
    {38, L"CONFIG_SENSOR", None},
    {39, L"CONFIG_QUARTO_CFG", None},
    {40, L"CONFIG_SPECIAL_UNITS", None},
    {41, L"CONFIG_EVENTS", Modbus},
    {42, L"CONFIG_DISCRETE_EVENTS", Modbus},
    {43, L"CONFIG_FI", Modbus},
    {44, L"CONFIG_DI_MAP", Modbus},
    {45, L"CONFIG_PRINTER", Modbus},
    {46, L"CONFIG_BATCHER", Modbus},
    {47, L"CONFIG_FILLING", Modbus},
    {48, L"CONFIG_SYSTEM", Modbus},
    {49, L"CONFIG_ALARM", Modbus},
    {50, L"CONFIG_TEMPERATURE", Modbus},
    {51, L"CONFIG_DENSITY", None},
    {52, L"ANALOG_OUTPUT", Modbus},
    {53, L"VARIABLE_MAPPING", None},
    {54, L"DEVICE", None, -1, L"CONFIG_DEVICE"},
    {55, L"DISPLAY", None},
    {56, L"PRESSURE", None},
    {57, L"POLLED_VARS", None},
    {58, L"485COMM", None},
    {59, L"DISCRETE_IO", None},
    {60, L"CHANNEL", None},
    {61, L"VISCOSITY", None},
    {62, L"API", None},
    {63, L"FNBLK", Single},
    {64, L"ED", Single},
    {65, L"ED-TAB2", Single},
    {66, L"MODBUS", Single},
    {67, L"MODBUS2", Single},
    {68, L"FREQUENCY", None},
    {69, L"TRANSMITTER_OPTIONS", None},
    {70, L"CAROUSEL SAFETY", None},
    {71, L"FIX_FREQUENCY", Modbus},
    {72, L"FIX_DO_UPDATE", Modbus | Hart, -1, L"FIXDO_UPDATE"},
    {73, L"FIX_MAOUT1", Modbus},
    {74, L"FIX_MAOUT2", Modbus},
    {75, L"AOC CAL", Modbus, -1, L"AOC_CAL"},
    {76, L"FLOW CAL", Modbus, -1, L"FLOW_CAL"},
    {77, L"MA TRIM", Modbus},
    {78, L"DATALOGGER", None},
    {79, L"CUSTODY_TRANSFER", None},
    {80, L"DENSITY CAL - POINT 1", Modbus | Single},
    {81, L"DENSITY CAL - POINT 2", Modbus | Single},
    {82, L"DENSITY CAL - POINT 3", Modbus},
    {83, L"DENSITY CAL - POINT 4", Modbus},
    {84, L"DENSITY CAL - FLOWING DENSITY", Modbus},
    {85, L"TEMPERATURE OFFSET CAL", Modbus},
    {86, L"TEMPERATURE SLOPE CAL", Modbus},
    {87, L"VISCOSITY OFFSET CAL", Modbus},
    {88, L"VISCOSITY SLOPE CAL", Modbus},
    {89, L"UPLOAD/DOWNLOAD", None},
    {90, L"API_PROCESS_VAR", Modbus | Hart},
    {91, L"ED_PROCESS_VAR", Single},
    {92, L"FINGERPRINT", None},
    {93, L"INSTALLED_OPTIONS", Modbus | Hart},
    {95, L"DATALOGGER_STATUS", None},
    {96, L"READ_DI", Modbus | Hart},
    {97, L"READ_FI", Modbus | Hart},
    {98, L"COM_CONTROL", None},
    {99, L"GAS_UNIT_CONFIGURATOR_START", Modbus | Hart},
    {100, L"GAS_UNIT_CONFIGURATOR_SUMMARY", Modbus | Hart},
    {101, L"GAS_CFG_PROP", Modbus | Hart},
    {102, L"GAS_CFG_SUMMARY", Modbus | Hart},
    {103, L"MONITOR", Modbus},  // over HART the main frame has it read when the screens leave the line free
    {104, L"PPIVARS_SCREEN1", Modbus},
    {105, L"PPIVARS_SCREEN2", Modbus},
    {106, L"PPIVARS_SCREEN3", Modbus},
    {107, L"PPIVARS_SCREEN4", Modbus},
    {108, L"PPIVARS_SCREEN5", Modbus},
    {109, L"ALARM_LOG_LOW", None},
    {110, L"ALARM_LOG_HIGH", None},
    {111, L"FCFV_P1_DEVICE_CONFIG", Modbus},
    {112, L"FCFV_P2_TEST_DEF", Modbus, 1000},
    {113, L"FCFV_P2_TEST_DEF_SI", Modbus, 1000},
    {114, L"FCFV_P3_DATA_COLLECT", Modbus, 1000},
    {115, L"FCFV_P4_DATA_COLLECT", Modbus},
    {116, L"FCFV_P5_DATA_COLLECT", Modbus},
    {117, L"FCFV_STIFFNESS", Modbus},
    {118, L"POWER_RESET_ALARM", None},
    {119, L"SENSOR_SIM", Modbus},
    {120, L"STATUS_SIM", Modbus},
    {121, L"SENSOR_LIMITS", Single},
    {122, L"DEVICE_DATALOGGER", Modbus | Hart},
    {123, L"FCFV_VERIFY", Modbus},
    {124, L"CONFIG_TOT_INV_LABEL", None},
    {125, L"H_MOSFLOW_TO_TOT_INVN_LABEL", None},
    {126, L"H_ED_MOSFLOW_TO_TOT_INVN_LABEL", Single},
    {127, L"H_ED_STD_MOSFLOW_TO_TOT_INVN_LABEL", Single},
    {128, L"H_API_MOSFLOW_TO_TOT_INVN_LABEL", Single},
    {129, L"H_CW_PROPERTYPAGE1", Modbus | Hart},
    {130, L"H_CWCHANNEL_PROPERTYPAGE1", Modbus | Hart},
    {131, L"H_CWCHANNEL_PROPERTYPAGE2", Modbus | Hart},
    {132, L"H_CWCHANNEL_PROPERTYPAGE3", Modbus | Hart},
    {133, L"H_CWCHANNEL_PROPERTYPAGE4", Modbus | Hart},
    {134, L"H_CWCHANNEL_PROPERTYPAGE5", Modbus | Hart},
    {135, L"H_CWCHANNEL_PROPERTYPAGE6", Modbus | Hart},
    {136, L"H_CWCHANNEL_PROPERTYPAGE7", Modbus | Hart},
    {137, L"H_ENTRANED_GAS_ANALYST", Modbus | Hart},
};
}  // namespace

// The caller says by `oneClass` whether the kind has one class for both protocols; the table isn't
// asked for that. The number must have a row of its own, because the search stops at the first row
// that isn't below it and doesn't compare again: 94 would get the settings of 95.
GroupKind FindGroupKind(int number, bool oneClass) {
    // A binary search, so a new row has to go in at its place by number; out of order, it could
    // hide itself or others.
    const Row* row = std::lower_bound(std::begin(kKinds), std::end(kKinds), number,
                                      [](const Row& r, int n) { return r.number < n; });
    const bool hart = IsHartProtocol();
    // One class goes before the protocol. Row 10 has Modbus | Single, 1 + 4 = 5: with one class 5
    // & 4 makes it active over both protocols, with two it is active over Modbus by 5 & 1 and not
    // over HART, as 5 & 2 is 0.
    const ActiveFor who = oneClass ? Single : hart ? Hart : Modbus;
    // Name and rate follow the protocol even for a kind with one class; only the subscription is
    // decided by `who`.
    return {hart && row->hartName ? row->hartName : row->name, (row->active & who) != 0, hart ? row->hartRate : -1};
}

std::unique_ptr<QorGroup> CreateFlowConfigGroup() {
    // Asked once, so both comparisons see the same type. A type that is neither of the two, or not
    // a known one, gets the general group, and the caller sees only a QorGroup in each case.
    const int type = Session().GetDeviceTypeCode();
    if (type == DeviceType::Sorn) return ConfigFlowSornGroup::CreateGroup();
    if (type == DeviceType::Wend) return ConfigFlowWendGroup::CreateGroup();
    return ConfigFlowGroup::CreateGroup();
}
