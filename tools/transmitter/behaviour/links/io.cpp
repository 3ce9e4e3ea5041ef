// Which HART field is which register: channels, outputs and inputs.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
// Ties HART fields to Modbus registers in its constructor, so that both protocols work on one
// stored value. Plain pairs go through memory.Join. Where the two sides differ in scale, or one
// side has a code that must not be stored, a pair of read and write functions given to
// memory.Convert does the translation. The model is consulted during construction, to choose
// selector codes, the pulse width scale and the list of input actions; the functions left behind
// run later, whenever a field is read or written.
class IoLinks : public Behaviour {
public:
    explicit IoLinks(State& s) : Behaviour(s) {
        // A key is a field name, optionally after a selector that narrows it: byOutputTypeCode=1
        // sfpAnalogFaultLevel is the fault level of output type 1 alone, and * stands for any
        // selector value. Several keys may share a register: sfpPVUpperRangeValue and the range
        // value of analog output 1 both lead to sfp40209. Selectors keep HART's own numbering, so
        // discrete indexes start at 0 (index 0 is DiscreteOutput1) while analog outputs start at
        // 1.
        memory.Join({
            {"byChanAssignCodeA", "wnc41166_OutputChannelATypeAssignment"},
            {"byChanAssignCodeB", "wnc41167_OutputChannelBTypeAssignment"},
            {"byChanAssignCodeC", "wnc41168_OutputChannelCTypeAssignment"},
            {"byPowerSourceCodeA", "wnc41173_ChannelAPower"},
            {"byPowerSourceCodeB", "wnc41174_ChannelBPower"},
            {"byPowerSourceCodeC", "wnc41175_ChannelCPower"},
            {"byPVCode", "wnc40012_PrimaryMAOVariableCode"},
            {"bySVCode", "wnc40013_SecondaryVariableCodeHART"},
            {"byTVCode", "wnc40014_FreqPulseOutputVariableCode"},
            {"byQVCode", "wnc40015_QuaternaryVariableCodeHART"},
            {"byControlOutputFunctionCode", "wnc40015_ControlOutput_Tarn"},
            {"sfpPVUpperRangeValue", "sfp40209_PrimaryVariableAt20mA"},
            {"sfpPVLowerRangeValue", "sfp40211_PrimaryVariableAt4mA"},
            {"byAnalogOutNumCode=1 sfpAnalogOutUpperRangeValue", "sfp40209_PrimaryVariableAt20mA"},
            {"byAnalogOutNumCode=1 sfpAnalogOutLowerRangeValue", "sfp40211_PrimaryVariableAt4mA"},
            {"byAnalogOutNumCode=1 sfpAnalogOutDampingValue", "sfp40205_AddedDampingOnPrimaryMaOutput"},
            {"byAnalogOutNumCode=2 sfpAnalogOutUpperRangeValue", "sfp40219_SecondaryVariableAt20mA"},
            {"byAnalogOutNumCode=2 sfpAnalogOutLowerRangeValue", "sfp40221_SecondaryVariableAt4mA"},
            {"byAnalogOutNumCode=2 sfpAnalogOutDampingValue", "sfp40215_AddedDampingOnSecondaryMaOutput"},
            {"sfpLowFlowCutoff", "sfp40207_FlowCutoffForPrimaryMaOutput"},
            {"byCutoffTypeCode=0 sfpLowFlowCutoff", "sfp40207_FlowCutoffForPrimaryMaOutput"},
            {"byOutputTypeCode=0 byFaultSelectionCode", "wnc41113_PrimaryOutputFaultCode"},
            {"byOutputTypeCode=0 sfpAnalogFaultLevel", "sfp41109_PrimaryMaOutputFaultSetting"},
            {"byOutputTypeCode=1 byFaultSelectionCode", "wnc41107_FrequencyOutputFaultCode"},
            {"byOutputTypeCode=1 sfpAnalogFaultLevel", "sfp41105_FrequencyOutputFault"},
            {"byOutputTypeCode=2 byFaultSelectionCode", "wnc40124_DigitalCommFaultActionCode"},
            {"byOutputTypeCode=3 byFaultSelectionCode", "wnc41114_SecondaryOutputFaultCode"},
            {"byOutputTypeCode=3 sfpAnalogFaultLevel", "sfp41111_SecondaryMaOutputFaultSetting"},
            {"byOutputTypeCode=* byLastMeasValFaultTimeout", "w40314_LastMeasuredValueFaultTimeout"},
            {"byFrequencyScalingMethod", "wnc41108_FrequencyOutputScalingMethod"},
            {"sfpFrequencySetpoint", "sfp40223_FrequencyOutputFrequency"},
            {"sfpFlowRateFactor", "sfp40225_FrequencyOutputFlowrate"},
            {"sfpPulsesPerUnit", "sfp41101_FrequencyOutputPulsesPerUnit"},
            {"sfpUnitsPerPulse", "sfp41103_FrequencyOutputUnitsPerPulse"},
            {"byPolarityCode", "wnc41197_FrequencyOutputPolarity"},
            {"byModeCode", "wnc41181_FrequencyOutputMode"},
            {"byPowerSourceCode", "wnc41198_FrequencyOutputPower"},
            {"FrequencyInput byFrequencyScalingMethod", "wnc41222_FrequencyInputScalingMethod"},
            {"FrequencyInput sfpFrequencySetpoint", "sfp41223_FrequencyInputFrequency"},
            {"FrequencyInput sfpFlowRateFactor", "sfp41225_FrequencyInputFlowrate"},
            {"FrequencyInput sfpPulsesPerUnit", "sfp41453_FrequencyInputPulsesPerUnit"},
            {"FrequencyInput sfpUnitsPerPulse", "sfp41455_FrequencyInputUnitsPerPulse"},
            {"FrequencyInput sfpKFactor", "sfp41227_FrequencyInputKFactor"},
            {"sfpFlowSwitchSetpoint", "sfp41159_FlowRateSwitchSetpoint"},
            {"byFlowSwitchVarAssignment", "wnc41161_FlowRateSwitchProcessVariable"},
            {"byDiscreteInputIndex=0 byDiscreteInputFunction", "wnc41176_DiscreteInput1Assignment"},
            {"byDiscreteInputIndex=0 byDiscreteInputPolarity", "wnc41178_DiscreteInput1Polarity"},
            {"byDiscreteInputIndex=1 byDiscreteInputPolarity", "wnc41179_DiscreteInput2Polarity"},
            {"byDiscreteOutputIndex=0 byDiscreteOutputFunction", "wnc41151_DiscreteOutput1Assignment"},
            {"byDiscreteOutputIndex=0 byDiscreteOutputPolarity", "wnc41152_DiscreteOutput1Polarity"},
            {"byDiscreteOutputIndex=0 byDiscreteOutputFaultIndication", "wnc42615_DO1FaultActionCode"},
            {"byDiscreteOutputIndex=1 byDiscreteOutputFunction", "wnc41153_DiscreteOutput2Assignment"},
            {"byDiscreteOutputIndex=1 byDiscreteOutputPolarity", "wnc41154_DiscreteOutput2Polarity"},
            {"byDiscreteOutputIndex=1 byDiscreteOutputFaultIndication", "wnc42616_DO2FaultActionCode"},
            {"byDiscreteOutputIndex=2 byDiscreteOutputFunction", "wnc41155_DiscreteOutput3Assignment"},
            {"byDiscreteOutputIndex=2 byDiscreteOutputPolarity", "wnc41156_DiscreteOutput3Polarity"},
            {"byDiscreteOutputIndex=2 byDiscreteOutputFaultIndication", "wnc42617_DO3FaultActionCode"},
        });
        // The secondary mA cutoff is type 1 on ostra models and type 3 on the others.
        // MeasurementLinks gives the mass and volume cutoffs the remaining codes, 2 and 3 or 1 and
        // 2, and UnitLinks picks the cutoff's unit by the same numbering, so the three places have
        // to change together.
        memory.Join({{state.model.ostra ? "byCutoffTypeCode=1 sfpLowFlowCutoff" : "byCutoffTypeCode=3 sfpLowFlowCutoff",
                      "sfp40217_FlowCutoffForSecondaryMaOutput"}});
        // Type 2 still has a fault code, joined above to the digital fault action, so its level
        // needs an answer too.
        memory.Live("byOutputTypeCode=2 sfpAnalogFaultLevel", [] { return 0; });  // digital values have no level
        JoinOstraFault();
        JoinPulseWidth();
        JoinInputActions();
    }

private:
    // Makes the digital communication fault action readable under a second register name and
    // reachable through byFaultSelectionCode without a selector. The constructor calls this for
    // every model. The form with byOutputTypeCode=2 is joined to the same register in the table
    // above.
    void JoinOstraFault() {
        static constexpr std::string_view action = "wnc40124_DigitalCommFaultActionCode";
        constexpr unsigned kUnchanged = 250;
        memory.Live("wnc30124_FaultCode_Tarn", [this] { return memory.Whole(action); });
        // A plain join would store whatever code arrives, including 250. Going through Convert
        // lets the write side hold that one back.
        memory.Convert(
            "byFaultSelectionCode", [this](int) { return memory.Load(action); },
            [this](int, ByteView code) {
                // Code 250 means that the sender leaves the action as it is: with 3 stored,
                // writing 250 keeps 3, while writing 1 replaces it. Storing 250 would make it read
                // back as if it were an action.
                if (WholeOf(code) != kUnchanged) memory.Store(action, code);
            });
    }
    void JoinPulseWidth() {  // seconds over HART; milliseconds over Modbus, but for Tarn
        static constexpr std::string_view width = "sfp40227_FreqOutputMaxPulseWidth";
        // The register holds the width times this factor. With 1000, a stored 277 reads as 0.277
        // over HART, and 0.5 written over HART is stored as 500. With 1 the number passes through
        // unscaled.
        const double factor = state.model.type == DeviceType::Tarn ? 1 : 1000;
        // Both functions keep their own copy of factor, because they run long after this method
        // has returned. Reading divides and writing multiplies by the same number, so a value
        // survives the round trip apart from float rounding.
        memory.Convert(
            "sfpMaxPulseWidth", [=, this](int) { return BytesOfFloat(memory.Number(width) / factor); },
            [=, this](int, ByteView seconds) { memory.Set(width, FloatOf(seconds) * factor); });
    }
    // Joins the assignment of each discrete input action to its register. The action code is the
    // position in the list plus one, so the order of the list is the protocol's numbering and not
    // that of the registers: code 5 is wnc41322 and code 6 is wnc41319. Inserting or sorting
    // entries would renumber the actions after them.
    void JoinInputActions() {
        std::vector<std::string> actions = {
            // from code 1 on
            "wnc41315_DIAStartSensorZero",
            "wnc41316_DIAResetMassTotal",
            "wnc41317_DIAResetVolumeTotal",
            "wnc41318_DIAResetAPIRefStdVolumeTotal",
            "wnc41322_DIAResetAllTotals",
            "wnc41319_DIAResetEDRefCorrectedVolumeTotal",
            "wnc41320_DIAResetEDNetMassTotal",
            "wnc41321_DIAResetEDNetVolumeTotal",
            "wnc41323_DIAStartStopAllTotalization",
            "wnc41324_DIAEndDiscreteBatch",
            "wnc41325_DIAInhibitDiscreteBatch",
            "wnc41326_DIAInhibitDiscreteBatchTotalizer",
            "wnc41327_DIAResetDiscreteBatch",
            "wnc41328_DIAResumeDiscreteBatch",
            "wnc41329_DIAStartDiscreteBatch",
            "wnc41330_DIAStopDiscreteBatch",
            "wnc41331_DIAIncrementCurrentBatchPreset",
            "wnc41332_DIAIncrementCurrentEDCurve",
            "wnc41333_DIAPrintScreen",
            "wnc41334_DIAPrintWMTransferScreen",
            "wnc41335_DIAResetGasStdVolumeTotal",
            "wnc41340_DIAInhibitDiscreteBatchFlow",
        };
        // Models with the enhanced core know six actions and number them anew: code 4 becomes
        // entry 20, the gas standard volume reset, and code 6 becomes entry 8, start and stop of
        // all totals. The indexes refer to the full list above. The braced list copies its strings
        // before the assignment replaces the vector they come from.
        if (holds(When::EnhancedCore, state.model))
            actions = {actions[0], actions[1], actions[2], actions[20], actions[4], actions[8]};
        // Runs after the list is settled, so codes go from 1 to 22, or from 1 to 6 with the
        // enhanced core. Codes beyond that get no join here.
        for (std::size_t i = 0; i < actions.size(); ++i)
            memory.Join(
                {{"byDiscreteInputActionCode=" + std::to_string(i + 1) + " byDiscreteInputAssignment", actions[i]}});
    }
};
// A static object, so it is constructed during static initialization. It is what mentions IoLinks
// to the rest of the program; no code here creates the class directly.
const Offer<IoLinks> offered;
}  // namespace
}  // namespace simulated
