/*
 * Fills Chart objects from verification data and returns them; the drawing is done elsewhere. The
 * chart of process variables runs over time and gives each variable an axis of its own. The other
 * two number the tests from 1 and share one axis, which ScaleAsTrend sizes from the points, so it
 * has to run after the series are filled.
 */
#include "client/verification/evaluation/charts.h"
#include "client/verification/evaluation/density.h"
#include "client/verification/evaluation/meterkind.h"
#include "client/verification/texts.h"
#include <cmath>

namespace {
constexpr COLORREF kRed = 0x0000FF, kGreen = 0x00C400, kPink = 0xFF80FF, kOrange = 0x0080FF, kBlue = 0xFF8000,
                   kDarkBlue = 0x800000, kDarkRed = 0x000080;
// Stands in order from plus 3 to minus 3, since DensityErrorsChart counts down along it. The
// fourth is the average itself.
constexpr const ClientText* kDeviations[] = {&IDS_PLUS_3_STDDEV, &IDS_PLUS_2_STDDEV,  &IDS_PLUS_1_STDDEV,
                                             &IDS_ERROR_AVERAGE, &IDS_MINUS_1_STDDEV, &IDS_MINUS_2_STDDEV,
                                             &IDS_MINUS_3_STDDEV};

CString SensorAndFluid(const TestRecord& t) {
    const CString model = t.txtSensorModel.empty() ? LoadString(IDS_VERIFICATION_NOT_AVAILABLE) : t.txtSensorModel;
    return FillText(LoadString(IDS_KD_CHART_SUBTITLE), {t.txtTestFluid, model, t.txtSensorSerial});
}

/// Tests by their number, around zero, with room for the limit and for every point.
void ScaleAsTrend(Chart& chart, const CString& label, double limit) {
    // fmax passes over a NaN, so an unknown limit or point doesn't spoil the range. With points at
    // 2 and -4 and a limit of 3, top is 4 and the axis runs from -4.2 to 4.2.
    double top = std::fmax(limit, 0);
    for (const Chart::Series& series : chart.series)
        for (const Chart::Point& point : series.points) top = std::fmax(top, std::abs(point.y));
    chart.x.label = LoadString(IDS_TEST_NUMBER);
    chart.xScale = Chart::Scale::Counts;
    chart.y = {{label, Chart::Range{-1.05 * top, 1.05 * top}}};
}

/// In per cent of the factory's.
float NormalizedStiffness(const StructuralIntegrityTest& test, DataSet::Quantity pickOff) {
    const auto of = [&](DataSet::Number set) { return test.dataSets[set].values[pickOff]; };
    const float reference = (of(DataSet::FactoryAir) + of(DataSet::FactoryWater)) / 2;
    if (std::isnan(of(DataSet::CurrentMean))) return kUnknown;
    return reference == 0 ? 0 : (of(DataSet::CurrentMean) / reference - 1) * 100;
}
}  // namespace

Chart ProcessVariablesChart(const Collection& collection, const TestRecord& test) {
    static const struct {
        Reading Conditions::*reading;
        DWORD name, average;
        const wchar_t* units;
        COLORREF color;
    } kVariables[] = {
        {&Conditions::massFlow, IDS_TEST_MASS_FLOW, IDS_MASS_FLOW_AVERAGE, L"MassFlowUnit", kPink},
        {&Conditions::density, IDS_TEST_DENSITY, IDS_DENSITY_AVERAGE, L"DensityUnit", kOrange},
        {&Conditions::temperature, IDS_TEST_TEMPERATURE, IDS_TEMPERATURE_AVERAGE, L"TemperatureUnit", kBlue},
    };
    Chart chart;
    chart.title = LoadString(IDS_VARIABLES_CHART);
    chart.subtitle = SensorAndFluid(test);
    chart.x.label = LoadString(IDS_CHART_TIME);
    chart.xScale = Chart::Scale::Dates;
    for (const auto& variable : kVariables) {
        const Reading mean = collection.Means().*variable.reading;
        // Without a unit name the series is called by the variable alone, with no comma behind it.
        const CString name = LoadString(variable.name), unit = UnitName(mean, {variable.units}, L"");
        Chart::Series series{unit.empty() ? name : name + L" , " + unit, variable.color};
        // Taken before this variable's axis is added, so it is the index that axis will get: 0, 1,
        // then 2. The level of the average uses it too.
        series.axis = chart.y.size();
        for (const Collection::Sample& sample : collection.Samples())
            series.points.push_back({COleDateTime(sample.time).GetDate(), (sample.*variable.reading).value});
        chart.y.push_back({name});
        chart.levels.push_back({LoadString(variable.average), mean.value, variable.color, true, series.axis});
        chart.series.push_back(series);
    }
    return chart;
}

