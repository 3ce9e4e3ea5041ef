// Which HART field is which register: the sensor, flow, density, temperature, pressure and their corrections.
#include "tools/transmitter/behaviour/behaviour.h"
#include <charconv>
#include <iomanip>
#include <sstream>

namespace simulated {
namespace {
// Links the HART fields for calibration, damping, cutoffs, compensation, polling and simulation to
// their registers when it is constructed. Most are direct joins, some of which depend on the model
// or its revision. Two fields need work at each access: the damping of the primary variable, which
// follows whatever variable is primary at that moment, and the density calibration number, a text
// of 14 characters that is put together from three registers and taken apart into them again.
class MeasurementLinks : public Behaviour {
public:
    explicit MeasurementLinks(State& s) : Behaviour(s) {
        // Several fields may lead to one register, so a write through one shows in the others:
        // variable codes 0 and 5 share the flow damping sfp40189, sfpSlugDuration and
        // sfpFaultOutputDuration share sfp40141, and the packed sensor models of both lengths come
        // from one text. The polling fields of the DPX commands are likewise the first pair of the
        // numbered polling fields.
        memory.Join({
            {"dwPVSensorSerialNumber", "dw40127_SensorSerialNumber"},
            {"byVarCode=* dwSensorSerialNumber", "dw40127_SensorSerialNumber"},
            {"byFlangeTypeCode", "ns40129_FlangeType"},
            {"bySensorMaterialCode", "ns40130_SensorMaterial"},
            {"byLinerMaterialCode", "ns40131_LinerMaterial"},
            {"bySensorTypeCode", "wnc41139_SensorTypeCode"},
            {"strSensorModel_Pck16", "str40425_SensorType_Str16"},
            {"strSensorModel_Pck8", "str40425_SensorType_Str16"},
            {"byFlowDirectionConfigCode", "wnc40017_FlowDirectionCode"},
            {"strSensorFlowCalNumber_Str10", "str40072_FlowCalFactor_Str10"},
            {"sfpMeasuredLowFlowCutoff", "sfp40195_MassFlowCutoffForDigitalOutputs"},
            {"byVarCode=0 sfpDampingValue", "sfp40189_FlowRateInternalDamping"},
            {"byVarCode=5 sfpDampingValue", "sfp40189_FlowRateInternalDamping"},
            {"byVarCode=1 sfpDampingValue", "sfp40191_TemperatureInternalDamping"},
            {"byVarCode=3 sfpDampingValue", "sfp40193_DensityInternalDamping"},
            {"sfpMassRateFlowFactor", "sfp40279_MassRateFactor"},
            {"sfpVolumeRateFlowFactor", "sfp40281_VolumeRateFactor"},
            {"sfpDensityFactor", "sfp40283_DensityFactor"},
            {"wMaxZeroingTime", "w40136_MaxZeroTime"},
            {"sfpFactoryZeroOffset", "sfp3xxxx_FactoryZero"},
            {"sfpZeroOffset", "sfp40233_FlowSignalOffsetAtZeroFlow"},
            {"byEnableGSV", "b00078_EnableGasStdVolCalcs"},
            {"sfpGSVGasDensity", "sfp40453_GSVDensityForCalculation"},
            {"sfpGasStandardVolumeCutoff", "sfp40461_GSVFlowCutOff"},
            {"sfpDensityHighLimit", "sfp40199_HighDensityLimit"},
            {"sfpDensityLowLimit", "sfp40201_LowDensityLimit"},
            {"sfpSlugDuration", "sfp40141_SlugDuration"},
            {"sfpFaultOutputDuration", "sfp40141_SlugDuration"},
            {"sfpDensityCutoff", "sfp40149_LowDensityCutoff"},
            {"sfpDensCalConstantD1", "sfp40155_Density1"},
            {"sfpDensCalConstantD2", "sfp40157_Density2"},
            {"sfpDensCalConstantK1", "sfp40159_DensityCalConstant1"},
            {"sfpDensCalConstantK2", "sfp40161_DensityCalConstant2"},
            {"sfpTempCorrFactorForDensity", "sfp40163_DensityTemperatureCoefficient"},
            {"sfpDensCalConstantD3", "sfp40509_QuartoD3"},
            {"sfpDensCalConstantD4", "sfp40511_QuartoD4"},
            {"sfpDensCalConstantK3", "sfp40503_QuartoK3"},
            {"sfpDensCalConstantK4", "sfp40519_QuartoK4"},
            {"sfpFlowTempGradientCoeff", "sfp40505_QuartoFTG"},
            {"sfpFlowFrequencyCoeff", "sfp40507_QuartoFFQ"},
            {"sfpDensityTempGradientCoeff", "sfp40513_QuartoDTG"},
            {"sfpDensityFrequencyCoeff1", "sfp40515_QuartoDFQ1"},
            {"sfpDensityFrequencyCoeff2", "sfp40517_QuartoDFQ2"},
            {"strSensorTempCalFactor_Str14", "str40080_TemperatureCalSlopeAndOffset_Str16"},
            {"byEnableExternTempInput", "b00086_EnableUseExternalTempForCalcs"},
            {"sfpStaticTemp", "sfp40449_ExternalTemperatureInput"},
            {"sfpFlowPressCorrFactor", "sfp40267_PressureCorrectionFactorForFlow"},
            {"sfpDensityPressCorrFactor", "sfp40269_PressureCorrectionFactorForDensity"},
            {"sfpZeroPressCorrPoint", "sfp40271_FlowCalibrationPressure"},
            {"sfp04MilliampPressure", "sfp40273_PressureInput4Ma_Tarn"},
            {"sfp20MilliampPressure", "sfp40275_PressureInput20Ma_Tarn"},
            {"byEnablePressCorrCode", "b00082_EnableCoriolisPressureComp"},
            {"sfpStaticPressValue", "sfp40451_External_PressureInput"},
            {"strViscosityCalFactor_Str14", "str40088_ViscosityCalFactor_Str14"},
            {"byDPXPollControlCode", "wnc40302_PollingControlCode1"},
            {"strDPXTag_Pck8", "str40298_PollingTag1_Str8"},
            {"byPollingControlCode1", "wnc40302_PollingControlCode1"},
            {"byPollingControlCode2", "wnc41144_PollingControlCode2"},
            {"byPolledVarCode1", "wnc41145_PolledVariableCode1"},
            {"byPolledVarCode2", "wnc41146_PolledVariableCode2"},
            {"strTransmitter1Tag_Pck8", "str40298_PollingTag1_Str8"},
            {"strTransmitter2Tag_Pck8", "str41140_PollingTag2_Str8"},
            {"byEnableAPICalcs", "b00072_EnableAPI2540"},
            {"byAPI2540CTLTableTypeCode", "wnc40351_API2540CTLTableType"},
            {"sfpAPIRefTemp", "sfp40319_APIReferenceTemp"},
            {"sfpAPIThermExpanCoeff", "sfp40323_APIThermalExpansionCoeff"},
            {"byEDCurveNumber", "wnc40523_ActiveCalculationCurve"},
            {"byEnableSimulationMode", "b00255_EnableSimulationMode"},
            {"byMassFlowSimulationModeCode", "wnc43171_MassFlowWaveformCode"},
            {"sfpMassFlowFixedValue", "sfp43175_SimModeFixedValue_MassFlow"},
            {"sfpMassFlowMinAmpOfWaveform", "sfp43177_MinSineTriWaveAmp_MassFlow"},
            {"sfpMassFlowMaxAmpOfWaveform", "sfp43179_MaxSineTriWaveAmp_MassFlow"},
            {"sfpMassFlowPeriodOfWaveform", "sfp43181_SineTriWavePeriod_MassFlow"},
            {"byTempSimulationModeCode", "wnc43172_LineTempWaveformCode"},
            {"sfpTempFixedValue", "sfp43183_SimModeFixedValue_LineTemp"},
            {"sfpTempMinAmpOfWaveform", "sfp43185_MinSineTriWaveAmp_LineTemp"},
            {"sfpTempMaxAmpOfWaveform", "sfp43187_MaxSineTriWaveAmp_LineTemp"},
            {"sfpTempPeriodOfWaveform", "sfp43189_SineTriWavePeriod_LineTemp"},
            {"byDensitySimulationModeCode", "wnc43173_DensityWaveformCode"},
            {"sfpDensityFixedValue", "sfp43191_SimModeFixedValue_Density"},
            {"sfpDensityMinAmpOfWaveform", "sfp43193_MinSineTriWaveAmp_Density"},
            {"sfpDensityMaxAmpOfWaveform", "sfp43195_MaxSineTriWaveAmp_Density"},
            {"sfpDensityPeriodOfWaveform", "sfp43197_SineTriWavePeriod_Density"},
        });
        // On ostra models the mass cutoff is type 2 and the volume cutoff type 3; on the others
        // they are 1 and 2. The code left over belongs to the secondary mA output, which IoLinks
        // joins, and type 0 to the primary one. Using the wrong numbering would send a mass cutoff
        // to another cutoff's register.
        const bool ostra = state.model.ostra;  // numbers its cutoffs otherwise
        memory.Join({{ostra ? "byCutoffTypeCode=2 sfpLowFlowCutoff" : "byCutoffTypeCode=1 sfpLowFlowCutoff",
                      "sfp40195_MassFlowCutoffForDigitalOutputs"},
                     {ostra ? "byCutoffTypeCode=3 sfpLowFlowCutoff" : "byCutoffTypeCode=2 sfpLowFlowCutoff",
                      "sfp40197_VolumeFlowCutoffForDigitalOutputs"}});
        // One HART field serves two different registers. An ostra model of revision 35 gets the K3
        // register; revision 36, or a model that isn't ostra, gets the FD one. This is decided
        // once, at construction, and doesn't follow a later change of the settings.
        const bool hasK3 = ostra && state.settings.revision < 36;
        memory.Join(
            {{"sfpFlowEffectOnDensCorrFactor", hasK3 ? "sfp40277_DensityK3" : "sfp40303_DensityFDCalibration"}});
        // Builds the key of the damping field from the primary variable's code at the time of the
        // call. With byPVCode at 1 it gives byVarCode=1 sfpDampingValue, which the table joins to
        // the temperature damping sfp40191. The table has damping for codes 0, 1, 3 and 5.
        const auto primary = [this] {
            return "byVarCode=" + std::to_string(memory.Whole("byPVCode")) + " sfpDampingValue";
        };
        // A join made here would stay with the variable that was primary at construction. Calling
        // primary inside both functions makes reads and writes follow a change of byPVCode. They
        // hold copies of primary, which is local to the constructor.
        memory.Convert(
            "sfpPVDampingValue", [=, this](int) { return memory.Load(primary()); },
            [=, this](int, ByteView damping) { memory.Store(primary(), damping); });
        // Reading formats the current constants and writing parses the text back into them, so no
        // separate copy of the text is kept that could disagree with the registers.
        memory.Convert(
            "strSensorDensityCalNumber_Str14", [this](int) { return DensityText(); },
            [this](int, ByteView text) { TakeDensityText(TextOf(text)); });
    }

private:
    /// Five digits of each constant and four characters of the coefficient: "12500142864.44".
    Bytes DensityText() const {
        std::ostringstream text;
        // A stream starts with the global locale, which might group digits or use a decimal comma.
        // Either would break the fixed columns and the parsing in TakeDensityText, which expects a
        // point.
        text.imbue(std::locale::classic());
        // Precision 0 rounds the constants to whole numbers, and the zero fill keeps short ones in
        // their column: 942.3 becomes 00942.
        text << std::fixed << std::setfill('0') << std::setprecision(0);
        // The width applies to the next value alone, so it is set again for the second constant.
        // The columns line up as long as each constant rounds to at most five digits.
        text << std::setw(5) << memory.Number("sfp40159_DensityCalConstant1") << std::setw(5)
             << memory.Number("sfp40161_DensityCalConstant2");
        // Four decimals are more than fit, so that the text is long enough to be cut: 4.44 gives
        // 12500142864.4400, whose first 14 characters are 12500142864.44.
        text << std::setprecision(4) << memory.Number("sfp40163_DensityTemperatureCoefficient");
        std::string all = text.str();
        // For a coefficient below 1 the leading zero is dropped to gain a decimal: 0.44 follows
        // the ten digits as .4400, of which .440 fits. The two constants fill at least ten
        // characters, so position 10 exists.
        if (all.substr(10, 2) == "0.") all.erase(10, 1);
        return BytesOfText(all, 14);
    }
    // Reverses DensityText by position, since no separators stand between the numbers:
    // 12500142864.44 gives 12500, 14286 and 4.44. The registers receive the precision of the text,
    // so writing back a text that was just read replaces 12500.6 with 12501.
    void TakeDensityText(std::string text) {
        // Brings the text to exactly 14 characters, as part reads at fixed offsets and would
        // otherwise run past the end of a short one.
        text.resize(14, ' ');
        // The end pointer stops the parser at the column's edge; without it the first number would
        // swallow the digits of the second. A column that doesn't begin with a number, such as one
        // padded with spaces, leaves the result at 0. Leading zeros and a leading point are both
        // accepted, so 00942 is 942 and .440 is 0.44.
        const auto part = [&](std::size_t first, std::size_t count) {
            double number = 0;
            std::from_chars(text.data() + first, text.data() + first + count, number);
            return number;
        };
        memory.Set("sfp40159_DensityCalConstant1", part(0, 5));
        memory.Set("sfp40161_DensityCalConstant2", part(5, 5));
        memory.Set("sfp40163_DensityTemperatureCoefficient", part(10, 4));
    }
};
const Offer<MeasurementLinks> offered;
}  // namespace
}  // namespace simulated
