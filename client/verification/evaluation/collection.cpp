/*
 * Collects samples and judges after each one whether the variables have kept still. Add turns away
 * a sample that doesn't fit, and otherwise stores it and has CheckStability go through all samples
 * so far, with the help of Mean and Extremes. A variable once found unstable stays in m_unstable
 * until a restart, even if later samples calm down.
 */
#include "client/verification/evaluation/collection.h"
#include "client/verification/evaluation/density.h"
#include "client/verification/texts.h"
#include "shared/qortools/conversions.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr float kFlowBand = 0.05f;       // of the mean
constexpr float kLeastFlowRatio = 0.1f;  // g/s to the flow calibration factor; less is as good as no flow
constexpr float kDensitySpread = 5, kTemperatureSpread = 1;  // kg/m3, °C
constexpr Reading Conditions::*kVariables[] = {&Conditions::massFlow, &Conditions::volumeFlow, &Conditions::density,
                                               &Conditions::temperature, &Conditions::pressure};
}  // namespace

bool Collection::Add(const Sample& sample, float flowCalFactor) {
    // The first sample is compared with itself, so its units always pass and set the measure for
    // those that follow.
    const Sample& first = m_samples.empty() ? sample : m_samples.front();
    const auto isInSameUnit = [&](Reading Conditions::*variable) {
        const LONG unit = (sample.*variable).unit, before = (first.*variable).unit;
        // A missing unit on either side counts as a match.
        return unit == before || unit == kNoUnit || before == kNoUnit;
    };
    if (!std::isfinite(ToKgPerM3(sample.density.value, sample.density.unit)) ||
        !std::isfinite(ToCelsius(sample.temperature)) || !std::ranges::all_of(kVariables, isInSameUnit))
        return false;
    m_samples.push_back(sample);
    CheckStability(flowCalFactor);
    return true;
}

Reading Collection::Mean(Reading Conditions::*variable) const {
    if (m_samples.empty()) return {};
    const double count = double(m_samples.size());
    double sum = 0, squares = 0;
    for (const Sample& s : m_samples) sum += (s.*variable).value;
    // The deviation is that of a sample, divided by count - 1: values 1, 2 and 3 have mean 2,
    // squares 2 and deviation 1. For a single sample the divisor is held at 1, which gives 0.
    for (const Sample& s : m_samples) squares += std::pow((s.*variable).value - sum / count, 2);
    const Reading& first = m_samples.front().*variable;
    return {float(sum / count), first.unit, float(std::sqrt(squares / std::max(count - 1, 1.0))), first.special};
}
Conditions Collection::Means() const {
    return {Mean(&Conditions::massFlow), Mean(&Conditions::volumeFlow), Mean(&Conditions::density),
            Mean(&Conditions::temperature), Mean(&Conditions::pressure)};
}

std::pair<Reading, Reading> Collection::Extremes(Reading Conditions::*variable) const {
    // minmax needs at least one sample. CheckStability is called right after one has been added.
    const auto [low, high] = std::ranges::minmax(m_samples, {}, [&](const Sample& s) { return (s.*variable).value; });
    return {low.*variable, high.*variable};
}

void Collection::CheckStability(float flowCalFactor) {
    const auto find = [&](DWORD name, bool unstable) {
        if (unstable && !std::ranges::count(m_unstable, name)) m_unstable.push_back(name);
    };
    Reading flow = Mean(&Conditions::massFlow);
    // Reverse flow is mirrored to positive, so that the band below works for both directions. With
    // a mean of -100, a sample of -94 is 6 away, more than the band of 5.
    const float direction = std::copysign(1.f, flow.value);
    flow.value *= direction;
    float gramsPerSecond = flow.value;
    const bool isComparable = QorUtility::ConvertMass2GPerSec(gramsPerSecond, flow.unit);  // no special unit is
    // Near zero flow the relative band would shrink to almost nothing, so flow isn't judged there.
    // With a factor of 100, 5 g/s is left out and 20 g/s is tested. A unit that can't be converted
    // is tested anyway, since the band is relative.
    const bool flows = flowCalFactor != 0 && (!isComparable || gramsPerSecond / flowCalFactor > kLeastFlowRatio);
    const auto [slow, fast] = Extremes(&Conditions::massFlow);
    find(IDS_TEST_MASS_FLOW, flows && std::max(std::abs(slow.value * direction - flow.value),
                                               std::abs(fast.value * direction - flow.value)) > flow.value * kFlowBand);

    const auto [low, high] = Extremes(&Conditions::density);
    // The absolute value makes it irrelevant whether the conversion keeps the order of the two. A
    // spread of exactly 5 still counts as stable.
    find(IDS_TEST_DENSITY,
         std::abs(ToKgPerM3(high.value, high.unit) - ToKgPerM3(low.value, low.unit)) > kDensitySpread);

    const auto [cold, warm] = Extremes(&Conditions::temperature);
    find(IDS_TEST_TEMPERATURE, ToCelsius(warm) - ToCelsius(cold) > kTemperatureSpread);
}

CString Collection::StabilityText() const {
    CString text;
    for (DWORD name : m_unstable) text += L"- " + LoadString(name) + L"\r\n";
    return text;
}
