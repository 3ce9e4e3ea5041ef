// What the transmitter leaves the factory with, and the way back there.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
// Fills the registers that identify the device from its settings when it is built, and offers ways
// to change or restore them later. The coil and the diagnostic command both lead to
// memory.Restore, while the two orders let a user limit the digits kept or set a register by name.
class Factory : public Behaviour {
public:
    explicit Factory(State& s) : Behaviour(s) {
        const TransmitterSettings& own = state.settings;
        memory.Set("wnc40120_DeviceTypeCode", own.type);
        memory.Set("w31199_TransmitterSoftwareRevision", own.revision);
        memory.Set("w31200_TransmitterSoftwareVersionNumber", own.revision * 10);
        memory.Set("w40047_HARTSlaveAddressNickname", own.pollingAddress);
        memory.Set("w40313_ModbusSlaveAddress", own.slaveAddress);
        memory.Set("dw40122_CobaltHartDevID_Cobalt", own.deviceId);
        memory.Set("dw31187_CobaltHartDevID", own.deviceId ? own.deviceId + 1 : 0);  // the core processor's own
        memory.Set("sfp3xxxx_FactoryZero", 0.004);
        memory.Set("str40068_Tag_Str8", own.tag);

        OnCoil("b00247_RestoreFactoryConfiguration", [this] { memory.Restore(); });
        OnCommand(HartSet::C194_PerformDiagnosticAction, [this](const Fields& f) {
            constexpr int kRestore = 4;
            // Other action codes do nothing but are still answered with 0, success.
            if (f.Whole("byDiagnosticActionCode") == kRestore) memory.Restore();
            return 0;
        });
        OnOrder("digits", "COUNT: takes only so many of each number that is written; 0: all",
                [this](std::istream& words) {
                    int count = 0;
                    if (!(words >> count)) return false;
                    memory.KeepDigits(count);
                    return true;
                });
        OnOrder("set", "NAME NUMBER: sets a register, as in wnc41168 5", [this](std::istream& words) {
            std::string name;
            double value = 0;
            // Text registers are refused, since the order carries a number.
            if (!(words >> name >> value) || FormOf(name) == Form::Text) return false;
            // An index is cut off before the lookup, as the map knows bare names: NAME[2] is
            // looked up as NAME. Without a bracket, find gives npos and substr keeps the whole
            // name.
            if (!memory.registers().Find(name.substr(0, name.find('[')))) return false;
            memory.Force(name);
            memory.Set(name, value);
            return true;
        });
    }
};
const Offer<Factory> offered;
}  // namespace
}  // namespace simulated
