/*
 * Follows registers whose numbers are left for the user to enter, from the entry in the registry
 * to the item the server reads and the fields on the screen. The first test decodes entries alone;
 * the others go through OpenRegisterTest, where entries and entersNumbers are set before ConnectTo
 * so that the connection is made with them. A number of 0 means that there is none: the item can't
 * be read and its field is grey.
 */
#include "catalogue/openregisters.h"
#include "catalogue/variables.h"
#include "client/device/kinds/groupbase.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/numberadvice.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/processvars.h"
#include "platform/ui/sheet.h"
#include "tests/client/views/technician.h"

namespace {
constexpr Register kZero = Open("sfp3xxxx_FactoryZero"), kTotal = Open("sfp30259_MassTotal"),
                   kSlugFlow = Open("b1xxxx_SlugFlow"), kGasUnit = Open("wnc42602_GSVTotalOrInventUnitCode");
void Enter(Register r, CRegKey::Data number) {
    CRegKey(CString(kRegisterSection)).Set({{FromUtf8(r.name), std::move(number)}});
}
struct OpenRegisterTest : Technician {
    OpenRegisterTest() {  // a terminal that every machine has, and that no simulated transmitter sits behind
        CRegKey(kPortsKey).Set({{L"COM2", L"/dev/ptmx"}});
    }
    // Tells whether the server agrees to open a port with no simulated transmitter behind it.
    // WriteItem returns 0 on success, hence the negation. COM1 is put back before returning, as
    // the open screens still read from it.
    static bool OpensARealPort() {
        const auto open = [](const wchar_t* port) {
            return !GetProxyServer().WriteItem(L"GenericPort.Control_SerialPort.strFileName_Str4", VARIANT(port));
        };
        const bool isOpened = open(L"COM2");
        EXPECT_TRUE(open(L"COM1"));  // the screens aren't done with their transmitter
        return isOpened;
    }
};
}  // namespace

TEST(OpenRegisterNumbers, OnlyWhatCanBeTheRegistersCounts) {
    TestRegistry registry;
    const OpenRegister coil{"b0xxxx_Start", OpenRegister::Writes, OpenRegister::AlsoHart, ""};
    const OpenRegister &zero = *FindOpenRegister(kZero.name), &total = *FindOpenRegister(kTotal.name),
                       &alarm = *FindOpenRegister(kSlugFlow.name);
    // With nothing entered, the first has no number at all, while the other falls back on the 259
    // assumed for it.
    EXPECT_EQ(EnteredFacts(zero).number, 0);
    EXPECT_EQ(EnteredFacts(total).number, 259);
    const struct {
        const OpenRegister& r;
        CRegKey::Data entered;
        // The leading digit gives the kind of register and the rest its number: 40123 is 123 for a
        // register of kind 4, and 0 for one of another kind. A flag may also be a bit of a word,
        // written as text, with 15 as the highest: "30123.15" counts and "30123.16" doesn't. An
        // entered 0 switches off even the assumed 259.
        int number;
    } cases[] = {{coil, 56u, 56},         {coil, 10056u, 0},      {coil, 40056u, 0},    {zero, 40123u, 123},
                 {zero, 123u, 0},         {zero, 300123u, 0},     {total, 30301u, 301}, {total, 0u, 0},
                 {total, L"30301", 0},    {total, 30000u, 0},     {alarm, 10123u, 123}, {alarm, L"30123.15", 123},
                 {alarm, L"30123.16", 0}, {alarm, L"10123.4", 0}, {alarm, L"30123", 0}, {zero, L"30123.4", 0}};
    for (const auto& c : cases) {
        CRegKey(CString(kRegisterSection)).Set({{FromUtf8(c.r.name), c.entered}});
        EXPECT_EQ(EnteredFacts(c.r).number, c.number) << &c - cases;
    }
    for (const OpenRegister& r : OpenRegisters()) EXPECT_LT(SimulatedFacts(r.name).number, 9980) << r.name;
}