Chart DensityErrorsChart(const DensityErrors& errors, const KnownDensityTest& newest) {
    // Errors are converted at the expected density of the newest test. The scale may be negative:
    // errors and mean then change sign with it, while limit and deviation are widths and take its
    // absolute value.
    const double scale = UnitsPerKgPerM3(newest.dfpExpectedDensity, newest.density.unit);
    const double limit = errors.limit * std::abs(scale), mean = errors.mean * scale;
    const double deviation = errors.deviation * std::abs(scale);
    Chart chart;
    chart.title = LoadString(IDS_DENSITY_CHART);
    chart.subtitle = SensorAndFluid(newest);
    chart.marking = {LoadString(IDS_SPC_REFERENCE_POINT), kGreen};
    auto& points = chart.series.emplace_back(Chart::Series{L"", kDarkBlue}).points;
    // The size is read before the point is added, so numbering starts at 1.
    for (const auto& point : errors.points)
        points.push_back({double(points.size() + 1), point.error * scale, point.isReference});
    chart.levels.push_back({LoadString(IDS_PLUS_SPEC_LIMIT), limit, kRed});
    // With a mean of 0.2 and a deviation of 0.1 the levels run 0.5, 0.4, 0.3, 0.2, 0.1, 0 and
    // -0.1. At times 0 the level is the mean, in green and without the flag that the others set.
    for (int times = 3; const ClientText* name : kDeviations) {
        chart.levels.push_back({LoadString(*name), mean + times * deviation, times ? kPink : kGreen, times != 0});
        --times;
    }
    chart.levels.push_back({LoadString(IDS_MINUS_SPEC_LIMIT), -limit, kRed});
    // The range covers the limit and the points; the levels of the deviations don't widen it.
    ScaleAsTrend(chart, FillText(LoadString(IDS_NORMALIZED_ERROR), {UnitName(newest.density, {L"DensityUnit"})}),
                 limit);
    return chart;
}

Chart StiffnessChart(std::span<const StructuralIntegrityTest> tests) {
    // The newest test gives the subtitle and the limit for the whole chart. front() needs at least
    // one test.
    const StructuralIntegrityTest& newest = tests.front();
    const CString names = LoadString(IDS_STIFFNESS_SERIES);  // each ends with a tab
    // Start of the second name. In "Left\tRight\t" the first tab is at 4, so second is 5; the
    // names are the 4 characters from 0 and the 5 from there.
    const std::size_t second = names.find(L'\t') + 1;
    Chart chart;
    chart.title = LoadString(IDS_STIFFNESS_CHART);
    chart.subtitle = FillText(LoadString(IDS_SI_CHART_SUBTITLE), {newest.txtTransModel, newest.txtTransSerial,
                                                                  newest.txtSensorModel, newest.txtSensorSerial});
    chart.series = {{names.substr(0, second - 1), kDarkBlue, Chart::Symbol::Circle},
                    {names.substr(second, names.find(L'\t', second) - second), kDarkRed, Chart::Symbol::Triangle}};
    double number = 0;
    // Walks backwards so that the oldest test gets number 1. A test without data still uses up its
    // number, which leaves a gap in the line.
    for (auto test = tests.rbegin(); test != tests.rend(); ++test)
        chart.Append(++number, {NormalizedStiffness(*test, DataSet::StiffnessLPO),
                                NormalizedStiffness(*test, DataSet::StiffnessRPO)});
    const double limit = newest.dfpUncertaintyLimit;
    chart.levels = {{LoadString(IDS_UPPER_SPEC_LIMIT), limit, kRed}, {LoadString(IDS_LOWER_SPEC_LIMIT), -limit, kRed}};
    ScaleAsTrend(chart, LoadString(IDS_UNCERTAINTY_AXIS), limit);
    return chart;
}
