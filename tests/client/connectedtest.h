// A connection from the first question on, against the stand-in for the server and the real client database.
#pragma once
#include "client/device/kinds/groupbase.h"
#include "platform/base/resource.h"
#include "shared/qorstore/clientdatabase.h"
#include "tests/client/devicetest.h"

class ConnectedTest : public DeviceTest {
protected:
    void SetUp() override {
        static constexpr ResourceText kTexts[] = {{13000, L"NewCorvaneDB"}};
        static const Module texts(L"test", kTexts);
        DeviceTest::SetUp();
        session.SetClientDatabase(std::unique_ptr<ClientDatabase>(new ClientDatabase(13000, 1033)));
    }
    /// A connected transmitter with its data, without asking it.
    void Open(int type, int revision, bool hart) {
        Connect(type, revision, hart);
        ASSERT_EQ(session.GetClientDatabase()->Open(type, revision), 0u);
    }
    /// As the connection view does it.
    DWORD Identify() {
        DWORD result = 0;
        session.DeleteTransmitter();
        session.SetTransmitter(QorTransmitter::IdentifyTransmitter(result));
        if (result) return result;
        session.GetClientDatabase()->Close();
        return session.GetClientDatabase()->Open(session.GetDeviceTypeCode(), session.GetSoftwareRevision());
    }
    CString Options() const {
        CString on;
        for (int i = 0; i < int(Option::Count); ++i)
            if (session.IsEnabled(Option(i))) on += (on.empty() ? L"" : L" ") + std::to_wstring(i);
        return on;
    }
};
