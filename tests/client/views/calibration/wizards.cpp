/*
 * Plays a user in the gas and commissioning wizards and checks what reaches the registers of a
 * simulated transmitter. A test first hands ExpectDialog a handler, then gives the command that
 * opens the wizard; the handler walks the pages and may change the transmitter on the way.
 * TakeMessages returns the messages since its last call, so each count belongs to the steps just
 * before it. Snapshots and the write log show that a refused or failed finish leaves the registers
 * alone.
 */
#include "client/views/calibration/wizards/wizards.h"
#include "platform/ui/sheet.h"
#include "tests/client/views/calibration/calibrating.h"

namespace {
using namespace DeviceType;
using namespace GasDialog;
using GasDensity = OnEach;
using GasUnit = OnEach;
using Commissioning = Calibrating;

// The result is the page that is active at the time of the call, so call it again after Next or
// Back. The cast to a reference throws if the window is no property sheet.
Screen Page(Screen sheet) { return {*dynamic_cast<CPropertySheet&>(sheet.w).GetActivePage()}; }
// The gas page must be active. Input that is refused leaves the sheet there, so a second call can
// correct it.
void SayAir(Screen sheet, const wchar_t* temperature, const wchar_t* pressure) {
    Page(sheet).pick(Gas, L"Air");
    Page(sheet).type(Temperature, temperature);
    Page(sheet).type(Pressure, pressure);
    sheet.shot("gas");
    sheet.click(ID_WIZNEXT);
}
constexpr int kGramsPerCm3 = 91, kKgPerM3 = 92;
// This changes the transmitter itself, so call it before taking a snapshot, or the units count as
// changes.
void SetUnits(Transmitter& t, int density, int temperature, int pressure) {
    t.Set("wnc40040_DensityUnitCode", density);
    t.Set("wnc40041_TemperatureUnitCode", temperature);
    t.Set("wnc40044_PressureUnitCode", pressure);
}
}  // namespace

// The rows describe the same air: 15, 59 and 288.15 are one temperature on three scales, and the
// pressures differ by powers of ten. Only the unit separates the expected densities.
TEST_P(GasDensity, AirArrivesInTheTransmittersUnit) {
    const struct {
        int densityUnit, temperatureUnit, pressureUnit;
        const wchar_t *temperature, *pressure;
        double density;
    } cases[] = {{92, 32, 12, L"15", L"101.325", 1.225},
                 {98, 33, 11, L"59", L"101325", 4.4256e-5},
                 {93, 35, 237, L"288.15", L"0.101325", 0.010223}};
    for (const auto& c : cases) {
        SetUnits(*transmitter, c.densityUnit, c.temperatureUnit, c.pressureUnit);
        const Snapshot before = transmitter->snapshot();
        ExpectDialog([&](CWnd& w) {
            Screen s{w};
            // -500 lies below absolute zero on all three scales, so each row gets its one message
            // here.
            SayAir(s, L"-500", c.pressure);
            EXPECT_EQ(TakeMessages().size(), 1u);
            SayAir(s, c.temperature, c.pressure);
            s.shot("gassummary");
            Declined(s, ID_WIZFINISH);
            EXPECT_EQ(transmitter->ChangesSince(before), SettingChanges());
            Confirmed(s, ID_WIZFINISH);
        });
        SendMessage(app.mainFrame, WM_COMMAND, ID_GAS_WIZARD);
        RunPending();
        EXPECT_EQ(NamesOf(transmitter->ChangesSince(before)), Names{"sfp40453_GSVDensityForCalculation"});
        // The ratio is compared, because an absolute tolerance of 1e-4 would accept even 0 for
        // 4.4256e-5.
        EXPECT_NEAR(transmitter->Number("sfp40453_GSVDensityForCalculation") / c.density, 1, 1e-4);
    }
}
TEST_P(GasDensity, ATypedOneIsKeptWhenTheUnitChangesAndToldOnlyToWhoComesBack) {
    SetUnits(*transmitter, kKgPerM3, 32, 12);
    ExpectDialog([&](CWnd& w) {
        Screen s{w};
        Page(s).click(ByDensity);
        // Kept, because after Next the active page is another one, while the unit on this one is
        // still to be checked.
        Screen gas = Page(s);
        gas.type(Density, L"1.2");
        s.click(ID_WIZNEXT);
        transmitter->Set("wnc40040_DensityUnitCode", kGramsPerCm3);
        EXPECT_TRUE(IsHart() || Shows(gas, DensityUnit, L"g/cm3"));
        EXPECT_TRUE(TakeMessages().empty()) << "it was taken";
        s.click(ID_WIZBACK);
        RunPending();
        // Joining the texts checks two things at once: the unit is the new one and the density is
        // empty.
        EXPECT_EQ(Page(s).text(Density) + Page(s).text(DensityUnit), L"g/cm3");
        EXPECT_EQ(TakeMessages().size(), 1u);
        Page(s).type(Density, L"0.0013");
        s.click(ID_WIZNEXT);
        // The unit changes while the question is open: 0.0013 g/cm3 must still arrive as 1.3
        // kg/m3.
        DuringQuestion([&] { transmitter->Set("wnc40040_DensityUnitCode", kKgPerM3); });
        s.click(ID_WIZFINISH);
    });
    SendMessage(app.mainFrame, WM_COMMAND, ID_GAS_WIZARD);
    EXPECT_NEAR(transmitter->Number("sfp40453_GSVDensityForCalculation"), 1.3, 1e-5);
}
// GasDensity and GasUnit are aliases of one fixture, but GoogleTest goes by the suite's name, so
// each has its own list of connections.
INSTANTIATE_TEST_SUITE_P(, GasDensity, testing::Values(Connection{Kavika, 50, kHart}, Connection{Kavika, 50, kModbus}),
                         kByConnection);

