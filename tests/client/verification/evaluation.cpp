// The arithmetic, the charts and the reports, without a window.
#include "catalogue/units.h"
#include "client/verification/evaluation/charts.h"
#include "client/verification/evaluation/comparison.h"
#include "client/verification/evaluation/density.h"
#include "client/verification/reports/generator.h"
#include "client/verification/reports/reportgrid.h"
#include "client/verification/reports/templates.h"
#include "tests/client/connectedtest.h"
#include <algorithm>
#include <cmath>
#include <gmock/gmock.h>

namespace {
using enum Verdict;
constexpr LONG kGramsPerCm3 = 91, kKgPerM3 = 92, kDegreesApi = 104, kCelsius = 32, kFahrenheit = 33,
               kGramsPerSecond = 70;
constexpr LONG kDensityUnits[] = {90, 91, 92, 93, 94, 95, 96, 97, 98, 99, kDegreesApi};

/// Tests of water that read so many kg/m3 too much, oldest first; the first three are the reference.
std::vector<KnownDensityTest> History(const std::vector<float>& errors, LONG unit = kKgPerM3) {
    std::vector<KnownDensityTest> tests;
    for (float error : errors) {
        KnownDensityTest test;
        test.density = {FromKgPerM3(998 + error, unit), unit};
        test.dfpExpectedDensity = FromKgPerM3(998, unit);
        test.dfpUncertaintyLimit = 0.3f;
        test.bSPCRef = tests.size() < 3;
        tests.insert(tests.begin(), test);
    }
    return tests;
}

// For the tests that need an open device; the plain TESTs get by without one.
class Evaluation : public ConnectedTest {
    void SetUp() override {
        ConnectedTest::SetUp();
        Open(DeviceType::Kavikc, 50, false);
    }
};

TEST_F(Evaluation, TheChartOfVariablesNamesASpecialUnitAsTheUserDid) {
    Collection::Sample sample{};
    // The code kSpecialUnit names no unit by itself, so the label has to take the text that came
    // with the sample.
    sample.massFlow = {250, kSpecialUnit, 0, L"sacks/h"};
    sample.density = {1, kGramsPerCm3};
    sample.temperature = {20, kCelsius};
    Collection samples;
    ASSERT_TRUE(samples.Add(sample, 100));
    EXPECT_EQ(ProcessVariablesChart(samples, {}).series[0].label, L"Mass Flow , sacks/h");
}

TEST(Densities, OfWaterAndAir) {
    // The expected values are those of water at whole degrees: 4.4 counts as 4, 4.6 as 5 and 9.9
    // as 10. Temperatures outside 0 to 100 are held at the nearer end.
    const std::pair<float, float> water[] = {{-1, 999.868f}, {4.4f, 1000},   {4.6f, 999.992f}, {9.9f, 999.728f},
                                             {20, 998.162f}, {60, 983.201f}, {80, 971.750f},   {101, 958.384f}};
    for (const auto& [celsius, density] : water) EXPECT_NEAR(WaterDensity(celsius), density, 0.0006) << celsius;
    EXPECT_NEAR(AirDensity(0), 1.2879, 0.00005);
    EXPECT_FLOAT_EQ(AirDensity(20), 1.2f);
    EXPECT_NEAR(FromKgPerM3(998.162f, 98), 0.0360609, 1e-7);
    // The band reaches 5 kg/m3 to both sides, which would put the lower limit for air at -3.8; it
    // stops at 0.
    EXPECT_EQ(LimitsAround(1.2f, kKgPerM3, 0.3f).lower, 0);
}

TEST_F(Evaluation, VerdictsAndLimitsAreTheSameInEveryUnit) {
    for (LONG unit : kDensityUnits) {
        SCOPED_TRACE(unit);
        auto tests = History({0.5, 1.5, -0.5, 4.0}, unit);
        // The oldest test is replaced by the same reading in g/cm3. One history then mixes units,
        // and each test has to be converted by its own.
        tests.back() = History({0.5}, kGramsPerCm3)[0];
        const DensityErrors errors = Evaluate(tests, SpcReference::Keep);
        EXPECT_EQ(errors.byLimit, Passed);
        // The reference 0.5, 1.5, -0.5 has the mean 0.5 and the standard deviation 1. An error of
        // 4.0 lies 3.5 from that mean: within the limit of 5, but beyond three deviations. Four
        // tests are too few for the last two rules. Below, 6.0 lies 5.5 away and breaks the limit
        // too.
        EXPECT_EQ(errors.rules, (std::array{Violated, Passed, NotEvaluated, NotEvaluated}));
        EXPECT_EQ(errors.spc, Violated);
        EXPECT_EQ(Evaluate(History({0.5, 1.5, -0.5, 6.0}, unit), SpcReference::Keep).byLimit, Violated);

        // In degrees API a larger number means a lighter fluid. The limits are ordered as numbers,
        // so they change places when converted to kg/m3, hence the std::abs.
        const auto [lower, upper] = LimitsAround(tests[0].dfpExpectedDensity, unit, 0.3f);
        EXPECT_LT(lower, upper);
        EXPECT_NEAR(std::abs(ToKgPerM3(upper, unit) - ToKgPerM3(lower, unit)), 10, 0.01);
        const Chart chart = DensityErrorsChart(errors, tests[0]);
        EXPECT_NEAR(chart.levels.front().y / (upper - lower), 0.5, 0.01);
        // The chart draws errors relative to the reference mean with the newest last: 4.0 - 0.5 =
        // 3.5, against a limit of 5.
        EXPECT_NEAR(std::abs(chart.series[0].points.back().y) / chart.levels.front().y, 3.5 / 5, 0.01);
    }
}

// Rule 0 is broken by one test beyond three deviations, rule 1 by two of three beyond two, rule 2
// by four of five beyond one, and rule 3 by eight in a row off the mean; in the last three they
// must lie on the same side. In the case for rule 3 the -1 of the reference is the first of the
// eight, and a single 0 breaks the row because it lies on the mean itself.
TEST(Spc, EachRuleHasItsBorder) {
    const struct {
        std::size_t rule;
        std::vector<float> inside, outside;  // after 0, 1, -1: the mean is 0, the standard deviation 1
    } cases[] = {
        {0, {2.99f}, {3.01f}},
        {0, {-2.99f}, {-3.01f}},
        {1, {2.01f, 0, 1.99f}, {2.01f, 0, 2.01f}},
        {1, {-2.01f, 2.01f, 0, 0, 2.01f}, {0, -2.01f, -2.01f}},
        {2, {1.01f, 1.01f, 0, 1.01f, 0.99f}, {1.01f, 1.01f, 0, 1.01f, 1.01f}},
        {3, {-.1f, -.1f, -.1f, -.1f, -.1f, -.1f, 0, -.1f}, {-.1f, -.1f, -.1f, -.1f, -.1f, -.1f, -.1f}},
    };
    for (const auto& c : cases)
        for (auto [errors, verdict] : {std::pair(c.inside, Passed), std::pair(c.outside, Violated)}) {
            // The reference goes in front, so History marks exactly these three and the case's own
            // values don't move the mean.
            errors.insert(errors.begin(), {0, 1, -1});
            EXPECT_EQ(Evaluate(History(errors), SpcReference::Keep).rules[c.rule], verdict)
                << testing::PrintToString(errors);
        }
    // Ten equal errors have a deviation of 0, and a test that lies on the mean must not count as
    // beyond it.
    EXPECT_EQ(Evaluate(History(std::vector(10, 0.7f)), SpcReference::Keep).spc, Passed);
    // LastN takes 3, 4 and 5 as the reference, whose mean is 4, and passes over the marks on the
    // three zeros.
    EXPECT_EQ(Evaluate(History({0, 0, 0, 3, 4, 5}), SpcReference::LastN).mean, 4);
}

TEST_F(Evaluation, WhatWasNotEvaluatedDoesNotPass) {
    const auto verdicts = [](const std::vector<KnownDensityTest>& tests) {
        // Row 11 of the grid holds the verdict on the limit in column 34 and the one on the SPC
        // rules in column 35.
        const Grid grid = LayOutReport(MakeReport(tests[0], Evaluate(tests, SpcReference::Keep), {}, Medium::Grid), {});
        return grid.Text(11, 34) + L", " + grid.Text(11, 35);
    };
    // A single test is its own reference. Its error of 50 is also the mean, so it lies 0 away from
    // it and passes, and there is no history for the rules.
    EXPECT_EQ(verdicts(History({50})), L"PASS, NOT APPLICABLE");
    EXPECT_EQ(verdicts(History({0, 1, 2, kUnknown})), L"UNKNOWN, UNKNOWN");
    auto withoutReference = History({0, 1, 2, 9});
    for (auto& test : withoutReference) test.bSPCRef = false;
    // With no reference marked, the limit can still be judged, and 9 exceeds 5; the rules have no
    // mean or deviation to go by.
    EXPECT_EQ(verdicts(withoutReference), L"FAIL, UNKNOWN");
}

TEST(Collections, FindWhatDoesNotKeepStill) {
    // The other variables stay the same throughout, so the finding can name only the one that the
    // case changes.
    const Conditions still{{100, kGramsPerSecond}, {}, {998, kKgPerM3}, {68, kFahrenheit}, {}};
    const struct {
        Reading Conditions::*variable;
        Reading first;
        float stable, unstable;
        const wchar_t* finding;
    } cases[] = {{&Conditions::massFlow, {100, kGramsPerSecond}, 109, 112, L"- Mass Flow\r\n"},
                 {&Conditions::massFlow, {1, kGramsPerSecond}, 9, 12, L"- Mass Flow\r\n"},  // next to no flow
                 {&Conditions::massFlow, {-100, kGramsPerSecond}, -109, -112, L"- Mass Flow\r\n"},
                 {&Conditions::density, {998, kKgPerM3}, 1002, 1004, L"- Density\r\n"},
                 {&Conditions::density, {10, kDegreesApi}, 10.6f, 10.8f, L"- Density\r\n"},
                 {&Conditions::temperature, {68, kFahrenheit}, 69.5f, 70, L"- Temperature\r\n"}};
    // The pairs lie on either side of each border. Density may move by 4 kg/m3 but not by 6; from
    // 10 degrees API, 10.6 is about 4.2 kg/m3 away and 10.8 about 5.6. A rise of 1.5 degrees
    // Fahrenheit is 0.8 Celsius and passes, 2 is 1.1 and doesn't. A flow of 1 may rise to 9, so
    // the border isn't simply a share of the flow.
    for (const auto& c : cases) {
        Collection collection;
        // The third round has no change at all and follows the unstable one, so it fails if
        // Restart keeps something of the round before.
        for (float second : {c.stable, c.unstable, c.first.value}) {
            Collection::Sample sample{still, {}};
            collection.Restart();
            sample.*c.variable = c.first;
            collection.Add(sample, 60);
            (sample.*c.variable).value = second;
            collection.Add(sample, 60);
            EXPECT_EQ(collection.StabilityText(), second == c.unstable ? c.finding : L"") << second;
        }
    }
}

TEST(Collections, TakeOnlyValidSamples) {
    Collection collection;
    const auto add = [&](Reading density, float celsius) {
        return collection.Add({{{}, {}, density, {celsius, kCelsius}, {}}, {}}, 1);
    };
    EXPECT_TRUE(add({997, kKgPerM3}, 20) && add({998, kKgPerM3}, 20) && add({999, kKgPerM3}, 20));
    // The || goes on only while samples are refused, so all three are tried: an unknown density,
    // an unknown temperature, and a density in another unit than the samples already taken.
    EXPECT_FALSE(add({kUnknown, kKgPerM3}, 20) || add({998, kKgPerM3}, kUnknown) || add({0.998f, kGramsPerCm3}, 20));
    EXPECT_EQ(collection.Means().density.value, 998);
    // 997, 998 and 999 deviate by 1 when the squares are divided by n - 1. A refused sample that
    // still counted would move this or the mean.
    EXPECT_EQ(collection.Means().density.deviation, 1);
}

TEST(Comparisons, ListWhatDiffersAsFarAsTheModelHasIt) {
    KnownDensityTest before, now;
    now.dfpK1 = 12500;
    now.dfpMassFactor = now.dfpCurrentZero = 1;
    const Comparison full = CompareWithPreviousTest(now, before, {DeviceType::Kavikc, true});
    EXPECT_THAT(full.configurationDetails,
                testing::EndsWith(
                    L"\r\n-Mass Factor  (Current test value is: 1.000000 , Previous test value is: 0.000000 )\r\n"
                    L"-K1  (Current test value is: 12500.000000 µSec, Previous test value is: 0.000000 µSec)\r\n"));
    EXPECT_EQ(std::ranges::count(full.zeroDetails, L'\n'), 3);
    now.dfpK1 = 0;
    // Mass factor and current zero still differ, 1 against 0, but this model has neither, so they
    // don't count as changes.
    const Comparison oldest = CompareWithPreviousTest(now, before, {DeviceType::Wend});
    EXPECT_FALSE(oldest.configurationChanged || oldest.zeroChanged);
    EXPECT_EQ(oldest.zeroDetails, L"- Previous test Current Zero is: 0.000000 µSec\r\n");
}

TEST(Comparisons, KnowNothingOfWhatIsMissing) {
    KnownDensityTest before, now;
    now.dfpK1 = kUnknown;
    // An unknown K1 against a known one is a gap and not a change; the zeros are complete and have
    // no gap.
    const Comparison gap = CompareWithPreviousTest(now, before, {DeviceType::Kavikc});
    EXPECT_TRUE(gap.configurationHasGaps && !gap.configurationChanged && !gap.zeroHasGaps);
}

TEST(Trends, ShowTheLimitAndLeaveOutWhatWasNotRead) {
    std::vector<StructuralIntegrityTest> tests(2);
    tests[0].dfpUncertaintyLimit = 4;
    tests[1].dataSets[DataSet::FactoryAir].values.fill(90);
    tests[1].dataSets[DataSet::FactoryWater].values.fill(110);
    tests[1].dataSets[DataSet::CurrentMean].values.fill(101);
    // Factory values of 90 in air and 110 in water average 100, so a current 101 is 1 percent off.
    // The limit of 4 therefore sets the axis, with a twentieth to spare: 4 * 1.05 = 4.2.
    EXPECT_DOUBLE_EQ(StiffnessChart(tests).RangeOfY(0).low, -4.2);
    tests[1].dataSets[DataSet::CurrentMean].values[DataSet::StiffnessRPO] = 94;
    const Chart chart = StiffnessChart(tests);
    // 94 is 6 percent too low and now exceeds the limit. The upper end grows as well, to 6 * 1.05
    // = 6.3, so the axis stays symmetric.
    EXPECT_NEAR(chart.RangeOfY(0).high, 6.3, 1e-4);
    // Points run oldest first, so tests[1] comes before tests[0]. The latter has no data and
    // leaves a NaN, which draws nothing where a 0 would look like a perfect result.
    EXPECT_NEAR(chart.series[0].points[0].y, 1, 1e-4);
    EXPECT_TRUE(std::isnan(chart.series[0].points[1].y));
}

TEST(Templates, AreFilled) {
    // Tabs are dropped, even inside a placeholder, and lines end in a plain \n. A brace and a
    // percent sign that are parted by a line end don't open a placeholder and stay as text.
    const std::pair<const char*, const char*> cases[] = {{"\t<b>{%A%}</b>\r\n", "<b>A\xC3\x9F</b>\n"},
                                                         {"p{ 5% %} }", "p{ 5% %} }\n"},
                                                         {"{{%A%}{%\tA%}%",
                                                          "{A\xC3\x9F"
                                                          "A\xC3\x9F%\n"},
                                                         {"{\r\n%A%}", "{\n%A%}\n"},
                                                         {"a{%Lacking%}b\n", "ab\n"}};
    ReportValueMap values{{"A", L"Aß"}};
    for (const auto& [html, filled] : cases) EXPECT_EQ(ReportGenerator::FillTemplate(html, values), filled);
    // An unknown key is filled with nothing but added to the map; the next test uses this to list
    // the placeholders of a template.
    EXPECT_TRUE(values.contains("Lacking"));
}

TEST_F(Evaluation, EveryPlaceholderHasItsKeyAndEveryKeyItsPlace) {
    const MeterKind meter{DeviceType::Kavikc, true};
    for (const TestReport& report : {MakeReport(KnownDensityTest(), {}, meter, Medium::Html),
                                     MakeReport(StructuralIntegrityTest(), meter, Medium::Html)}) {
        ReportValueMap placeholders;
        ReportGenerator::FillTemplate(LoadHtmlTemplate(report.form.htmlTemplate), placeholders);
        ReportValueMap keys = ReportGenerator::ValuesOf(report);
        // Only the keys are compared. Those collected from the template have empty values, so the
        // report's are emptied to match.
        for (auto& [key, value] : keys) value.clear();
        EXPECT_EQ(placeholders, keys);
    }
}

TEST_F(Evaluation, ReportsLeaveOutWhatAModelLacks) {
    KnownDensityTest test = History({0})[0];
    test.massFlow = {2, 24};  // litres per second
    const auto html = [&](int type) { return ReportGenerator::ValuesOf(MakeReport(test, {}, {type}, Medium::Html)); };
    ReportValueMap wend = html(DeviceType::Wend), sorn = html(DeviceType::Sorn), tarn = html(DeviceType::Tarn);
    EXPECT_EQ(wend["MassFlow"] + L" " + wend["MassFlowVal"],
              L"Flow 2.00000 " + UnitName(test.massFlow, {L"VolFlowUnit"}, L"?"));
    EXPECT_FALSE(wend.contains("VolumeFlow") || wend.contains("FactoryZero"));
    for (const char* key :
         {"MassFactorVal", "DensityDampVal", "D2Val", "ExternalPressureVal", "CurrentZeroVal", "ZeroChangedVal"})
        EXPECT_EQ(wend[key], L"Not Available") << key;
    EXPECT_EQ(tarn["VolumeFlow"], L"Volume Flow:") << "the template has no colon there";
    // Browsers show markup inside a page title as text, so the title has to come without it.
    EXPECT_EQ(tarn["PageTitle"].find(L'<'), CString::npos);
    EXPECT_THAT(DensityErrorsChart({}, test).subtitle, testing::HasSubstr(L"Sensor Model: Not Available"));
    EXPECT_EQ(sorn["TranSerialNumVal"] + sorn["ZeroChangedVal"], L"Not AvailableNo");
    // NAN stands where the model has the variable but the test has no value for it, unlike Not
    // Available, where the model lacks it.
    EXPECT_EQ(tarn["ExternalPressure"] + tarn["ExternalPressureVal"], L"PressureNAN");
    EXPECT_EQ(tarn["SpecUncertLimitVal"] + L" " + tarn["UpperDensityLimitVal"], L"0.30% 1003.00000 kg/m3");
}
}  // namespace
