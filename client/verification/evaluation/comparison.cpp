/*
 * Finds what changed in the meter between a test and the one before it, and puts it into words.
 * Each CompareWithPreviousTest makes a Comparer, whose constructor handles the fields both methods
 * share, and then adds the fields of its own method. Lines and gaps pile up in the Comparer in the
 * order of the calls, so Result has to come last.
 */
#include "client/verification/evaluation/comparison.h"
#include "client/verification/texts.h"
#include "shared/qortools/numbers.h"
#include <cmath>

namespace {
// An unknown value is shown as a text, others with six decimals in the user's locale.
CString Number(float value) {
    return std::isnan(value) ? LoadString(IDS_VERIFICATION_NAN)
                             : QorUtility::GetLocaleFormatedString(Format(L"%f", value), 6);
}

// Keeps references to the two tests, so both must outlive it.
template <class Test>
class Comparer {
public:
    /// Compares what both methods begin with.
    Comparer(const Test& now, const Test& previous, bool hasFactors) : m_now(now), m_previous(previous) {
        Add(IDS_FLOW_DAMPING, &Test::dfpMassFlowDamping, IDS_SEC);
        // The factor is a text, and an empty one counts as unknown. If one of the two is empty,
        // that is a gap and not a change; if both are, it is neither.
        if (now.txtFlowCal.empty() != previous.txtFlowCal.empty())
            m_hasGaps = true;
        else if (now.txtFlowCal != previous.txtFlowCal)
            m_lines += FillText(LoadString(IDS_TEXT_DIFFERS),
                                {LoadString(IDS_FLOW_CAL_FACTOR), now.txtFlowCal, L"", previous.txtFlowCal, L""});
        if (!hasFactors) return;
        Add(IDS_MASS_FACTOR, &Test::dfpMassFactor);
        Add(IDS_DENSITY_FACTOR, &Test::dfpDensityFactor);
        Add(IDS_VOLUME_FACTOR, &Test::dfpVolFactor);
        Add(IDS_DENSITY_DAMPING, &Test::dfpDensityDamping, IDS_SEC);
    }
    void AddPeriods() {
        Add(IDS_K1, &Test::dfpK1, IDS_MICROSEC);
        Add(IDS_K2, &Test::dfpK2, IDS_MICROSEC);
    }
    void AddDensities() {
        Add(IDS_D1, &Test::dfpD1, IDS_G_PER_CM3);
        Add(IDS_D2, &Test::dfpD2, IDS_G_PER_CM3);
    }
    // 0.5 against 0.8 adds a line. NaN against 0.8 sets the gap flag and adds no line. NaN on both
    // sides does nothing. A unitName of 0 stands for a value without a unit.
    void Add(DWORD name, float Test::*value, DWORD unitName = 0) {
        const CString unit = unitName ? LoadString(unitName) : CString();
        m_hasGaps |= HasGap(value);
        if (Differs(value))
            m_lines += FillText(LoadString(IDS_NUMBER_DIFFERS),
                                {LoadString(name), Number(m_now.*value), unit, Number(m_previous.*value), unit});
    }

    Comparison Result(DWORD introduction, MeterKind meter) const {
        Comparison c;
        c.configurationChanged = !m_lines.empty();
        c.configurationHasGaps = m_hasGaps;
        // A gap in the zero is kept apart from those in the configuration, and is looked for only
        // on a meter that has a zero.
        c.zeroHasGaps = meter.HasZero() && HasGap(&Test::dfpCurrentZero);
        // The introduction is put in front only when there are lines for it to introduce.
        if (c.configurationChanged) c.configurationDetails = LoadString(introduction) + m_lines;
        const auto addZero = [&](DWORD name, float zero) {
            c.zeroDetails +=
                FillText(LoadString(IDS_ZERO_IS), {LoadString(name), Number(zero), LoadString(IDS_MICROSEC)});
        };
        c.zeroChanged = meter.HasZero() && Differs(&Test::dfpCurrentZero);
        if (c.zeroChanged) addZero(IDS_CURRENT_ZERO, m_now.dfpCurrentZero);
        if (meter.hasFactoryZero) addZero(IDS_FACTORY_ZERO, m_now.dfpFactoryZero);
        // Added whether or not the zero changed, so zeroDetails has text even when zeroChanged is
        // false.
        addZero(IDS_PREVIOUS_ZERO, m_previous.dfpCurrentZero);
        return c;
    }

private:
    bool Differs(float Test::*value) const {
        // NaN is unequal to everything, itself included, so both sides are checked; otherwise two
        // unknown values would pass as a change. The comparison is exact, with no tolerance.
        return m_now.*value != m_previous.*value && !std::isnan(m_now.*value) && !std::isnan(m_previous.*value);
    }
    bool HasGap(float Test::*value) const { return std::isnan(m_now.*value) != std::isnan(m_previous.*value); }
    const Test &m_now, &m_previous;
    CString m_lines;
    bool m_hasGaps = false;
};
}  // namespace

Comparison CompareWithPreviousTest(const KnownDensityTest& now, const KnownDensityTest& previous, MeterKind meter) {
    // For a flow-only meter the constructor stops after flow damping and flow calibration, and the
    // densities are left out as well. The periods are compared for every meter.
    Comparer comparer(now, previous, !meter.IsFlowOnly());
    if (!meter.IsFlowOnly()) comparer.AddDensities();
    comparer.AddPeriods();
    return comparer.Result(IDS_KD_CONFIGURATION_CHANGES, meter);
}

Comparison CompareWithPreviousTest(const StructuralIntegrityTest& now, const StructuralIntegrityTest& previous,
                                   MeterKind meter) {
    using Test = StructuralIntegrityTest;
    // Factors and densities are compared here whatever the meter is; it matters only for the zero,
    // in Result.
    Comparer comparer(now, previous, true);
    comparer.AddPeriods();
    comparer.AddDensities();
    comparer.Add(IDS_FD, &Test::dfpFD);
    comparer.Add(IDS_DENSITY_TEMP_COEFFICIENT, &Test::dfpDensityTempCoef);
    comparer.Add(IDS_PRESSURE_FLOW_FACTOR, &Test::dfpPressCompFlowFactor, IDS_PERCENT_PER_PSI);
    comparer.Add(IDS_PRESSURE_DENSITY_FACTOR, &Test::dfpPressCompDensityFactor, IDS_G_PER_CM3_PER_PSI);
    return comparer.Result(IDS_SI_CONFIGURATION_CHANGES, meter);
}