TEST_F(OpenRegisterTest, WithoutANumberThereIsNoItemAndTheScreenSaysSo) {
    entersNumbers = false;
    // Without this the total would be read from its assumed number, and its field would not be
    // grey.
    Enter(kTotal, 0u);
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    VARIANT value;
    EXPECT_EQ(GetProxyServer().ReadItem(QorGroup::IdOf(kZero), value), QOR_E_OPC_CALL_FAILED);
    ASSERT_TRUE(Wait([&] { return !See().text(ProcessVarsDialog::MassFlow).empty(); }));
    EXPECT_FALSE(See().enabled(ProcessVarsDialog::MassTotal));
    EXPECT_TRUE(See().shown(TemplateWithAdvice::NumberAdvice));
    EXPECT_EQ(See().text(TemplateWithAdvice::NumberAdvice),
              L"The grey fields need register numbers: press F1. A HART connection needs none.");
    See().shot("nonumber");
    See().key(ProcessVarsDialog::MassFlow, VK_F1);
    EXPECT_EQ(app.topics, std::vector<DWORD>{kNumbersTopic});

    // The advice is about grey fields the user can see, so it has to go once the last of them is
    // hidden.
    View()->GetDlgItem(ProcessVarsDialog::MassTotal)->ShowWindow(false);
    transmitter->Hold(Variable::MassFlow, 7);
    EXPECT_TRUE(Wait([&] { return !See().shown(TemplateWithAdvice::NumberAdvice); })) << "nobody misses it";
    EXPECT_TRUE(OpensARealPort());
}

TEST_F(OpenRegisterTest, F1TellsOfThemAlsoOnAScreenWithPages) {
    entersNumbers = false;
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = DeviceType::Pike, .revision = 70}, ModbusRtu));
    Choose(ID_TRIM_MA1);
    ASSERT_TRUE(Wait([&] { return See().shown(TemplateWithAdvice::NumberAdvice); }));
    constexpr int kInstruction = 1000;
    // The key is pressed inside the active page, not on the view that holds the sheet. Exactly one
    // topic shows that the request gets through from there and is answered once.
    for (CWnd* part : View()->Items())
        if (auto* pages = dynamic_cast<CPropertySheet*>(part)) Screen{*pages->GetActivePage()}.key(kInstruction, VK_F1);
    EXPECT_EQ(app.topics, std::vector<DWORD>{kNumbersTopic});
}

TEST_F(OpenRegisterTest, EnteredNumbersAreUsedAndAnAssumedRegisterIsNeverWritten) {
    Enter(kTotal, 40195u);
    // Bit 5 of word 422, which is 0x0020. The two words tried below have only this bit set and all
    // but this bit set, so a mistaken bit would give itself away.
    Enter(kSlugFlow, L"30422.5");
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    EXPECT_FALSE(See().shown(TemplateWithAdvice::NumberAdvice));
    transmitter->Set(kZero.name, 0.25);
    // Another variable sits at 40195. Reading its 7.5 as the total proves that the entered number
    // is used and not the assumed 259.
    transmitter->Set("sfp40195_MassFlowCutoffForDigitalOutputs", 7.5);
    VARIANT value;
    ASSERT_EQ(GetProxyServer().ReadItem(QorGroup::IdOf(kZero), value), 0u);
    EXPECT_EQ(value.fltVal, 0.25);
    ASSERT_EQ(GetProxyServer().ReadItem(QorGroup::IdOf(kTotal), value), 0u);
    EXPECT_EQ(value.fltVal, 7.5);
    for (const int word : {0x0020, 0xFFDF}) {
        transmitter->Set("wbf30422", word);
        ASSERT_EQ(GetProxyServer().ReadItem(QorGroup::IdOf(kSlugFlow), value), 0u);
        EXPECT_EQ(value, VARIANT(word == 0x0020));
    }
    // Register 40195 could be written, yet the total must refuse, since a mistaken number would
    // change some other setting. The 7.5 read back confirms that nothing reached the transmitter.
    EXPECT_NE(GetProxyServer().WriteItem(QorGroup::IdOf(kTotal), VARIANT(1.f)), 0u);
    EXPECT_NE(GetProxyServer().WriteItem(QorGroup::IdOf(kGasUnit), VARIANT(1)), 0u);
    EXPECT_EQ(transmitter->Number("sfp40195_MassFlowCutoffForDigitalOutputs"), 7.5);
    EXPECT_FALSE(OpensARealPort()) << "with the simulated transmitter's numbers";
}
