// Whom the transmitter answers. A change of address or port settings is confirmed the old way, and then holds.
#include "tools/transmitter/behaviour/behaviour.h"
#include "tools/transmitter/behaviour/line/modem.h"
#include <algorithm>

namespace simulated {
namespace {
constexpr std::string_view kProtocol = "wnc41132_RS485ProtocolSetting", kBaudRate = "wnc41133_RS485BaudRateSetting";

class Port : public Behaviour {
public:
    explicit Port(State& s) : Behaviour(s) {}
    bool Hears(const Request& r) override {
        constexpr int kServiceAddress = 111, kServiceSpeed = 38400;
        m_protocolSet |= memory.Whole(kProtocol) != m_firstProtocol;
        m_speedSet |= memory.Whole(kBaudRate) != m_firstRate;
        if (r.protocol == Protocol::Hart) return IsMine(r) && (r.speed == kModemSpeed || FitsPort(r));
        if (r.protocol == Protocol::Rtu && r.address[0] == kServiceAddress && r.speed == kServiceSpeed) return true;
        if (r.protocol == Protocol::Ascii && memory.Whole("b00256_DisableModbusASCIISupport")) return false;
        return r.address[0] == SlaveAddress() && FitsPort(r);
    }

private:
    /// Early Ostras have one address for both protocols; Modbus has no address 0.
    int SlaveAddress() const {
        constexpr int kFirstWithOwn = 37;
        const bool hasOwn = !state.model.ostra || state.settings.revision >= kFirstWithOwn;
        const int own = hasOwn ? memory.Whole("w40313_ModbusSlaveAddress") : 0;
        return own ? own : std::max(1, memory.Whole("w40047_HARTSlaveAddressNickname"));
    }
    /// Until a setting is changed, any will do. A pseudo-terminal doesn't tell its parity.
    bool FitsPort(const Request& r) const {
        const int protocol = r.protocol == Protocol::Hart ? 1 : r.protocol == Protocol::Rtu ? 2 : 3;
        return (!m_protocolSet || protocol == memory.Whole(kProtocol)) &&
               (!m_speedSet || r.speed == 1200 << (memory.Whole(kBaudRate) & 7));
    }
    bool IsMine(const Request& r) const {
        Bytes address = r.address;
        address[0] &= 0x3F;
        if (address.size() == 1) return r.command == kIdentify && address[0] == memory.Whole("byPollingAddress");
        if (address == Bytes(5))
            return r.command == kIdentifyByTag && r.data == PackText(memory.Text("strTag_Pck8"), 6);
        return address == state.HartAddress();
    }

    const int m_firstProtocol = memory.Whole(kProtocol), m_firstRate = memory.Whole(kBaudRate);
    bool m_protocolSet = false, m_speedSet = false;
};
const Offer<Port> offered;
}  // namespace
}  // namespace simulated
