/*
 * Trims the two milliamp outputs at 4 and 20 mA. The level measured by the user goes through
 * SendLevel to one command for the zero and another for the gain, while the base shows the present
 * current and can fix the output.
 */
#include "client/hart/calibration/outputs/milliampgroup.h"

// `Output == 2` becomes ByNumber: a measured 4.02 goes out as {4.02} for output 1, but as {2,
// unit, 4.02} for output 2.
template <class Kind, int Output, class TrimZero, class TrimGain>
class HartQorGroupTrimHelper : public HartMilliampGroup<Kind, Output, Output == 2> {
public:
    HartQorGroupTrimHelper() {
        this->BindCurrent();
        this->whole(m_zero);
        this->whole(m_gain);
    }
    DWORD Trim4mA(float measured) override { return this->SendLevel(m_zero, measured); }
    DWORD Trim20mA(float measured) override { return this->SendLevel(m_gain, measured); }

private:
    TrimZero m_zero{*this};
    TrimGain m_gain{*this};
};
class HartQorGroupTrimMa1
    : public HartQorGroupTrimHelper<TrimMa1Group, 1, C045_TrimPVCurrentDACZero, C046_TrimPVCurrentDACGain> {};
class HartQorGroupTrimMa2
    : public HartQorGroupTrimHelper<TrimMa2Group, 2, C067_TrimAnalogOutZero, C068_TrimAnalogOutGain> {};

static const OfferGroups<HartQorGroupTrimMa1, HartQorGroupTrimMa2> offered;
