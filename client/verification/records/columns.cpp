/*
 * Pairs the names of database columns with pointers to the members of one test, so that a table's
 * definition, its queries and its rows all follow from a single list. Each ColumnsOf joins groups
 * shared by both kinds of test with columns of its own. The pointers lead into the object passed
 * in, so a list is usable only as long as that object stays alive and in place. The key must come
 * first, because the table's definition makes the first column its primary key.
 */
#include "client/verification/records/columns.h"

namespace {
using Columns = std::vector<TableColumn>;

// Flattens the groups in the order given. The columns are copied, but their pointers still lead to
// the same test.
Columns Join(std::initializer_list<Columns> parts) {
    Columns all;
    for (const Columns& part : parts) all.insert(all.end(), part.begin(), part.end());
    return all;
}

// Takes the common base, so both tables get the same names. The txtCPHartDeviceID of MeterSetup is
// left out here, and the structural integrity list adds it itself.
Columns Meter(TestRecord& t) {
    return {{L"txtTransTag", &t.txtTransTag},
            {L"txtTransModel", &t.txtTransModel},
            {L"txtTransSerial", &t.txtTransSerial},
            {L"txtSensorSerial", &t.txtSensorSerial},
            {L"txtSensorModel", &t.txtSensorModel},
            {L"dfpMassFlowDamping", &t.dfpMassFlowDamping},
            {L"txtFlowCal", &t.txtFlowCal},
            {L"dfpMassFactor", &t.dfpMassFactor},
            {L"dfpDensityFactor", &t.dfpDensityFactor},
            {L"dfpVolFactor", &t.dfpVolFactor},
            {L"dfpDensityDamping", &t.dfpDensityDamping}};
}
Columns DensityCalibration(TestRecord& t) {
    return {{L"dfpK1", &t.dfpK1}, {L"dfpK2", &t.dfpK2}, {L"dfpD1", &t.dfpD1}, {L"dfpD2", &t.dfpD2}};
}
// The expected density has no unit column of its own: it is in the unit of the density reading,
// stored as idDensityUnits.
Columns ZeroAndDefinition(TestRecord& t) {
    return {{L"dfpCurrentZero", &t.dfpCurrentZero},
            {L"dfpFactoryZero", &t.dfpFactoryZero},
            {L"txtInstrOwner", &t.txtInstrOwner},
            {L"txtCompany", &t.txtCompany},
            {L"txtContact", &t.txtContact},
            {L"txtPhone", &t.txtPhone},
            {L"txtTestName", &t.txtTestName},
            {L"txtOpProcFluid", &t.txtOpProcFluid},
            {L"txtTestNote", &t.txtTestNote},
            {L"txtTestFluid", &t.txtTestFluid},
            {L"dfpExpectedDensity", &t.dfpExpectedDensity},
            {L"dfpUncertaintyLimit", &t.dfpUncertaintyLimit}};
}
// Builds the names from one stem: "Density" gives idDensityUnits and dfpDensity. The history
// queries filter on idDensityUnits, so that stem can't change alone.
Columns Value(const CString& name, Reading& r) {
    return {{L"id" + name + L"Units", &r.unit}, {L"dfp" + name, &r.value}};
}
// For readings averaged over a collection: "Temp" gives idTempUnits, dfpTempAvg and dfpTempStdDev.
// Mean and deviation share the one unit.
Columns Mean(const CString& name, Reading& r) {
    return {{L"id" + name + L"Units", &r.unit},
            {L"dfp" + name + L"Avg", &r.value},
            {L"dfp" + name + L"StdDev", &r.deviation}};
}

// clang-format off
constexpr const wchar_t* kQuantities[DataSet::kQuantities] = {
    L"StiffnessLPO", L"StiffnessRPO", L"Damping", L"MassLPO", L"MassRPO", L"ResFreqEst",
    L"DriveCurrent", L"DeltaT", L"Temp", L"Density", L"DriveFreq", L"LPOFilter", L"RPOFilter",
    L"AmpCalDriveToneReal", L"AmpCalDriveToneImag", L"AmpCalTestTone1Real", L"AmpCalTestTone1Imag",
    L"AmpCalTestTone2Real", L"AmpCalTestTone2Imag", L"AmpCalTestTone3Real", L"AmpCalTestTone3Imag",
    L"AmpCalTestTone4Real", L"AmpCalTestTone4Imag"};
// Sets 1, 4 and 5 store just the first six names, StiffnessLPO to ResFreqEst. With 23 for each of
// the other three, that makes 87 columns. Quantities beyond the count aren't saved, and they are
// kUnknown in a test read back.
constexpr std::size_t kStoredOfSet[DataSet::kSets] = {23, 6, 23, 23, 6, 6};  // so many of the quantities

// A name belongs to the element of frequencyResponse at the same position. Moving a name would
// attach existing columns to other values.
constexpr const wchar_t* kFrequencyResponse[] = {
    L"FRFCoeffT1LPOReal", L"FRFCoeffT1LPOImag", L"FRFCoeffT2LPOReal", L"FRFCoeffT2LPOImag",
    L"FRFCoeffT3LPOReal", L"FRFCoeffT3LPOImag", L"FRFCoeffT4LPOReal", L"FRFCoeffT4LPOImag",
    L"FRFCoeffDrLPOReal", L"FRFCoeffDrLPOImag",
    L"FRFCoeffT1RPOReal", L"FRFCoeffT1RPOImag", L"FRFCoeffT2RPOReal", L"FRFCoeffT2RPOImag",
    L"FRFCoeffT3RPOReal", L"FRFCoeffT3RPOImag", L"FRFCoeffT4RPOReal", L"FRFCoeffT4RPOImag",
    L"FRFCoeffDrRPOReal", L"FRFCoeffDrRPOImag",
    L"TestToneFreq1", L"TestToneFreq2", L"TestToneFreq3", L"TestToneFreq4", L"CarrierFreq", L"PoleReal", L"PoleImag",
    L"ResidueLPOReal", L"ResidueLPOImag", L"ResidueRPOReal", L"ResidueRPOImag",
    L"FRFToneLevel", L"ToneRampTime", L"BLCoef", L"FRFDriveTarget", L"FRFDrivePCoef"};
// clang-format on

Columns Diagnostics(StructuralIntegrityTest& t) {
    // Guards the number of names, 36, but not their order.
    static_assert(std::size(kFrequencyResponse) == std::tuple_size_v<decltype(t.frequencyResponse)>);
    Columns columns;
    // The number of the set ends the name: set 0 with quantity 9 gives dfpDensity_0, which stays
    // distinct from the test's own dfpDensity. Set 1 stops at dfpResFreqEst_1.
    for (std::size_t set = 0; set < DataSet::kSets; ++set)
        for (std::size_t q = 0; q < kStoredOfSet[set]; ++q)
            columns.push_back({Format(L"dfp%s_%d", kQuantities[q], set), &t.dataSets[set].values[q]});
    // These exist once per test and carry no set number, as in dfpCarrierFreq.
    for (std::size_t i = 0; i < std::size(kFrequencyResponse); ++i)
        columns.push_back({Format(L"dfp%s", kFrequencyResponse[i]), &t.frequencyResponse[i]});
    return columns;
}
}  // namespace

