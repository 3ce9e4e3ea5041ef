// A technician's first minute: connect, see values, change one, leave. Over both protocols.
#include "client/device/group/hartcommand.h"
#include "client/device/kinds/groupbase.h"
#include "platform/base/time.h"
#include "shared/qorstore/clientdatabase.h"
#include "tests/client/devicetest.h"
#include "tests/client/endtoend/programs.h"

namespace {
// One line to the same simulated transmitter, with the IDs of an item to watch and one to write.
// `remembered` is the name under which the transmitter keeps what was written, so a write can be
// checked without asking the client.
struct Protocol {
    const char* name;
    ConnectParameters line;
    const wchar_t *massFlow, *cutoff;
    const char* remembered;
};
const Protocol kProtocols[] = {
    {"Modbus",
     {.address = 1, .port = L"COM1", .baudRate = 38400, .parity = 0, .stopBits = 0, .mode = 1, .createServer = true},
     L"GenericPort.GenericVeyra.sfp30247_MassFlowRate",
     L"GenericPort.GenericVeyra.sfp40195_MassFlowCutoffForDigitalOutputs",
     "sfp40195_MassFlowCutoffForDigitalOutputs"},
    {"Hart",
     {.hart = true,
      .address = 0,
      .port = L"COM1",
      .baudRate = 38400,
      .parity = 1,
      .stopBits = 0,
      .mode = 1,
      .writeMode = 0,
      .createServer = true},
     L"COM1.Universal.C001_ReadPrimaryVar.sfpPVDataValue",
     L"COM1.Common.C034_WritePVDampingValue.sfpPVDampingValue",
     "sfpPVDampingValue"},
};
struct Screen : QorGroup {
    // Binds a single item by its full ID, so the test can wait for one value.
    explicit Screen(const wchar_t* item) : QorGroup({L"SHOWN", true, 200}) { bind(ItemRef{nullptr, item}); }
};

class EndToEnd : public testing::TestWithParam<Protocol> {
protected:
    void SetUp() override {
        static constexpr ResourceText kTexts[] = {{13000, L"NewCorvaneDB"}};
        // Static, so the texts are registered once though SetUp runs before every test. The
        // database below is opened with the same number, 13000.
        static const Module texts(L"test", kTexts);
        PlugIn(registry, transmitter);
        session.StartWorkers();
        session.SetClientDatabase(std::unique_ptr<ClientDatabase>(new ClientDatabase(13000, 1033)));
    }
    void TearDown() override {
        session.DeleteTransmitter();
        session.StopWorkers();
        GetProxyServer().Disconnect();
        CoUninitialize();
    }
    // The order matters: the line must be open before the transmitter can be identified, and the
    // database is chosen by the type code and revision that the session has only once it has its
    // transmitter.
    void Connect() {
        ASSERT_EQ(GetProxyServer().ConnectDevice(GetParam().line), 0u);
        DWORD result = 0;
        session.SetTransmitter(QorTransmitter::IdentifyTransmitter(result));
        ASSERT_EQ(result, 0u);
        ASSERT_EQ(session.GetClientDatabase()->Open(session.GetDeviceTypeCode(), session.GetSoftwareRevision()), 0u);
        ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
    }
    // Members are destroyed in reverse, so the session goes before the transmitter and the
    // registry it works with.
    TestRegistry registry;
    Transmitter transmitter{{.type = 36, .revision = 50, .moving = false}};
    DeviceSession session;
};
}  // namespace

