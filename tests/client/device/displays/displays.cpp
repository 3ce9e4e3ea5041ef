// What the screens' controls say for a value, by the client database of the build.
#include "client/device/displays/displays.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/displays/statedisplays.h"
#include "client/device/displays/variabledisplays.h"
#include "tests/client/connectedtest.h"

namespace {
enum Control { Own = 1, Words, Name, Value, Unit, LowLimit };
const CString kBranch = L"GenericPort.GenericVeyra.";

struct Controls : ScreenControls {
    std::map<int, CString> texts;
    std::map<DatePart, int> date;
    CString GetText(int control) const override { return texts.count(control) ? texts.at(control) : CString(); }
    void SetText(int control, const CString& text) override { texts[control] = text; }
    void SetDatePart(int, DatePart part, int value) override { date[part] = value; }
    void SetCodeTable(int combo, const CString& table) override { texts[combo] = table; }
    void AddCode(int combo, const CString& text, int) override { texts[combo] += L" " + text; }
    void RefillCodes(int) override {}
};

struct OneItemGroup : QorGroup {
    explicit OneItemGroup(DisplayPtr display) : QorGroup({L"SHOWN", true}) {
        item = bind(ItemRef{nullptr, kBranch + L"wnc40039_StdOrSpclMassFlowRateUnitCode"}, {Own}, display);
    }
    ClientSideItem* item;
};

class Displays : public ConnectedTest {
protected:
    void SetUp() override {
        ConnectedTest::SetUp();
        Open(36, 45, false);
    }
    /// As an update of the screen does it.
    DWORD Show(QorGroup& group, ClientSideItem& item, const VARIANT& value) {
        item.StoreRead(value, OPC_QUALITY_GOOD, {1, 0});
        Shown shown{group, item, text, &screen, {}, {}};
        const DWORD result = item.display->Show(shown);
        EXPECT_EQ(group.RemoveItems(shown.remove), 0u);
        EXPECT_EQ(group.AddItems(std::move(shown.add)), 0u);
        return result;
    }
    std::vector<CString> ItemsIn(const QorGroup& group, Control control) {
        std::vector<CString> ids;
        for (const auto& item : group.GetItems())
            if (item->controls == std::vector<int>{control}) ids.push_back(item->id.substr(kBranch.size()));
        return ids;
    }
    Controls screen;
    CString text;
};
using Ids = std::vector<CString>;
}  // namespace

TEST_F(Displays, TurnAValueIntoText) {
    const VARIANT nothing{};
    const struct {
        const char* what;
        DisplayPtr display;
        VARIANT value;
        const wchar_t* text;
        DWORD result = 0;
    } cases[] = {
        {"the first table that knows the unit", ShowUnitCode({{L"VolFlowUnit"}, {L"MassFlowUnit"}}), VARIANT(70),
         L"g/s"},
        {"no such unit", ShowUnitCode(L"MassFlowUnit"), VARIANT(5), L"", QOR_E_CODE_TO_TEXT_FAILED},
        {"no unit yet", ShowUnitCode(L"MassFlowUnit"), nothing, L""},
        {"a unit is no float", ShowUnitCode(L"MassFlowUnit"), VARIANT(70.f), L"", QOR_E_NOT_SUPPORTED},
        {"absolute", ShowUnitCodeAbsolute(L"MassFlowUnit"), VARIANT(70), L"g/s-absolute"},
        {"absolutely nothing", ShowUnitCodeAbsolute(L"MassFlowUnit"), nothing, L""},
        {"a bit of the mask", ShowStatusBit(4), VARIANT(6), L"1"},
        {"another bit", ShowStatusBit(4), VARIANT(3), L"0"},
        {"no bits yet", ShowStatusBit(4), nothing, L"as before"},
        {"drive gain in per cent", ShowPickOffUnit(), VARIANT(36), L"%"},
        {"drive gain in volts", ShowPickOffUnit(), VARIANT(21), L"Volts"},
        {"no such transmitter", ShowPickOffUnit(), VARIANT(99), L"", QOR_E_PICKOFF_UNITS_NOT_FOUND},
        {"always degrees Celsius since 3.4", ShowTemperatureUnit(), VARIANT(33), L"degC"},
        {"state", ShowFcfvAlgorithmState(), VARIANT(0), L"Not Running"},
        {"unknown state", ShowFcfvAlgorithmState(), VARIANT(77), L"Unknown Algorithm State"},
        {"revision", ShowRevision(), VARIANT(52), L"5.2x"},
        {"millionth", ShowTimesMillion(), VARIANT(2.5e-6f), L"2.50000"},
        {"factor near 1", ShowConversionFactor(), VARIANT(2.2046226f), L"2.20462"},
        {"small factor", ShowConversionFactor(), VARIANT(2.15e-5f), L"0.0000215000"},
        {"no factor", ShowConversionFactor(), VARIANT(0.f), L"0.00000"},
        {"quarter", ShowQuarter(), VARIANT(10.f), L"2.50000"},
        {"sixteenths", ShowSixteenths(), VARIANT(3), L"0.18750"},
        {"all sixteenths", ShowSixteenths(), VARIANT(0xFFFF), L"4095.93750"},
        {"halves exchanged", ShowWordSwappedLong(), VARIANT(0x56781234u), L"305419896"},
        {"the same in hex", ShowWordSwappedHex(), VARIANT(0x56781234u), L"0x12345678"},
        {"90061 seconds", ShowDuration(), VARIANT(0x5FCD0001u), L"1d:01h:01m:01s"},
        {"address 0 stands for 1", ShowSlaveAddress(), VARIANT(0), L"1"},
    };
    for (const auto& c : cases) {
        OneItemGroup group(c.display);
        text = L"as before";
        EXPECT_EQ(Show(group, *group.item, c.value), c.result) << c.what;
        EXPECT_EQ(text, c.text) << c.what;
    }
}

