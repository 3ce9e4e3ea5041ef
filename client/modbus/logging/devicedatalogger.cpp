// The transmitter's data capture over Modbus. Index registers choose the trigger, its slot and its sample.
#include "catalogue/servers.h"
#include "catalogue/variables.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/displays/variabledisplays.h"
#include "client/logging/devicedatalogger.h"

class QorGroupDeviceDataLogger : public DeviceDataLoggerGroup {
public:
    QorGroupDeviceDataLogger() {
        using namespace CaptureDialog;
        bind(kTrigger, {TriggerNumber});
        bind(kStatus);
        bind("wnc42803_TriggerEventCode_A", {KindA});
        bind("wnc42808_TriggerPVCode_A", {VariableA}, ShowUnitsOfVariable{LimitUnitA});
        bind("sfp42811_TriggerPVValue_A", {LimitA});
        bind("dw42815_TriggerValue_A", {ValueA}, ShowWordSwappedLong{});
        bind("wnc42804_TriggerOperatorCode", {Operator});
        bind("wnc42805_TriggerEventCode_B", {KindB});
        bind("wnc42809_TriggerPVCode_B", {VariableB}, ShowUnitsOfVariable{LimitUnitB});
        bind("sfp42813_TriggerPVValue_B", {LimitB});
        bind("dw42817_TriggerValue_B", {ValueB}, ShowWordSwappedLong{});
        bind("w42802_TriggerOnceCode", {OnlyOnce});
        bind("w42806_StorageRate", {SampleEvery});
        bind(kCount, {SampleCount});
        bind("w42810_PercentAfterTrigger", {PercentAfter});
        bind("dw32825_TriggerBufferMemoryTotal", {TotalMemory}, ShowWordSwappedLong{});
        bind("dw32827_TriggerBufferMemoryFree", {FreeMemory}, ShowWordSwappedLong{});
        for (const Register reg : {kSlot, kSlotValue, kSample, Register("dw42821_TriggerDataStorageStarted")})
            OnDemand(IdOf(reg));
        for (int slot = 0; slot < kSlots; ++slot) OnDemand(BufferId(slot));
    }

    DWORD SelectTriggerIndex(int code) override { return Send(kTrigger, code); }
    DWORD StartTrigger() override { return Send(kStatus, 1); }
    DWORD SelectStorageType(int index) override { return Send(kSlot, index); }
    DWORD WriteStorageTypeValue(int value) override { return Send(kSlotValue, value); }
    DWORD SelectBufferSample(int index) override { return Send(kSample, index); }
    int GetSampleCount() override { return ValueOf(kCount, 0); }
    CString GetBufferValue(int slot) override {
        CString text;
        if (!ReadItemById(BufferId(slot))) FindItem(BufferId(slot))->GetValueText(text);
        return text;
    }

    void SetLongWork(std::function<DWORD()> work) override {
        const std::lock_guard lock(m_lock);
        m_work = std::move(work);
    }
    bool NeedsRefresh() const override { return bool(GetLongWork()); }
    DWORD ReadSpecialData() override {
        const auto work = GetLongWork();
        return work ? work() : 0;
    }

private:
    std::function<DWORD()> GetLongWork() const {
        const std::lock_guard lock(m_lock);
        return m_work;
    }
    mutable std::mutex m_lock;
    std::function<DWORD()> m_work;

    static constexpr int kSlots = 32;
    static constexpr Register kTrigger = "w42800_TriggerIndex", kStatus = "w42801_TriggerStatusCode",
                              kCount = "w42807_NumSamplesInBuffer", kSlot = "w42831_TriggerStorageTypeIndex",
                              kSlotValue = "w42832_TriggerStorageTypeValue",
                              kSample = "w42834_TriggerBufferSampleIndex";
    static CString BufferId(int slot) {
        return kRegisterBranch + Format(L"sfp%d_TriggerBufferValue_S%02d", 32843 + 2 * slot, slot);
    }
    void OnDemand(const CString& itemId) {
        if (ClientSideItem* item = bind(ItemRef{nullptr, itemId})) item->isActive = false;
    }
    DWORD Send(Register reg, int value) { return WriteItem(FindItem(reg), VARIANT(value)); }
};

static const OfferGroups<QorGroupDeviceDataLogger> offered;