// Uses Mean for the five readings, since this test records averages of its samples together with
// their deviations.
std::vector<TableColumn> ColumnsOf(KnownDensityTest& t) {
    return Join({{{L"idTestInfoRec", &t.idTestInfoRec}, {L"dtsTestDate", &t.dtsTestDate}},
                 Meter(t),
                 DensityCalibration(t),
                 ZeroAndDefinition(t),
                 Mean(L"MassFlow", t.massFlow),
                 Mean(L"VolFlow", t.volumeFlow),
                 Mean(L"Density", t.density),
                 Mean(L"Temp", t.temperature),
                 Mean(L"StaticPress", t.pressure),
                 {{L"nlSPCRefNumRecs", &t.nlSPCRefNumRecs},
                  {L"bSPCRef", &t.bSPCRef},
                  {L"bStabilityWarning", &t.bStabilityWarning},
                  {L"bConfigChanged", &t.bConfigChanged},
                  {L"bZeroChanged", &t.bZeroChanged}}});
}

// Uses Value for the readings, so their deviations aren't stored. The device id is a column here
// because this test's history is looked up by it. Diagnostics adds 87 + 36 = 123 columns at the
// end.
std::vector<TableColumn> ColumnsOf(StructuralIntegrityTest& t) {
    return Join({{{L"idTestInfoRec", &t.idTestInfoRec},
                  {L"dtsTestDate", &t.dtsTestDate},
                  {L"idMVCount", &t.idMVCount},
                  {L"idMVCalType", &t.idMVCalType},
                  {L"txtCPHartDeviceID", &t.txtCPHartDeviceID}},
                 Meter(t),
                 {{L"dfpDensityTempCoef", &t.dfpDensityTempCoef}},
                 DensityCalibration(t),
                 {{L"dfpFD", &t.dfpFD}, {L"dfpDensityForFDCal", &t.dfpDensityForFDCal}},
                 ZeroAndDefinition(t),
                 Value(L"MassFlow", t.massFlow),
                 {{L"dfpMassFlowCutoff", &t.dfpMassFlowCutoff}},
                 Value(L"VolFlow", t.volumeFlow),
                 Value(L"Density", t.density),
                 Value(L"Temp", t.temperature),
                 {{L"dfpTempDamping", &t.dfpTempDamping}},
                 Value(L"StaticPress", t.pressure),
                 {{L"dfpPressCompFlowFactor", &t.dfpPressCompFlowFactor},
                  {L"dfpPressCompDensityFactor", &t.dfpPressCompDensityFactor},
                  {L"dfpPressFlowCal", &t.dfpPressFlowCal},
                  {L"bPressureCompEnabled", &t.bPressureCompEnabled},
                  {L"bConfigChanged", &t.bConfigChanged},
                  {L"bZeroChanged", &t.bZeroChanged},
                  {L"bMVState", &t.bMVState},
                  {L"idStiffnessOutOfLimitsLPO", &t.idStiffnessOutOfLimitsLPO},
                  {L"idStiffnessOutOfLimitsRPO", &t.idStiffnessOutOfLimitsRPO}},
                 Diagnostics(t)});
}
