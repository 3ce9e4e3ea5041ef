/*
 * Carries out the writes in which HART and Modbus differ. Over HART a field can't go alone: the
 * helper fills the whole request of the item's write command, from the read command's items or
 * from what the group shows, and sends it, usually reading the fields back afterwards. Over Modbus
 * these writes keep the base class's refusal, and only names and repeated actions are answered
 * here.
 */
#include "client/device/group/protocolhelper.h"
#include "catalogue/actingregisters.h"
#include "client/device/access/groupconnection.h"
#include "client/device/group/hartcommand.h"
#include <bit>

namespace {
/// Sends the write command, then reads the fields back.
DWORD ExecuteAndReadBack(HartCommand& read, HartCommand& write) {
    // A failed write skips the reading, so its own error reaches the caller.
    const DWORD result = write.Execute();
    return result ? result : read.ReadResponse();
}

class HartProtocolHelper : public ProtocolHelper {
public:
    bool IsHart() const override { return true; }
    // Cuts at the first dot, where Modbus cuts at the last: "A.B.C" gives "B.C" here and "C"
    // there. Without a dot the whole id stays, as npos + 1 is 0.
    CString GetShortName(const CString& itemId) const override { return itemId.substr(itemId.find(L'.') + 1); }
    bool ActsOnEachWrite(const ClientSideItem& item) const override {
        return item.command && item.command->ActsOnEachWrite();
    }
    DWORD WriteThroughCommand(ClientSideItem& item, const VARIANT& value, const Expectations& expected) const override {
        if (!item.command || !item.road.command) return QOR_E_NOT_SUPPORTED;
        // Must come before CopyRequestFrom, which takes the fields from the read command's items
        // and so finds the new value among them.
        item.SetValue(value);
        const DWORD result = item.road.command->CopyRequestFrom(*item.command, expected);
        return result ? result : ExecuteAndReadBack(*item.command, *item.road.command);
    }
    DWORD WriteIndexedCode(ClientSideItem& item, const VARIANT& value) const override {
        if (!item.command || !item.road.command) return QOR_E_NOT_SUPPORTED;
        VARIANT code;
        // Empty is refused by itself, because VariantChangeType would make a 0 of it, and that
        // would be sent as a code.
        if (value.vt == VT_EMPTY || VariantChangeType(code, value, VT_I4) != S_OK) return QOR_E_VALUE_OUT_OF_RANGE;
        // The command's request is the index first, then the code.
        const VARIANT request[] = {Argument(item.road.index).value, Argument(code.lVal).value};
        const DWORD result = item.road.command->SetRequestValues(request);
        return result ? result : ExecuteAndReadBack(*item.command, *item.road.command);
    }
    // Needs item.road.command to be set. Doesn't read back.
    DWORD WriteAsShown(ClientSideItem& item, const VARIANT& value) const override {
        HartCommand& write = *item.road.command;
        item.SetValue(value);
        std::vector<VARIANT> request;
        // Walks the request's ids in the command's own order, as SetRequestValues takes values
        // without names. An item belongs to a field if it is written by this command and its id
        // ends with the field's last part, dot included.
        for (const CString& id : write.GetRequestIds())
            for (const auto& shown : item.group->GetItems())
                if (shown->road.command == &write && shown->id.ends_with(id.substr(id.rfind(L'.'))) &&
                    shown->GetValue().vt != VT_EMPTY)
                    request.push_back(shown->GetValue());
        // A field without a shown value leaves the request too short, and nothing is sent.
        if (request.size() != write.GetRequestIds().size()) return QOR_E_ITEM_HAS_NO_DATA;
        const DWORD result = write.SetRequestValues(request);
        return result ? result : write.Execute();
    }
    DWORD WriteFaultOutput(ClientSideItem&, const VARIANT&) const override;
};

class ModbusProtocolHelper : public ProtocolHelper {
public:
    bool IsHart() const override { return false; }
    CString GetShortName(const CString& itemId) const override { return itemId.substr(itemId.rfind(L'.') + 1); }
    bool ActsOnEachWrite(const ClientSideItem& item) const override {
        // A requested value of zero counts as no action, whatever the register.
        return item.GetRequestedValue().bits && ::ActsOnEachWrite(ToUtf8(GetShortName(item.GetServerId())));
    }
};

enum OutputType : int { Frequency = 1, NotUsedOutput };
// With a frequency output, Upscale keeps a present level of 10000 but makes 15000 of 5 or 20000,
// and any other action gives 0. An output that isn't used gets a NaN. For the remaining types an
// action other than the two keeps the present level.
float FaultLevel(int deviceType, int outputType, int action, float present) {
    enum { Upscale, Downscale };
    constexpr float kHighestHz = 15000;
    if (outputType == Frequency) {
        if (action != Upscale) return 0;
        return present < 10 || present > kHighestHz ? kHighestHz : present;
    }
    if (outputType == NotUsedOutput) return std::bit_cast<float>(0x7FA00000);
    if (action == Upscale) return 22;
    if (action == Downscale) return deviceType == DeviceType::Kaviki || deviceType == DeviceType::Larki ? 3.2f : 2;
    return present;
}
DWORD HartProtocolHelper::WriteFaultOutput(ClientSideItem& item, const VARIANT& value) const {
    if (!item.command || !item.road.command) return QOR_E_NOT_SUPPORTED;
    HartCommand &read = *item.command, &write = *item.road.command;
    ClientSideItem* level = read.GetItem(L"sfpAnalogFaultLevel", false);
    // Taken out before the present level is read below, which is then the transmitter's and not
    // the typed one.
    const VARIANT ownLevel = level ? level->TakeOwnValue() : VARIANT();  // typed for the same write: it counts
    item.SetValue(value);
    if (const DWORD r = write.CopyRequestFrom(read)) return r;
    const int deviceType = CurrentConnection().GetModel().type;
    const int outputType = QorGroup::ValueOf(read.GetItem(L"byOutputTypeCode", false));
    float present = 0;
    if (level) level->GetFloatValue(present);
    const bool isTyped = ownLevel.vt != VT_EMPTY;
    // A typed level goes first, then the computed one. Otherwise, for a frequency output of other
    // models than Fjorda, the level copied from the read command goes along.
    if (isTyped || outputType != Frequency || deviceType == DeviceType::Fjorda) {
        const VARIANT sent = isTyped ? ownLevel : VARIANT(FaultLevel(deviceType, outputType, value.lVal, present));
        if (const DWORD r = write.SetItemValue(write.GetField("sfpAnalogFaultLevel").id, sent)) {
            // Else the half-filled request would stay behind in the command.
            write.DropRequest();
            return r;
        }
    }
    return ExecuteAndReadBack(read, write);
}
}  // namespace

// The helpers hold no state, so one of each serves all groups.
const ProtocolHelper& ProtocolHelper::Get(bool hart) {
    static const HartProtocolHelper hartHelper;
    static const ModbusProtocolHelper modbusHelper;
    if (hart) return hartHelper;
    return modbusHelper;
}
