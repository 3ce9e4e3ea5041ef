// The rules that need no transmitter: what the simulated one can't tell apart, and what a round trip doesn't meet.
#include "client/transfer/converters.h"
#include "client/transfer/filter.h"
#include "client/transfer/hartrequest.h"
#include "client/transfer/values.h"
#include "tests/client/transfer/scratch.h"
#include <bit>
#include <gtest/gtest.h>
#include <random>

using namespace DeviceType;

// Goes through a real file, so that the tests use the same Read as the program. The temporary
// Scratch lives until the whole expression ends and so outlasts the reading. The check is an
// EXPECT because ASSERT can't be used in a function that returns a value.
static ConfigFile FileOf(const std::string& text) {
    ConfigFile file;
    EXPECT_TRUE(file.Read(Scratch().Put("file", text)));
    return file;
}

TEST(TransferValues, AFloatComesBackBitForBit) {
    // Five decimals are the usual form, but 0.000004 would become zero in it, so a small number
    // gets as many as it needs.
    EXPECT_EQ(FloatText(-1.5f), L"-1.50000");
    EXPECT_EQ(FloatText(0.000004f), L"0.000004");
    // Compared as bits, since NaN equals nothing, not even itself, and the exact pattern matters.
    EXPECT_EQ(std::bit_cast<DWORD>(*ParseFloat(L"NAN")), 0x7FA00000u);
    // Seeded by default, so each run tries the same numbers and a failure can be repeated.
    std::mt19937 random;
    // An exponent of FF means infinity or NaN, which have no digits to compare, so those patterns
    // are skipped. Comparing bits also tells -0 from 0, which == on floats would not.
    for (int i = 0; i < 5000; ++i)
        if (const DWORD bits = DWORD(random()); (bits >> 23 & 0xFF) != 0xFF) {
            ASSERT_EQ(std::bit_cast<DWORD>(ParseFloat(FloatText(std::bit_cast<float>(bits))).value_or(0)), bits);
        }
    // Only a whole, finite number or the capital NAN is accepted. 1e39 is well formed but beyond
    // the range of a float, which ends near 3.4e38.
    for (const wchar_t* text : {L"", L"1x", L"inf", L"nan", L"1e39", L"+-1"}) EXPECT_FALSE(ParseFloat(text)) << text;
}

TEST(TransferFile, OnlyWholeLinesMakeEntries) {
    // A line needs a name and a closed value. An empty value counts for "str" but not for "w", the
    // later of two equal names wins, and a value runs to the last bracket, so "x[1]" keeps its
    // own.
    const ConfigFile file = FileOf("header\n]\n[\n[]\n[a]\n[b][\n[c][12\n[w][]\n[str][]\n[d][1]\n[d][2]\n[e][x[1]]\n");
    for (const char* name : {"", "a", "b", "c", "w"}) EXPECT_FALSE(file.GetFileValue(name)) << name;
    EXPECT_EQ(file.GetFileValue("str"), L"");
    EXPECT_EQ(file.GetFileValue("d"), L"2");
    EXPECT_EQ(file.GetFileValue("e"), L"x[1]");
    // This device never ends, so Read has to give up by itself instead of waiting for the end of
    // the file.
    EXPECT_FALSE(ConfigFile().Read(L"/dev/zero"));
}

