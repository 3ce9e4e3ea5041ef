// Which HART field is which register: events, alarms, the display, the printer, batches and verification.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class ApplicationLinks : public Behaviour {
public:
    explicit ApplicationLinks(State& s) : Behaviour(s) {
        memory.Join({
            {"byEventNumberCode=0 byEventVarCode", "wnc40137_Event1VariableAssignment"},
            {"byEventNumberCode=0 byEventTypeCode", "wnc40139_Event1Type"},
            {"byEventNumberCode=0 sfpEventSetpoint", "sfp40241_Event1Setpoint"},
            {"byEventNumberCode=1 byEventVarCode", "wnc40138_Event2VariableAssignment"},
            {"byEventNumberCode=1 byEventTypeCode", "wnc40140_Event2Type"},
            {"byEventNumberCode=1 sfpEventSetpoint", "sfp40243_Event2Setpoint"},
            {"byProcessComparatorIndex=* byProcessVariableCode", "wnc40615_ProcessComparatorXVarCode"},
            {"byProcessComparatorIndex=* byProcessComparatorAction", "wnc40610_ProcessComparatorXAction"},
            {"byProcessComparatorIndex=* sfpSetpointA", "sfp40611_ProcessComparatorXSetpointA"},
            {"byProcessComparatorIndex=* sfpSetpointB", "sfp40613_ProcessComparatorXSetpointB"},
            {"byAlarmNumberCode=* byAlarmSeverityCode", "wnc41238_AlarmSeverityCode"},
            {"byProcessVariableCode=* byPrecision", "w41368_ProcessVariableDigitsForIndex"},
            {"byEnableTotalizerReset", "b00094_EnableDisplayTotalizerReset"},
            {"byEnableAutoScroll", "b00095_EnableDisplayAutoScroll"},
            {"byEnableOfflineMenu", "b00096_EnableDisplayOfflineMenu"},
            {"byEnableOfflinePassword", "b00097_EnableDisplayOfflinePassword"},
            {"byEnableAlarmMenu", "b00098_EnableDisplayAlarmMenu"},
            {"byEnableAckAllAlarms", "b00099_EnableDisplayAckAllAlarms"},
            {"byEnableTotalizerStartStop", "b00091_EnableDisplayTotalizerStartStop"},
            {"wOfflinePassword", "w41115_DisplayOfflinePassword"},
            {"byAutoScrollRate", "w41116_DisplayAutoScrollRate"},
            {"wUpdatePeriod", "w42621_DisplayUpdatePeriod"},
            {"byBacklightControl", "b00050_DisplayBacklightControl"},
            {"byBacklightIntensity", "w42622_BacklightIntensity"},
            {"byLanguageCode", "wnc41359_PPILanguageSelectCode"},
            {"byEnableLEDBlink", "b00235_EnableLDOStatusLEDBlinking"},
            {"byEnableAlarmScreenPassword", "b00236_EnableLDOAlarmScreenPassword"},
            {"byProcessMonitorVariableNumber=* wUpdatePeriod", "w42621_DisplayUpdatePeriod"},
            {"byProcessMonitorVariableNumber=* byLanguageCode", "wnc41359_PPILanguageSelectCode"},
            {"byProcessMonitorVariableNumber=* byEnableAlarmScreenPassword", "b00236_EnableLDOAlarmScreenPassword"},
            {"byPrinterTypeCode", "wnc41441_PrinterTypeCode"},
            {"byDataBits", "w41438_NumberOfDataBits"},
            {"byLinesPerPage", "w41436_LinesPerPage"},
            {"byNumberOfTickets", "w41437_NumberOfTickets"},
            {"byPaperCheckEnable", "wnc41444_DisablePaperOutDetection"},
            {"byCharsPerSecond", "w41445_PrinterCharsPerSecond"},
            {"byPrinterBufferSize", "w41446_PrinterBufferSize"},
            {"wPrintScreenAssignmentBits", "wbf41442_DIPrintRequestConfigFlags"},
            {"byFlowSourceCode", "wnc41251_DiscreteBatchFlowSource"},
            {"byEnableResetOnStart", "b00202_EnableDiscreteBatchResetOnStart"},
            {"byEnableCountUp", "b00203_EnableDiscreteBatchCountUp"},
            {"byEnableIgnoreSourceAlarms", "b00208_EnableDiscreteBatchIgnoreSourceAlarms"},
            {"sfpAlarmTimeout", "sfp41259_DiscreteBatchAlarmTimeout"},
            {"sfpBatchNoFlowTimeout", "sfp41257_DiscreteBatchNoFlowTimeout"},
            {"byBatchPresetNumber", "w41252_DiscreteBatchCurrentPresetNumber"},
            {"sfpCurrentBatchTarget", "sfp41289_DiscreteBatchCurrentTarget"},
            {"sfpActualBatchTotal", "sfp31291_DiscreteBatchCurrentTotal"},
            {"byBatchPresetNumber=* byEnableBatchPreset", "w41264_DiscreteBatchPresetXEnable"},
            {"byBatchPresetNumber=* sfpBatchTarget", "sfp41285_DiscreteBatchPresetXTarget"},
            {"byBatchPresetNumber=* byEDCurveNumber", "w41276_DiscreteBatchPresetXDensityCurve"},
            {"byEnableMeterVerification", "w43000_EnableZURVerification"},
            {"byOutputStateWhileRunning", "w43093_OutputStateDuringFCFV"},
            {"sfpStiffnessLimitSetpoint", "sfp43147_StiffnessLimitSetpoint"},
            {"byDataSetIndex=* byEnableMeterVerification", "w43000_EnableZURVerification"},
            {"byDataSetIndex=* byOutputStateWhileRunning", "w43093_OutputStateDuringFCFV"},
            {"byDataSetIndex=* sfpStiffnessLimitSetpoint", "sfp43147_StiffnessLimitSetpoint"},
        });
        memory.JoinBits("wStartNumber_HiWord", "dw41439_StartNumberBOL", 16, 16);
        memory.JoinBits("wStartNumber_LoWord", "dw41439_StartNumberBOL", 0, 16);
        for (int preset = 0; preset < 6; ++preset)
            memory.Join({{"byBatchPresetNumber=" + std::to_string(preset) + " sfpBatchInventoryTotal",
                          "sfp" + std::to_string(31293 + 2 * preset)}});
        for (int slot = 0; slot < 20; ++slot) {
            const std::string variable = "wnc" + std::to_string(slot < 15 ? 41117 + slot : 41362 + slot - 15);
            memory.Join(
                {{"byProcessMonitorVariableNumber=" + std::to_string(slot) + " byProcessVariableCode", variable},
                 {(slot < 9 ? "byProcVar0" : "byProcVar") + std::to_string(slot + 1), variable}});
        }
    }
};
const Offer<ApplicationLinks> offered;
}  // namespace
}  // namespace simulated