TEST_P(EndToEnd, ConnectsWatchesAndWrites) {
    ASSERT_NO_FATAL_FAILURE(Connect());
    EXPECT_EQ(session.GetTag().substr(0, 6), L"FT-101");
    EXPECT_EQ(session.GetDeviceTypeCode(), 36);
    EXPECT_EQ(session.GetSoftwareRevision(), 50);
    EXPECT_TRUE(session.IsEnabled(Option::MeterVerification));
    EXPECT_EQ(session.GetTransmitter()->GetAttachedCoreDeviceType(), 50);

    TestWindow window;
    Screen group(GetParam().massFlow);
    ASSERT_EQ(group.Start(window.handle, true), 0u);
    // Lets the transmitter hold a value and waits until the group shows it. Arrivals with an older
    // value only prolong the loop; it gives up when no message comes for 10 seconds. The expected
    // value must not be 0, with which `shown` starts.
    const auto shows = [&](float expected) {
        transmitter.Hold(0, expected);
        float shown = 0;
        while (shown != expected && window.Next(WM_DATA_ARRIVED, 10000).message)
            group.FindItem(CString(GetParam().massFlow))->GetFloatValue(shown);
        return shown == expected;
    };
    EXPECT_TRUE(shows(12.5f));
    // FILETIME counts in units of 100 ns, so 600 * 10000 units hold the display for 600 ms. The
    // new value falls into that time and must still appear after it.
    group.SetDisplayHold(FILETIME::From(CoFileTimeNow().Value() + 600 * 10000));
    EXPECT_TRUE(shows(13.5f)) << "late, as after a write, but not lost";

    EXPECT_EQ(GetProxyServer().WriteItem(GetParam().cutoff, VARIANT(0.25f)), 0u);
    // 0.25 is exact in binary, so the float that was sent equals this double.
    EXPECT_EQ(transmitter.Number(GetParam().remembered), 0.25);
    transmitter.Unplug();
    EXPECT_NE(GetProxyServer().WriteItem(GetParam().cutoff, VARIANT(0.5f)), 0u);
}
INSTANTIATE_TEST_SUITE_P(, EndToEnd, testing::ValuesIn(kProtocols), [](const auto& p) { return p.param.name; });

namespace {
struct Page : QorGroup {  // as the configuration pages are built
    enum Id { Cutoff = 1, Unit, Flow };
    // The commands bound here are declared below, but they are built before the constructor's body
    // runs. The cutoff is read by one command and written through another; the unit is written for
    // index 0, the one it is read from.
    Page() : QorGroup({L"PAGE", false}) {
        bind(cutoff["sfpLowFlowCutoff"], {Cutoff}, through(writeCutoff));
        bind(vars["byUnitsCode0"], {Unit}, indexed(writeUnits, 0));
        bind(vars["sfpDataValue0"], {Flow});
        refresh(cutoff, {1});
        refresh(vars, {0, 2, 4, 4});
    }
    C195_ReadSpecifiedLowFlowCutoff cutoff{*this};
    C196_WriteSpecifiedLowFlowCutoff writeCutoff{*this};
    C033_ReadTransmitterVars vars{*this};
    C053_WriteTransmitterVarUnits writeUnits{*this};
    float Number(Id id) const {
        float value = 0;
        FindItemByControl(id)->GetFloatValue(value);
        return value;
    }
};
using HartPages = EndToEnd;
}  // namespace

// A field can't be written alone over HART: the command also carries its neighbours. The
// transmitter files the new cutoff under type code 1, which shows that the neighbour was sent
// along with it.
TEST_P(HartPages, WriteAFieldWithItsNeighboursAndReadItBack) {
    ASSERT_NO_FATAL_FAILURE(Connect());
    transmitter.Hold(0, 12.5);
    Page page;
    ASSERT_EQ(page.Start({}, true), 0u);
    // Reads the values once, so the checks below needn't wait for a subscription.
    ASSERT_EQ(page.ReadSpecialData(), 0u);
    EXPECT_EQ(page.Number(Page::Cutoff), 0.5f);
    EXPECT_EQ(page.Number(Page::Flow), 12.5f);

    EXPECT_EQ(page.WriteItemByMethod(page.FindItemByControl(Page::Cutoff), VARIANT(0.25f)), 0u);
    EXPECT_EQ(transmitter.Number("byCutoffTypeCode=1 sfpLowFlowCutoff"), 0.25);
    // No read is asked for here: the write has already brought the new value back to the page.
    EXPECT_EQ(page.Number(Page::Cutoff), 0.25f);

    constexpr int kGramsPerMinute = 71;
    EXPECT_EQ(page.WriteItemByMethod(page.FindItemByControl(Page::Unit), VARIANT(kGramsPerMinute)), 0u);
    EXPECT_EQ(page.ValueOf(page.FindItemByControl(Page::Unit)), kGramsPerMinute);
}
// HartPages is another name for EndToEnd, but a suite of its own, so its test runs with the HART
// entry alone.
INSTANTIATE_TEST_SUITE_P(, HartPages, testing::Values(kProtocols[1]), [](const auto& p) { return p.param.name; });