TEST_F(Displays, FillOtherControlsToo) {
    const struct {
        const char* what;
        DisplayPtr display;
        VARIANT value;
        Control control;
        const wchar_t *before, *after;
    } cases[] = {
        {"event", ShowEventState(Words), VARIANT(true), Words, L"", L"Event On"},
        {"discrete output", ShowDOState(Words), VARIANT(false), Words, L"", L"Off"},
        {"event's bit", ShowEventStateBit(2, Words), VARIANT(1), Words, L"Event On", L"Event Off"},
        {"heading", AppendProcessVariableName(Words), VARIANT(3), Words, L"Event 1 - Mass", L"Event 1 - Density"},
        {"variable", ShowProcessVariableName(), VARIANT(3), Own, L"", L"Density"},
        {"box of units", ShowVariableUnits({Unit}), VARIANT(3), Unit, L"", L"DensityUnit"},
    };
    for (const auto& c : cases) {
        OneItemGroup group(c.display);
        screen.texts[c.control] = c.before;
        Show(group, *group.item, c.value);
        EXPECT_EQ(screen.texts[c.control], c.after) << c.what;
    }
}

TEST_F(Displays, PartsOfADateComeAndGoAsTheTransmitterKeepsThem) {
    const struct {
        ShowDatePart display;
        int value;
        std::map<DatePart, int> date;
    } cases[] = {{ShowDateDay(), 9, {{DatePart::Day, 9}}},
                 {ShowDateMonth(), 3, {{DatePart::Month, 3}}},
                 {ShowDateYear(), 107, {{DatePart::Year, 2007}}},
                 {ShowDateYearMonth(), 3 << 8 | 107, {{DatePart::Year, 2007}, {DatePart::Month, 3}}}};
    for (const auto& c : cases) {
        OneItemGroup group(c.display);
        screen.date.clear();
        EXPECT_EQ(Show(group, *group.item, VARIANT(c.value)), QOR_S_ALREADY_DISPLAYED);
        EXPECT_EQ(screen.date, c.date);
        EXPECT_EQ(c.display.Encode(2007, 3, 9), c.value);
    }
    OneItemGroup group(ShowDateDay{});
    Show(group, *group.item, VARIANT(0));
    EXPECT_EQ(screen.date[DatePart::Day], 1) << "never set";
}

TEST_F(Displays, ASpecialUnitHasTheNameThatTheUserGaveIt) {
    const CString name = L"str40052_SpecialMassFlowUnit_Str8";
    OneItemGroup group(ShowUnitCode(L"MassFlowUnit"));
    ASSERT_EQ(group.Start({}, false), 0u);
    server->Set(kBranch + name, VARIANT(L"buckets "));
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Show(group, *group.item, VARIANT(253)), 0u);
        EXPECT_EQ(text, L"buckets");
        EXPECT_TRUE(group.FindItem(kBranch + name)) << "it stays while the unit is special";
    }
    Show(group, *group.item, VARIANT(70));
    EXPECT_EQ(text, L"g/s");
    EXPECT_FALSE(group.FindItem(kBranch + name));
}

