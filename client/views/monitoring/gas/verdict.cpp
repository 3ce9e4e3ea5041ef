/*
 * Grades how far gas disturbs a meter from one set of readings and writes the matching texts.
 * JudgeGas works out the density drop, has LevelOf pick a level with it, then builds the severity
 * and the advice line by line. The user's inputs may be missing: without a liquid density the drop
 * counts as 0, and the lines built on a missing value are left out. Nothing is kept between calls.
 */
#include "client/views/monitoring/gas/verdict.h"
#include "client/texts/clienttexts.h"
#include "shared/qortools/numbers.h"

namespace {
// Indexed by GasVerdict::Level, so the order must stay that of the enum.
const ClientText kLevels[] = {ClientText(L"SINGLE PHASE FLOW"), ClientText(L"MINOR PROCESS DISTURBANCE"),
                              ClientText(L"SIGNIFICANT PROCESS DISTURBANCE"),
                              ClientText(L"SEVERE PROCESS DISTURBANCE")};
const ClientText IDS_FRACTION(L"The rough gas volume fraction in your process is %1%% to %2%%.");
const ClientText IDS_FRACTION_ABOVE(L"The rough gas volume fraction in your process is in excess of %1%%.");
const ClientText IDS_ELIMINATE_GAS(
    L"Try increasing pressure without decreasing flow rate to eliminate gas from process.");
const ClientText IDS_MIX(
    L"For high accuracy with gas present, the fluid must be well mixed. Try increasing the degree of mixing directly "
    L"upstream of the meter.");
const ClientText IDS_REDUCE_GAS(L"Try increasing pressure without decreasing flow rate to reduce gas volume fraction.");
const ClientText IDS_RAISE_FLOW(
    L"For high accuracy with gas present, flow rate must be high. Try increasing flow rate to at least %1 lb/min.");
const ClientText IDS_NOT_FUNCTIONING(L"Meter not functioning correctly. Reduce gas volume fraction.");
const ClientText IDS_STATIC_PRESSURE(
    L"The minimum static pressure in the meter is about %1 psig. Be sure that the vapor pressure of your fluid at %2C "
    L"is less than %1 psig to avoid flashing.");
const ClientText IDS_FLASHING(
    L"Flashing is expected. Increase line pressure or decrease temperature to eliminate gas from process.");

CString Tenths(double value) { return QorUtility::FormatDouble(value, 1, true); }
void AddLine(CString& text, DWORD id, std::initializer_list<CString> values = {}) {
    // The line break goes in front, so an empty text gets no blank first line.
    text += (text.empty() ? L"" : L"\n") + FillText(LoadString(id), values);
}

/// Per cent by which the density is below the liquid's; 0 when that isn't known.
double DensityDrop(const GasReadings& r, const GasInputs& in) {
    // A missing, zero or negative liquid density ends in 0 instead of a division. Measuring 0.9
    // against 1.0 gives 10; a density above the liquid's gives a negative drop.
    const double liquid = in.liquidDensity.value_or(0);
    return liquid > 0 ? (liquid - double(r.density)) / liquid * 100 : 0;
}
// The order matters: at 5 lb/min or less the density drop isn't looked at, so a drop of 30 is
// still Significant there.
GasVerdict::Level LevelOf(const GasReadings& r, double densityDrop) {
    if (r.driveGain <= 12.875f) return GasVerdict::SinglePhase;
    if (r.massFlow <= 5) return GasVerdict::Significant;
    if (densityDrop >= 20) return GasVerdict::Severe;
    if (double(r.driveGain) < 99.99) return GasVerdict::Minor;
    return double(r.leftPickoff) > 0.07 ? GasVerdict::Significant : GasVerdict::Severe;
}
/// In psig: the line's, less the meter's loss and what the liquid's speed in the tubes takes.
std::optional<double> MinimumStaticPressure(const GasReadings& r, const GasInputs& in) {
    // Missing density or diameter is treated like zero, as both end up in divisors.
    if (!in.linePressure || !in.pressureDrop || in.liquidDensity.value_or(0) <= 0 || in.diameter.value_or(0) <= 0)
        return {};
    constexpr double kKgPerSecond = 0.0075599, kMetre = 0.0254, kPascal = 6894.757, kTubeArea = 0.00012062;
    const double density = double(*in.liquidDensity) * 1000, diameter = double(*in.diameter) * kMetre;
    const double volumeFlow = double(r.massFlow) * kKgPerSecond / density;
    // The diameter is a double, so 22 / 7 isn't cut to 3. For example, 60 lb/min at 1 g/cm3 in a 1
    // inch line runs at about 0.89 m/s there and 3.76 m/s in the tubes, which takes about 0.97
    // psi.
    const double inLine = volumeFlow / (diameter * diameter * 22 / 7 / 4), inTube = volumeFlow / kTubeArea;
    return (inLine * inLine - inTube * inTube) * density / 2 / kPascal + double(*in.linePressure - *in.pressureDrop);
}
}  // namespace

GasVerdict JudgeGas(const GasReadings& r, const GasInputs& in) {
    const double drop = DensityDrop(r, in);
    const GasVerdict::Level level = LevelOf(r, drop);
    GasVerdict v{level, LoadString(kLevels[level]), {}};
    if (level == GasVerdict::SinglePhase) return v;

    // A drop of 10 reads as 5 to 12.5 per cent; at Severe, a drop of 24 reads as above 18.
    if (drop > 0 && r.tubeFrequency < 200) {
        if (level == GasVerdict::Severe)
            AddLine(v.severity, IDS_FRACTION_ABOVE, {Tenths(drop * 0.75)});
        else
            AddLine(v.severity, IDS_FRACTION, {Tenths(drop * 0.5), Tenths(drop * 1.25)});
    }
    if (level == GasVerdict::Minor)
        AddLine(v.advice, IDS_ELIMINATE_GAS);
    else {
        AddLine(v.advice, IDS_MIX);
        AddLine(v.advice, IDS_REDUCE_GAS);
        if (r.massFlow < 37.5f) AddLine(v.advice, IDS_RAISE_FLOW, {L"63"});
    }
    if (level == GasVerdict::Severe && r.leftPickoff < 0.03f) AddLine(v.advice, IDS_NOT_FUNCTIONING);
    // Tests that a pressure could be worked out, not its value: a result of 0 or below is reported
    // too.
    if (const auto pressure = MinimumStaticPressure(r, in)) {
        AddLine(v.advice, IDS_STATIC_PRESSURE, {Tenths(*pressure), Tenths(double(r.temperature))});
        if (in.vaporPressure && *pressure < double(*in.vaporPressure)) AddLine(v.advice, IDS_FLASHING);
    }
    return v;
}
