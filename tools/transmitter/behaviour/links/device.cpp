// Which HART field is which register: identity, addresses, the port, burst mode and options.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class DeviceLinks : public Behaviour {
public:
    explicit DeviceLinks(State& s) : Behaviour(s) {
        memory.Join({
            {"byMfgDevTypeCode", "wnc40120_DeviceTypeCode"},
            {"bySoftwareRevLevel", "w31199_TransmitterSoftwareRevision"},
            {"byHardwareRevLevel", "w31163_BoardRevision"},
            {"dwDeviceID", "dw40122_CobaltHartDevID_Cobalt"},
            {"strTag_Pck8", "str40068_Tag_Str8"},
            {"strDescriptor_Pck16", "str40096_Description_Str16"},
            {"strMessage_Pck32", "str40104_UserMessage_Str32"},
            {"byDateDay", "w40050_DateDay"},
            {"dwFinalAssyNumber", "dw40048_FinalAssemblyNumber"},
            {"byOutputOptionBoardCode", "wnc31138_OutputOptionBoard"},
            {"byWriteProtectCode", "b00237_EnableWriteProtection"},
            {"wFeatureKeyBits", "wbf45000_FeatureKeyCode"},
            {"wCEQNumber", "w45005_CEQNumber"},
            {"wCoreProcessorCEQNumber", "w45105_CPCEQNumber"},
            {"wCoreProcessorSoftwareRev", "w31137_ModelCobaltSoftwareRevision"},
            {"wCoreProcessorDeviceType", "w31202_CoreProcessorDeviceType"},
            {"dwCoreProcessorHartDeviceID", "dw31187_CobaltHartDevID"},
            {"byWorldAreaForWAMSecurity", "wnc41470_WorldAreaCode"},
            {"byCustTransTotalizerResetOption", "wnc42619_TotalizerResetOptionCode_CT"},
            {"wCalibrationRegister", "w30296_SecurityEvtRegCal_Tarn"},
            {"wConfigurationRegister", "w30295_SecurityEvtRegCfg_Tarn"},
            {"byPollingAddress", "w40047_HARTSlaveAddressNickname"},
            {"byEnableLoopCurrentMode", "w42620_Bell202HARTLoopCurrentMode"},
            {"byModbusSlaveAddress", "w40313_ModbusSlaveAddress"},
            {"byModbusModeCode", "b00256_DisableModbusASCIISupport"},
            {"byProtocolCode", "wnc41132_RS485ProtocolSetting"},
            {"byBaudRateCode", "wnc41133_RS485BaudRateSetting"},
            {"byParityCode", "wnc41134_RS485ParitySetting"},
            {"byStopBitsValue", "wnc41135_RS485StopBitsSetting"},
            {"bySelectCode", "b00083_EnableHARTBurstMode"},
            {"byCommandNumber", "wnc41165_BurstCommand"},
            {"byVarCode0", "wnc41169_BurstVariable1"},
            {"byVarCode1", "wnc41170_BurstVariable2"},
            {"byVarCode2", "wnc41171_BurstVariable3"},
            {"byVarCode3", "wnc41172_BurstVariable4"},
            {"byTransmitterVarCode", "wnc41164_100HzUpdateRateVariableAssignment"},
        });
        memory.JoinBits("byDateMonth", "w40051_DateMonthYear", 8, 8);
        memory.JoinBits("byDateYear", "w40051_DateMonthYear", 0, 8);
        memory.JoinBits("b00072_EnableAPI2540", "wbf45000_FeatureKeyCode", 3, 1);
        memory.JoinBits("b00073_EnableEnhancedDensity", "wbf45000_FeatureKeyCode", 4, 1);
        if (holds(When::EnhancedCore, state.model))  // it is its own core
            memory.Join({{"wCoreProcessorSoftwareRev", "w31200_TransmitterSoftwareVersionNumber"}});
        JoinTarnDate();
        JoinUpdateRate();
    }

private:
    void JoinTarnDate() {
        memory.Convert(
            "dw40050_DateDayMonthYear_Tarn",
            [this](int) {
                return BytesOf(
                    WholeOf(memory.Load("w40050_DateDay")) << 16 | WholeOf(memory.Load("w40051_DateMonthYear")), 4);
            },
            [this](int, ByteView date) {
                memory.Set("w40050_DateDay", WholeOf(date) >> 16);
                memory.Set("w40051_DateMonthYear", WholeOf(date) & 0xFFFF);
            });
    }
    void JoinUpdateRate() {  // a code over HART, hertz over Modbus
        static constexpr std::string_view rate = "ns40366_DSPBasicCalcUpdateRate";
        memory.Convert(
            "byProcessVarUpdateRateCode", [this](int) { return BytesOf(memory.Whole(rate) == 100 ? 2 : 0, 1); },
            [this](int, ByteView code) { memory.Set(rate, WholeOf(code) == 2 ? 100 : 20); });
    }
};
const Offer<DeviceLinks> offered;
}  // namespace
}  // namespace simulated