TEST(TransferConverters, TheDensityTextAndThePulseWidth) {
    const Model& sorn = *modelOf(Sorn);
    // Three settings of the file become one HART text of 14 characters: two constants rounded to
    // five digits each, padded with zeros, then the coefficient in four characters. 1234.6,
    // 99999.49 and 0.5 give 01235, 99999 and .500.
    const auto text = [&](const std::string& k2, const std::string& coefficient) {
        return ToHartForm("sfp40159_DensityCalConstant1", L"1234.6", sorn,
                          FileOf("[sfp40159_DensityCalConstant1][1234.6]\n[sfp40161_DensityCalConstant2][" + k2 +
                                 "]\n[sfp40163_DensityTemperatureCoefficient][" + coefficient + "]"));
    };
    EXPECT_EQ(text("99999.49", "0.5"), L"0123599999.500");
    EXPECT_EQ(text("7", "12.3456"), L"012350000712.3");
    // 99999.5 would round to 100000, which has six digits, and a minus sign has no place in the
    // text. An empty or unreadable constant stops the conversion as well.
    for (auto [k2, coefficient] : {std::pair("99999.5", "1"), {"1", "-0.1"}, {"", "1"}, {"x", "1"}})
        EXPECT_FALSE(text(k2, coefficient)) << k2;
    // One character short of the 14, so it can't be divided into its parts.
    EXPECT_FALSE(ToFileForm("sfp40159_DensityCalConstant1", L"0123599999.50", sorn));

    // The file's number is a thousand times the one in the HART command: 0.277 becomes 277, and
    // 0.004 goes back to 0.000004.
    EXPECT_EQ(ToFileForm("sfp40227_FreqOutputMaxPulseWidth", L"0.27700", sorn), L"277.00000");
    EXPECT_EQ(ParseFloat(*ToHartForm("sfp40227_FreqOutputMaxPulseWidth", L"0.004", sorn, {})), 0.000004f);
}