TEST_F(Displays, AUnitIsThatOfTheVariableBesideIt) {
    const CString variable = kBranch + L"w40012_PrimaryVariableCode";
    server->Set(kBranch + L"str42607_SpecialGSVFlowUnit_Str8", VARIANT(L"balloons"));
    server->Set(kBranch + L"str42611_SpecialGSVTotalOrInventUnit_Str8", VARIANT(L"balloon"));
    const struct {
        int unit, variable;
        const wchar_t *text, *ofTotal;
    } cases[] = {{61, 2, L"kg", L"kg"}, {70, 0, L"g/s", L"g"}, {253, 62, L"balloons", L"balloon"},
                 {57, 47, L"%", L""},   {70, 251, L"", L""},   {70, 250, L"", L""}};  // none that is offered
    for (const auto& c : cases)
        for (const bool ofTotal : {false, true}) {
            const ItemRef beside{nullptr, variable};
            OneItemGroup group(ofTotal ? DisplayPtr(ShowTotalUnitTextForCode(beside)) : ShowUnitTextForCode(beside));
            std::vector<std::unique_ptr<ClientSideItem>> items;
            items.emplace_back(new ClientSideItem(&group, variable));
            ASSERT_EQ(group.Start({}, false), 0u);
            ASSERT_EQ(group.AddItems(std::move(items)), 0u);
            server->Set(variable, VARIANT(c.variable));
            const DWORD result = Show(group, *group.item, VARIANT(c.unit));
            EXPECT_TRUE(!result || result == QOR_E_CODE_TO_TEXT_FAILED) << "the former text would stay";
            EXPECT_EQ(text, ofTotal ? c.ofTotal : c.text) << c.unit << " " << c.variable;
        }
}

TEST_F(Displays, FieldsOfAVariableFollowIt) {
    session.Enable(Option::API, true);
    OneItemGroup group(ShowVariableFields({{VariableField::Name, {Name}},
                                           {VariableField::Value, {Value}},
                                           {VariableField::Units, {Unit}},
                                           {VariableField::SensorLowLimit, {LowLimit}}}));
    ASSERT_EQ(group.Start({}, false), 0u);
    const CString flowUnit = L"wnc40039_StdOrSpclMassFlowRateUnitCode";
    const struct {
        int variable;
        Ids value, unit, limit;  ///< the registers that fill these controls
        const wchar_t *name, *unitText;
    } cases[] = {
        {0, {L"sfp30247_MassFlowRate"}, {flowUnit}, {L"sfp30173_LowMassFlowLimitOfSensor"}, L"Mass Flow Rate", L""},
        {47, {L"sfp30291_DriveGain"}, {}, {}, L"Drive Gain", L"%"},
        {33, {L"sfp30329_APICTL"}, {}, {}, L"API: CTL", L""},
        {3,
         {L"sfp30249_Density"},
         {L"wnc40040_DensityUnitCode"},
         {L"sfp30177_LowDensityLimitOfSensor"},
         L"Density",
         L""},
        {251, {}, {}, {}, L"None", L""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Show(group, *group.item, VARIANT(c.variable)), QOR_S_ALREADY_DISPLAYED) << c.variable;
        EXPECT_EQ(ItemsIn(group, Value), c.value) << c.variable;
        EXPECT_EQ(ItemsIn(group, Unit), c.unit) << c.variable;
        EXPECT_EQ(ItemsIn(group, LowLimit), c.limit) << c.variable;
        EXPECT_EQ(screen.texts[Name], c.name);
        EXPECT_EQ(screen.texts[Unit], c.unitText) << c.variable;
        if (c.variable != 0) continue;
        Show(group, *group.FindItemByControl(Unit), VARIANT(253));
        EXPECT_EQ(ItemsIn(group, Unit).size(), 2u) << "with the name of the special unit";
    }
}

TEST_F(Displays, AVariableWithoutARegisterIsPutIntoASlot) {
    Open(36, 30, false);
    session.Enable(Option::EnhancedDensity, true);
    OneItemGroup group(ShowVariableFields({{VariableField::Value, {Value}}}));
    ASSERT_EQ(group.Start({}, false), 0u);
    server->TakeWrites();
    EXPECT_EQ(Show(group, *group.item, VARIANT(51)), QOR_S_ALREADY_DISPLAYED);
    EXPECT_EQ(group.FindItemByControl(Value)->GetServerId(), kBranch + L"sfp30789_TransmitterVarSlot03");
    EXPECT_EQ(server->Get(kBranch + L"w40754_TransmitterVarIndexSlot03"), VARIANT(std::int16_t(51)));
}
