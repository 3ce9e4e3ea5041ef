// The whole HART server over its own database, with a simulated transmitter on its line.
#pragma once
#include "platform/data/database.h"
#include "server/hart/loopgate.h"
#include "tools/transmitter/transmitter.h"
#include <gtest/gtest.h>

class LoopgateTest : public testing::Test {
protected:
    explicit LoopgateTest(TransmitterSettings settings = {.pollingAddress = 3, .moving = false})
        : transmitter(std::move(settings)) {
        CLoopgateSerialIO::replyTime = 10000;  // a busy machine is no fault; who expects silence makes it short
        SetPortFile(L"COM1", transmitter.port());
        CDatabase database;
        EXPECT_EQ(database.OpenEx(L"DSN=LoopgateServerDB"), S_OK);
        EXPECT_EQ(configuration.Load(database), S_OK);
        scanner.SetConfiguration(configuration);
    }
    ~LoopgateTest() override { scanner.Stop(); }

    /// As a client does it that is told the address.
    void Connect(int address = 3) {
        EXPECT_EQ(Write({L"Control.SC256_SerialPort.dwBaudRate"}, {38400}), S_OK);
        EXPECT_EQ(Write({L"Control.SC257_DevicePolling.strPollAddress_Str15"}, {Format(L"%d", address)}), S_OK);
        EXPECT_EQ(Write({L"Control.SC257_DevicePolling.byShortAddress"}, {address}), S_OK);
        Read({L"Universal.C013_ReadTagDescriptorDate.strTag_Pck8", L"Universal.C000_ReadUniqueID.dwDeviceID"});
    }
    std::vector<COPCItem> Items(const std::vector<CString>& names) {
        std::vector<COPCItem> items;
        for (const CString& name : names)
            EXPECT_EQ(configuration.GetAddressSpace()->GetTag(L"COM1." + name, items.emplace_back().tag), S_OK)
                << ToUtf8(name);
        return items;
    }
    HRESULT Read(const std::vector<CString>& names) {
        const auto operation = scanner.CreateReadOperation();
        const HRESULT hr = operation->SetUp(Items(names));
        return FAILED(hr) ? hr : operation->Read(states, errors);
    }
    HRESULT Write(const std::vector<CString>& names, const std::vector<VARIANT>& values) {
        const auto operation = scanner.CreateWriteOperation();
        const HRESULT hr = operation->SetUp(Items(names));
        return FAILED(hr) ? hr : operation->Write(values, errors);
    }
    VARIANT ValueOf(const wchar_t* name) {
        Read({name});
        return states.empty() ? VARIANT() : states[0].vDataValue;
    }

    Transmitter transmitter;
    CLoopgateConfiguration configuration;
    CLoopgateScanner scanner;
    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
};
