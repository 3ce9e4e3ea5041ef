#include "client/device/access/busy.h"
#include "client/device/access/itemanswer.h"
#include "client/views/configuration/tools/rawregisters.h"

/// Its items are the server's own, which the client database doesn't list.
class QorGroupConfigModbus2 : public ConfigModbus2Group {
public:
    DWORD Start(HWND window, bool readNow) override {
        using namespace RawRegistersDialog;
        const DWORD result = QorGroup::Start(window, readNow);
        if (result || Find(kValue)) return result;
        std::vector<std::unique_ptr<ClientSideItem>> items;
        const auto add = [&](const wchar_t* name, std::vector<int> controls = {}) {
            auto& item = items.emplace_back(new ClientSideItem(this, kDevice + CString(name), {}, controls));
            item->isActive = item->isValueRequired = !controls.empty();
        };
        add(L"wLocationTypeCode", {Location});
        add(L"wDataTypeCode", {Type});
        add(L"wStartingAddress", {Address});
        add(L"wDataLength", {Length});
        for (const wchar_t* name : {kWrites, kPerform, kResult, kValue}) add(name);
        return AddItems(std::move(items));
    }
    DWORD ReadRaw(CString* out) override {
        VARIANT text;
        DWORD result = Transact(false, QOR_E_SYNC_READ_FAILED);
        if (!result) result = ReadItemValue(Find(kValue), text);
        *out = text.bstrVal;
        return result;
    }
    DWORD WriteRaw(const CString& text) override {
        const DWORD result = WriteItem(Find(kValue), VARIANT(text));
        return result ? result : Transact(true, QOR_S_VALUE_REJECTED);
    }

private:
    ClientSideItem* Find(const wchar_t* name) const { return FindItem(kDevice + CString(name)); }
    DWORD Transact(bool writes, DWORD failure) {
        VARIANT outcome;
        DWORD result = WriteItem(Find(kWrites), VARIANT(int(writes)));
        const auto goesAgain = writes ? IsBusy : IsNotYetRead;
        BusyWait wait;
        do {
            if (!result) result = WriteItem(Find(kPerform), VARIANT(1));
            if (!result) result = ReadItemValue(Find(kResult), outcome);
        } while (!result && goesAgain(outcome.lVal) && wait.Pause());
        if (result || !outcome.lVal) return result;
        const ItemAnswer answer(outcome.lVal);
        const bool isTaken = (answer.hasFailed && !answer.code) || IsAnsweredLater(outcome.lVal);  // perhaps
        return IsBusy(outcome.lVal) ? QOR_E_ALREADY_BUSY : writes && isTaken ? QOR_S_NO_RESPONSE : failure;
    }

    static constexpr const wchar_t *kDevice = L"GenericPort.Control_ModbusIO.", *kWrites = L"wWriteToDevice",
                                   *kPerform = L"wPerformRequest", *kResult = L"nlResultCode",
                                   *kValue = L"strValue_Str40";
};

static const OfferGroups<QorGroupConfigModbus2> offered;