TEST_P(GasUnit, IsWrittenWithTheFactorThatTheUserChose) {
    SetUnits(*transmitter, 91, 32, 12);
    ExpectDialog([&](CWnd& w) {
        Screen s{w};
        Page(s).pick(TimeUnit, L"hr");
        Page(s).pick(MassUnit, L"lb");
        Page(s).pick(VolumeUnit, L"SCF");
        Page(s).type(TotalLabel, L"SCF");
        // Five characters are already too many for Tarn; the other device gets nine. SCFH, with
        // four, suits both.
        Page(s).type(FlowLabel, GetParam().type == Tarn ? L"SCF/h" : L"SCF per h");
        s.click(ID_WIZNEXT);
        EXPECT_EQ(TakeMessages().size(), 1u) << "too long";
        Page(s).type(FlowLabel, L"SCFH");
        s.shot("gasunits");
        s.click(ID_WIZNEXT);
        SayAir(s, L"15", L"101.325");
        EXPECT_EQ(Page(s).text(VolumePerMass), L"1 lb = 13.08 SCF");
        s.click(ID_WIZFINISH);
        EXPECT_EQ(TakeMessages().size(), 1u) << "no factor is chosen";
        EXPECT_EQ(transmitter->writes().size(), 0u);
        // The two connections cover both directions of the factor, 0.076474 lb per SCF and its
        // reciprocal, 13.0764 SCF per lb.
        Page(s).click(IsHart() ? MassPerVolume : VolumePerMass);
        s.shot("gasunitsummary");
        Confirmed(s, ID_WIZFINISH);
    });
    Choose(ID_GAS_UNIT_CONFIGURATOR);
    EXPECT_NEAR(transmitter->Number("sfp40237_SpecialMassUnitConversionFactor") / (IsHart() ? 0.076474 : 13.0764), 1,
                1e-4);
    EXPECT_EQ(transmitter->Number("wnc40132_BaseMassUnit"), 63);
    EXPECT_EQ(transmitter->Number("wnc40133_BaseTimeUnitForSpecialMassUnit"), 52);
    EXPECT_EQ(transmitter->Text("str40052_SpecialMassFlowUnit_Str8"), "SCFH");
    EXPECT_EQ(transmitter->Text("str40056_SpecialMassTotalOrInventUnit_Str8"), "SCF");
}
INSTANTIATE_TEST_SUITE_P(, GasUnit, testing::Values(Connection{Tarn, 36, kHart}, Connection{Kavika, 40, kModbus}),
                         kByConnection);

