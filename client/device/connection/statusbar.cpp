#include "client/device/connection/statusbar.h"
#include "client/device/group/item.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/statuscode.h"

int ConnectionStatusOf(const ClientSideItem* item) {
    using namespace StatusCode;
    if (!item) return ConnectionUnknown;
    const WORD quality = item->GetQuality();
    if (quality & OPC_QUALITY_MASK) return Connected;
    return (quality & ~3) == OPC_QUALITY_COMM_FAILURE ? CommunicationError : ConnectionUnknown;
}
bool IsPresent(const ClientSideItem* item) {
    return item && (item->GetQuality() & OPC_QUALITY_MASK) == OPC_QUALITY_GOOD;
}

namespace {
constexpr int kAsOthers = -1;
struct AlarmMask {
    int wend, tarn, sorn;  ///< device types 7, 21 and 30
    int later, others;     ///< all else, by generation
};
constexpr std::array<AlarmMask, 7> kAlarms = {{
    {kAsOthers, kAsOthers, 0xFF, 0xFF, 0xDF},
    {kAsOthers, kAsOthers, 0xD0, 0xFF, 0x10},
    {0x3F, 0x5F, 0x11, 0xFF, 0x1F},
    {kAsOthers, 0x08, 0x04, 0xFF, 0x94},
    {0x00, 0x00, 0x00, 0xFF, 0xFF},
    {0x00, 0x00, 0x00, 0x00, 0x0C},
    {0x00, 0x00, 0x00, 0x00, 0x01},
}};
}  // namespace

int FaultStatusOf(const StatusBytes& bytes) {
    const auto t = Session().GetTransmitter();
    if (!t) return StatusCode::FaultUnknown;
    const int type = t->GetDeviceTypeCode();
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const AlarmMask& m = kAlarms[i];
        const int own = type == DeviceType::Wend   ? m.wend
                        : type == DeviceType::Tarn ? m.tarn
                        : type == DeviceType::Sorn ? m.sorn
                                                   : kAsOthers;
        if (bytes[i] & (own != kAsOthers ? own : t->IsLaterGeneration() ? m.later : m.others)) return StatusCode::Alarm;
    }
    return StatusCode::NoAlarm;
}
