// Watches the connected transmitter for the status bar and the transmitter object.
#include "client/device/kinds/options.h"
#include "client/device/connection/session.h"
#include "client/device/connection/statusbar.h"
#include "client/device/connection/transmitter.h"
#include "platform/base/time.h"

namespace {
/// The bits that are alarms; others tell states, such as a discrete input's.
constexpr struct AlarmWord {
    Register word;
    int mask;
    bool isAsStatusBytes;  ///< in the earlier generation FaultStatusOf knows better
    int ofBatcher = 0;     ///< alarms of a Pike; events elsewhere
} kAlarmWords[] = {
    {"wbf30420", 0xFFFF, true},  {"wbf30421", 0xFFFF, true},          {"wbf30422", 0xFF4F, true},
    {"wbf30423", 0x0007, true},  {"wbf30424", 0x80DC, false, 0x0900}, {"wbf30419", 0x0408, false},
    {"wbf30433", 0x007C, false}, {"wbf30434", 0xFFFF, false},  // assumed: none of its bits has a name
};
}  // namespace

class QorGroupMonitor : public MonitorGroup {
public:
    QorGroupMonitor() {
        if (m_isOstra) {
            bind(kOstraStatus);
            return;
        }
        for (const AlarmWord& w : kAlarmWords) bind(w.word);
        for (Register item : {kFeatureKey, kByteOrder, kUpdateRate, kGas, kLogger, kChannelB, kChannelC}) bind(item);
    }

    DWORD ReadChannelBAssignment(int* out) override { return ReadNumber(kChannelB, out); }
    DWORD ReadChannelCAssignment(int* out) override { return ReadNumber(kChannelC, out); }
    int GetChannelBAssignment() override { return ValueOf(kChannelB); }
    int GetChannelCAssignment() override { return ValueOf(kChannelC); }
    DWORD GetFeatureKeyBits(int* out) override { return GetValue(kFeatureKey, out); }
    DWORD HasGsv(bool* out) override {
        const ClientSideItem* item = FindItem(kGas);
        *out = false;
        return item ? item->GetBoolValue(*out) : 0;
    }
    DWORD HasDeviceDataLogging(bool* out) override { return *out = ValueOf(kLogger) >= 0, 0; }
    DWORD IsDiscreteInputAssigned(bool* out) override { return ReadDiscreteInputAssigned(*this, out); }
    DWORD GetFloatingPointByteOrder(int* out) override {
        const ClientSideItem* item = FindItem(kByteOrder);
        return item ? item->GetLongValue(*out) : QOR_E_ITEM_NOT_FOUND;
    }
    DWORD ReadFloatingPointByteOrder(int* out) override {
        ClientSideItem* item = FindItem(kByteOrder);
        if (!item) return *out = Session().GetFloatByteOrder(), 0;       // this model has only one
        item->StoreRead({}, OPC_QUALITY_COMM_FAILURE, CoFileTimeNow());  // the former order must not outlast a failure
        return ReadNumber(kByteOrder, out);
    }

    int GetConnectionStatus() override {
        return ConnectionStatusOf(FindItem(m_isOstra ? kOstraStatus : kStatusWords[0]));
    }
    int GetFaultStatus() override {
        constexpr int kPowerReset = 0x8000;  // happened, and needs no repair
        if (!IsPresent(FindItem(m_isOstra ? kOstraStatus : kStatusWords[0]))) return MonitorGroup::GetFaultStatus();
        if (m_isOstra)
            return ValueOf(kOstraStatus, 0) & 0xFFFF & ~kPowerReset ? StatusCode::Alarm : StatusCode::NoAlarm;
        const auto t = Session().GetTransmitter();
        const bool isLater = t && t->IsLaterGeneration();
        for (const AlarmWord& w : kAlarmWords) {
            const int mask = w.mask | (t && t->Is("Pike") ? w.ofBatcher : 0);
            if ((isLater || !w.isAsStatusBytes) && ValueOf(w.word, 0) & mask) return StatusCode::Alarm;
        }
        if (isLater) return StatusCode::NoAlarm;
        int words[4];
        for (int i = 0; i < 4; ++i) words[i] = ValueOf(kStatusWords[i], 0);
        return FaultStatusOf({words[0] >> 8 & 0xFF, words[0] & 0xFF, words[1] >> 8 & 0xFF, words[1] & 0xFF,
                              words[2] >> 8 & 0xFF, words[2] & 0xFF, words[3] & 0xFF});
    }
    int GetFaultStatusFromStatusWords() override {
        std::vector<ClientSideItem*> words;
        for (const AlarmWord& w : kAlarmWords)
            if (ClientSideItem* item = FindItem(w.word); item && (w.isAsStatusBytes || IsPresent(item)))
                words.push_back(item);
        return words.empty() || ReadItems(words) ? MonitorGroup::GetFaultStatus() : GetFaultStatus();
    }
    int GetUpdateRateStatus() override {
        using namespace StatusCode;
        const int hertz = ValueOf(kUpdateRate);
        return hertz == 20 ? RateNormal : hertz == 100 ? RateSpecial : RateNotApplicable;
    }

private:
    DWORD ReadNumber(Register item, int* out) {
        ClientSideItem* found = FindItem(item);
        *out = -1;
        if (!found) return QOR_E_ITEM_NOT_FOUND;
        const DWORD result = ReadItems({&found, 1});
        return result ? result : found->GetLongValue(*out);
    }
    const bool m_isOstra = Session().GetTransmitter() && Session().GetTransmitter()->IsOstra();
    static constexpr Register kOstraStatus = "wbf30001_TransmitterStatus1",
                              kStatusWords[] = {"wbf30420", "wbf30421", "wbf30422", "wbf30423"},
                              kFeatureKey = "wbf45000_FeatureKeyCode",
                              kByteOrder = "wnc40521_FloatingPointByteOrderCode",
                              kUpdateRate = "ns40366_DSPBasicCalcUpdateRate", kGas = "b00078_EnableGasStdVolCalcs",
                              kLogger = "w42801_TriggerStatusCode", kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                              kChannelC = "wnc41168_OutputChannelCTypeAssignment";
};

static const OfferGroups<QorGroupMonitor> offered;