// Three failures in turn: a label that is refused before any write, a register that refuses its
// write, and a fault that sets in later.
TEST_F(Calibrating, AGasUnitIsWrittenWholeOrNotAtAllOrTheUserIsTold) {
    constexpr int kTotalLabel = 40056;
    Connect({Kavika, 40, kModbus});
    const Snapshot before = transmitter->snapshot();
    const auto finish = [](const wchar_t* totalLabel) {
        ExpectDialog([&](CWnd& w) {
            Screen s{w};
            Page(s).pick(MassUnit, L"lb");
            Page(s).pick(VolumeUnit, L"SCF");
            Page(s).type(FlowLabel, L"SCFH");
            Page(s).type(TotalLabel, totalLabel);
            s.click(ID_WIZNEXT);
            SayAir(s, L"15", L"101.325");
            Page(s).click(MassPerVolume);
            s.click(ID_WIZFINISH);
            // A finish that fails leaves the sheet open, so the handler has to close it.
            s.close();
        });
        Screen{App().GetMainFrame()}.menu(ID_GAS_UNIT_CONFIGURATOR);
        return TakeMessages();
    };
    EXPECT_EQ(finish(L"€").size(), 2u);
    EXPECT_EQ(transmitter->writes().size(), 0u);

    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = kTotalLabel});
    EXPECT_EQ(finish(L"SCF").size(), 2u);
    EXPECT_EQ(transmitter->ChangesSince(before), SettingChanges());

    // Without an address the fault isn't bound to one register, so putting the old values back can
    // fail too. Then the last message must admit the mixture.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .after = 3, .writes = true});
    EXPECT_TRUE(Has(finish(L"SCF").back(), L"half old"));
}

TEST_F(Commissioning, AsksOnceAndEachPageWritesItsOwnRegister) {
    using CommissioningDialog::Choice;
    // The first name must belong to the first choice page, and the whole list must have the order
    // in which the changes are reported.
    const Names registers{"wnc40012_PrimaryMAOVariableCode",      "wnc40013_SecondaryVariableCodeHART",
                          "wnc40014_FreqPulseOutputVariableCode", "wnc40015_QuaternaryVariableCodeHART",
                          "wnc41151_DiscreteOutput1Assignment",   "wnc41176_DiscreteInput1Assignment"};
    Connect({Kavikc, 40, kModbus});
    const Snapshot before = transmitter->snapshot();
    ExpectDialog([&](CWnd& w) {
        Screen s{w};
        s.shot("identity");
        s.click(ID_WIZNEXT);
        EXPECT_TRUE(Shows(Page(s), CommissioningDialog::ChannelB, L"Frequency"));
        s.shot("channels");
        for (const std::string& name : registers) {
            s.click(ID_WIZNEXT);
            const auto& list = *Page(s).w.Item<CComboBox>(Choice);
            // Picks an entry that differs from the current one, 0 if 1 is selected and otherwise
            // 1, so that each page has something to write.
            Page(s).pick(Choice, list.GetText(list.GetCurSel() == 1 ? 0 : 1));
            EXPECT_EQ(TakeMessages().size(), name == registers.front() ? 1u : 0u);
        }
        s.shot("choice");
        s.click(ID_WIZFINISH);
    });
    SendMessage(app.mainFrame, WM_COMMAND, ID_COMMISSIONING_WIZARD);
    RunPending();
    EXPECT_EQ(NamesOf(transmitter->ChangesSince(before)), registers);
}
TEST_F(Commissioning, NeedsModbus) {
    Connect({Kavikc, 40, kHart});
    ExpectDialog([&](CWnd& w) {
        EXPECT_FALSE(Screen{w}.enabled(ID_WIZNEXT));
        Screen{w}.close();
    });
    SendMessage(app.mainFrame, WM_COMMAND, ID_COMMISSIONING_WIZARD);
}
