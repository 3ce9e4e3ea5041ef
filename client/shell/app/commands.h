// The menu and its commands are rows of the table in commands.cpp. A command that runs a dialog with arguments of its
// own is offered by that dialog's .cpp file:
//   static const OfferCommand kOffer(ID_CAL_AOC, [] { CalAOC().DoModal(); });
#pragma once
#include "platform/ui/frame.h"

class QorTransmitter;

enum : int { FullMenu = 128, ReducedMenu = 130 };
int MenuFor(const QorTransmitter&);

enum : int {
    ID_CONNECT = 32771,
    ID_RUN_BATCHER = 32772,
    ID_BATCHER_INVENTORIES = 32773,
    ID_DISCONNECT = 32774,
    ID_CONFIGURATION = 32775,
    ID_OUTPUT_LEVELS = 32776,
    ID_PROCESS_VARIABLES = 32777,
    ID_ALARM_LOG = 32778,
    ID_STATUS = 32779,
    ID_CAL_AOC = 32780,
    ID_CORE_PROCESSOR_DIAGNOSTICS = 32781,
    ID_CAL_ZERO = 32782,
    ID_DIAGNOSTIC_INFORMATION = 32783,
    ID_PREFERENCES = 32788,
    ID_CAL_DENSITY_POINT1 = 32789,
    ID_CAL_DENSITY_POINT2 = 32790,
    ID_CAL_FLOWING_DENSITY = 32791,
    ID_TOTALIZER_CONTROL = 32794,
    ID_FIX_FREQUENCY = 32795,
    ID_FIX_MA1 = 32797,
    ID_FIX_MA2 = 32798,
    ID_TRIM_MA2 = 32799,
    ID_CAL_TEMPERATURE_OFFSET = 32800,
    ID_CAL_TEMPERATURE_SLOPE = 32801,
    ID_TRIM_MA1 = 32802,
    ID_FINGER_PRINT = 32804,
    ID_CAL_DENSITY_POINT3 = 32805,
    ID_CAL_DENSITY_POINT4 = 32806,
    ID_API_PROCESS_VARIABLES = 32807,
    ID_ED_PROCESS_VARIABLES = 32809,
    ID_FIX_DISCRETE_OUTPUT = 32810,
    ID_READ_DISCRETE_INPUT = 32811,
    ID_INSTALLED_OPTIONS = 32812,
    ID_CAL_VISCOSITY_OFFSET = 32813,
    ID_CAL_VISCOSITY_SLOPE = 32814,
    ID_LOAD_CONFIGURATION = 32815,
    ID_SEND_CONFIGURATION = 32816,
    ID_GAS_UNIT_CONFIGURATOR = 32818,
    ID_CAL_DENSITY_DUAL_POINT = 32819,
    ID_CUSTODY_TRANSFER = 32821,
    ID_READ_FREQUENCY_INPUT = 32822,
    ID_PPI_SCREEN1 = 32824,  ///< to 5
    ID_ED_TOTALIZER_CONTROL = 32834,
    ID_RUN_FILLER = 32836,
    ID_OPTIONS = 32837,
    ID_METER_VERIFICATION = 32840,
    ID_STRUCTURAL_INTEGRITY = 32845,
    ID_DATA_LOGGER = 32846,
    ID_DEVICE_DATA_CAPTURE = 32847,
    ID_API_TOTALIZER_CONTROL = 32854,
    ID_COMMISSIONING_WIZARD = 32857,
    ID_ENTRAINED_GAS_ANALYZER = 32859,
    ID_GAS_WIZARD = 32900,  ///< in no menu: the flow page has its button
};

struct OfferCommand {
    OfferCommand(int id, void (*run)());
};

/// Runs a command, or says whether it can be run now. False for a message that is neither.
bool HandleCommand(MSG&);