TEST(TransferRequests, TheOtherFieldsOfACommand) {
    // Many cases share these units. Some expect a code that the file doesn't contain, such as 61
    // for event variable 4 with 75 and 60 given, so a unit may be derived and not just copied.
    const std::string units = "[wnc40039_StdOrSpclMassFlowRateUnitCode][75]\n[wnc40132_BaseMassUnit][60]\n";
    const std::string gasUnit = "[wnc42601_GSVFlowRateUnitCode][121]\n";
    const std::string primary = "[wnc40012_PrimaryMAOVariableCode]", event = "[wnc40137_Event1VariableAssignment]";
    const char *cutoff = "sfp40207_FlowCutoffForPrimaryMaOutput", *cutoffUnit = "byLowFlowCutoffUnitsCode";
    const char *eventType = "wnc40139_Event1Type", *eventUnit = "byEventSetpointUnitsCode";
    const std::string setpoint = "[sfp40241_Event1Setpoint][1]\n";
    // Negative, so that they can't be mistaken for the value of a field; the values expected below
    // are zero or more.
    constexpr int kIncomplete = -1, kBadValue = -2, kLeftOut = -3;
    // Each case translates one line of a file and looks at one other field of the resulting
    // command. The same file can end differently by model: with primary variable 26, Kavikc finds
    // unit 75 while Tarn's request stays incomplete. An empty field name asks only for the outcome
    // of the request.
    const struct {
        int type;
        const char* line;
        std::string file;
        const char* field;
        int expected;
    } cases[] = {
        {Kavikc, cutoff, units + primary + "[26]", cutoffUnit, 75},
        {Kavikc, cutoff, primary + "[22]", cutoffUnit, 90},
        {Kavikc, cutoff, primary + "[47]", cutoffUnit, 251},
        {Kavikc, cutoff, gasUnit + primary + "[62]", cutoffUnit, 121},
        {Kavikc, cutoff, units + primary + "[2]", cutoffUnit, kIncomplete},
        {Kavikc, cutoff, primary + "[0]", cutoffUnit, kIncomplete},
        {Kavikc, cutoff, units + primary + "[x]", cutoffUnit, kBadValue},
        {Tarn, cutoff, primary + "[10]", cutoffUnit, 251},
        {Tarn, cutoff, units + primary + "[26]", cutoffUnit, kIncomplete},
        {Kavikc, eventType, units + setpoint + event + "[4]", eventUnit, 61},
        {Kavikc, eventType, units + setpoint + event + "[8]", eventUnit, kIncomplete},
        {Tarn, eventType, setpoint, eventUnit, 39},
        {Ulme, eventType, units + setpoint + event + "[0]", eventUnit, 75},
        {Tarn, "wnc40044_PressureUnitCode", "", "byVarCode", 9},
        {Ulme, "wnc40044_PressureUnitCode", "", "byVarCode", 53},
        {Sorn, "sfp40209_PrimaryVariableAt20mA", units + "[sfp40211_PrimaryVariableAt4mA][0]", "byPVRngValUnitsCode",
         75},
        {Tarn, "sfp40225_FrequencyOutputFlowrate",
         units + "[sfp40223_FrequencyOutputFrequency][1]\n[wnc40014_FreqPulseOutputVariableCode][2]",
         "byFlowRateFactorUnitsCode", 61},
        {Kavikc, "sfp41159_FlowRateSwitchSetpoint",
         units + "[wnc40014_FreqPulseOutputVariableCode][5]\n[wnc41161_FlowRateSwitchProcessVariable][0]",
         "byFlowSwitchUnitsCode", 75},
        {Fjorda, "sfp41159_FlowRateSwitchSetpoint", units + "[wnc41161_FlowRateSwitchProcessVariable][26]",
         "byFlowSwitchUnitsCode", 75},
        {Quilla, "wnc41197_FrequencyOutputPolarity",
         gasUnit + "[wnc40014_FreqPulseOutputVariableCode][62]\n[wnc41108_FrequencyOutputScalingMethod][0]\n"
                   "[sfp40223_FrequencyOutputFrequency][1]\n[sfp40225_FrequencyOutputFlowrate][1]\n"
                   "[sfp41101_FrequencyOutputPulsesPerUnit][1]\n[sfp41103_FrequencyOutputUnitsPerPulse][1]",
         "byFlowRateFactorUnitsCode", 121},
        {Fjorda, "wnc41146_PolledVariableCode2",
         "[wnc40302_PollingControlCode1][1]\n[wnc41144_PollingControlCode2][2]\n[str40298_PollingTag1_Str8][A]\n"
         "[wnc41145_PolledVariableCode1][53]\n[str41140_PollingTag2_Str8][B]",
         "byPollingControlCode2", 1},
        {Sorn, "wnc40039_StdOrSpclMassFlowRateUnitCode", "", "", kIncomplete},
        {Kavikc, "wnc40017_FlowDirectionCode", "", "byCustTransTotalizerResetOption", kLeftOut},
        {Kavikc, "wnc40017_FlowDirectionCode", "[wnc42619_TotalizerResetOptionCode_CT][256]", "", kBadValue},
        {Pike, "wnc41359_PPILanguageSelectCode", "[wnc41117_DisplayProcessVariable1][5]", "byProcessVariableCode", 5},
        {Pike, "wnc41359_PPILanguageSelectCode", "", "byProcessVariableCode", kLeftOut},
        {Pike, "wnc41364_DisplayProcessVariable18", "", "wUpdatePeriod", kLeftOut},
        {Kavikc, "wnc41164_100HzUpdateRateVariableAssignment", "[ns40366_DSPBasicCalcUpdateRate][50]", "", kBadValue},
        {Brent, "wnc41167_OutputChannelBTypeAssignment",
         "[wnc41166_OutputChannelATypeAssignment][0]\n[wnc41168_OutputChannelCTypeAssignment][1]\n"
         "[wnc41173_ChannelAPower][0]",  // from a Kavikc
         "byPowerSourceCodeA", kLeftOut},
    };
    for (const auto& c : cases) {
        const Model& model = *modelOf(c.type);
        // The revision is 70 for every model here, and value() throws if a line has no
        // translation. The line's own value is "1" throughout, because only the fields around it
        // are under test.
        const HartRequest request = BuildHartRequest(FindTranslation(c.line, {model, 70}).value(),
                                                     {FromUtf8(c.line), L"1"}, FileOf(c.file), model, false);
        // Starts from the outcome of the request; if the field is among the values, its number
        // replaces that. A complete request without the field therefore ends as kLeftOut.
        int found = request.result == HartRequest::Complete     ? kLeftOut
                    : request.result == HartRequest::Incomplete ? kIncomplete
                                                                : kBadValue;
        for (const auto& v : request.values)
            if (v.field == c.field) found = v.value.lVal;
        EXPECT_EQ(found, c.expected) << model.name << " " << c.line << " " << c.file;
    }
}

