/*
 * Describes the fingerprint table and the device operations behind it. Each row of kRows joins a
 * variable to the controls for its name, five statistics and unit. The transmitter computes
 * statistics for one variable at a time, so SelectVariable has to come before ReadStatistics, and
 * the answer says which variable it belongs to.
 */
#pragma once
#include "catalogue/variables.h"
#include "client/device/kinds/groupbase.h"

namespace FingerPrintDialog {
enum Id : int { Type = 1249, UnitSet = 1469, Zero = 1143, SaveFactory = 1212, ResetExtremes = 1151 };
struct VariableRow {
    int variable, name;
    // The control numbers don't run in this order: for mass flow the deviation is 1142, after the
    // minimum 1140 and the maximum 1141.
    int values[5];  ///< instantaneous, average, deviation, minimum, maximum
    int unit;
};
// The dialog refers to these rows by place, so inserting or moving one also changes the lines
// there.
inline constexpr VariableRow kRows[] = {
    {Variable::MassFlow, 1144, {1138, 1139, 1142, 1140, 1141}, 1213},
    {Variable::VolumeFlow, 1145, {1146, 1147, 1150, 1148, 1149}, 1214},
    {Variable::Temperature, 1152, {1153, 1154, 1157, 1155, 1156}, 1215},
    {Variable::Density, 1158, {1159, 1160, 1163, 1161, 1162}, 1216},
    {Variable::TubeFrequency, 1164, {1165, 1166, 1169, 1167, 1168}, 1217},
    {Variable::DriveGain, 1170, {1171, 1172, 1175, 1173, 1174}, 1218},
    {Variable::LeftPickoff, 1176, {1177, 1178, 1181, 1179, 1180}, 1219},
    {Variable::RightPickoff, 1182, {1183, 1184, 1187, 1185, 1186}, 1220},
    {Variable::BoardTemperature, 1188, {1189, 1190, 1193, 1191, 1192}, 1221},
    {Variable::InputVoltage, 1194, {1195, 1196, 1199, 1197, 1198}, 1223},
    {Variable::LiveZero, 1200, {1201, 1202, 1205, 1203, 1204}, 1224},
    {Variable::MeterTemperature, 1206, {1207, 1208, 1211, 1209, 1210}, 1225},
};
}  // namespace FingerPrintDialog

struct IFingerPrint : GroupInterface {
    struct Statistics {
        // Each stays -1 until it is read, so an unfilled result matches no row.
        int variable = -1, type = -1, units = -1;  ///< what the transmitter computed them for
        CString values[5];                         ///< instantaneous, average, deviation, minimum, maximum
    };
    virtual DWORD SelectVariable(int /*code*/) { return kNotOffered; }
    virtual DWORD ReadStatistics(Statistics*) { return kNotOffered; }
    virtual DWORD SaveFactoryFingerprint() { return kNotOffered; }
    virtual DWORD ResetStatistics() { return kNotOffered; }
};
inline constexpr KindFacts kFingerPrintKind{L"FINGERPRINT"};
using FingerPrintGroup = GroupOf<kFingerPrintKind, IFingerPrint, class QorGroupFingerPrint>;