TEST(TransferFilter, WhatIsSavedAndWhatIsSent) {
    // The order matters: the numbers 0, 1 and 2 are compared with the count of directions in which
    // a setting is included.
    enum Outcome { Never, SavedOnly, Both };
    const auto of = [](int type) { return ItemFilter{*modelOf(type)}; };
    // Changes one member of a copy, chosen by a pointer to member, so that a case shows just what
    // makes it differ from a plain filter of that model.
    const auto with = [&](int type, auto member, auto value) {
        ItemFilter filter = of(type);
        filter.*member = value;
        return filter;
    };
    using F = ItemFilter;
    // Several cases come in pairs on either side of a limit: Tarn gains
    // wnc40302_PollingControlCode1 from revision 29 to 30, and Pike loses
    // b00087_EnableAutoFreqTargetBasedOnK1 from core revision 21 to 22. Others show one member,
    // such as the option board or the scaling, turning the answer.
    const struct {
        ItemFilter filter;
        const char* name;
        Outcome outcome;
    } cases[] = {
        {with(Tarn, &F::revision, 29), "wnc40302_PollingControlCode1", Never},
        {with(Tarn, &F::revision, 30), "wnc40302_PollingControlCode1", Both},
        {with(Tarn, &F::revision, 29), "wnc40124_DigitalCommFaultActionCode", Both},
        {with(Tarn, &F::revision, 30), "wnc40124_DigitalCommFaultActionCode", SavedOnly},
        {of(Tarn), "wnc40015_QuaternaryVariableCodeHART", Never},
        {with(Tarn, &F::isHart, true), "wnc40015_QuaternaryVariableCodeHART", Both},
        {of(Kavikc), "w40313_ModbusSlaveAddress", Never},
        {with(Kavikc, &F::optionBoard, 5), "w40313_ModbusSlaveAddress", SavedOnly},
        {with(Kavikc, &F::optionBoard, 5), "w42622_BacklightIntensity", Never},
        {with(Brent, &F::options, TransferOptions{.trim = true}), "sfp41193_MAO2TrimConstant_4mA", Both},
        {with(Fjorda, &F::isHart, true), "wnc41144_PollingControlCode2", SavedOnly},
        {of(Fjorda), "wnc41144_PollingControlCode2", Both},
        {of(Brent), "wnc40351_API2540CTLTableType", SavedOnly},
        {with(Brent, &F::hasApi, true), "wnc40351_API2540CTLTableType", Both},
        {with(Kavika, &F::hasApi, true), "sfp40323_APIThermalExpansionCoeff", Both},
        {with(Kavika, &F::coreType, Nickel), "sfp40461_GSVFlowCutOff", Both},
        {with(Kavika, &F::coreType, Nickel), "b00079_EnableCopperRTD", SavedOnly},
        {with(Pike, &F::coreRevision, 21), "b00087_EnableAutoFreqTargetBasedOnK1", Both},
        {with(Pike, &F::coreRevision, 21), "b00087_EnableExternTempForModulusComp", Never},
        {with(Pike, &F::coreRevision, 22), "b00087_EnableAutoFreqTargetBasedOnK1", Never},
        {of(Pike), "sfp41453_FrequencyInputPulsesPerUnit", SavedOnly},
        {with(Pike, &F::input, F::PulsesPerUnit), "sfp41453_FrequencyInputPulsesPerUnit", Both},
        {with(Pike, &F::input, F::PulsesPerUnit), "sfp41455_FrequencyInputUnitsPerPulse", SavedOnly},
    };
    for (const auto& c : cases) {
        // The case's own filter keeps the direction it was made with and stands for sending; only
        // the copy is turned to loading. Each answer adds 0 or 1, so a setting that is included
        // both ways gives 2, which is Both.
        ItemFilter load = c.filter;
        load.direction = Direction::Load;
        EXPECT_EQ(load.IsItemIncluded(c.name) + c.filter.IsItemIncluded(c.name), c.outcome) << c.name;
    }
}
