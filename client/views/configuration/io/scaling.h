// How a frequency stands for a flow: the rows and the rule that the frequency output and input share.
#pragma once
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/io/frequency.h"

namespace FrequencyDialog {
template <Id rateFactor, Id rateUnit>
inline constexpr Line kFactors[] = {
    Row({FrequencyFactorLabel, L"Freq Factor"}, edit(FrequencyFactor), {FrequencyUnit, L"Hz"}),
    Row({RateFactorLabel, L"Rate Factor"}, edit(rateFactor), {rateUnit, L"Rate Units"}),
};
template <Id rateFactor, Id rateUnit>
inline constexpr Line kScaling[] = {
    Row({1142, L"Scaling Method"}, codes(Scaling, L"FrequencyIOScalingOptions")),
    Use(kFactors<rateFactor, rateUnit>),
    Row({PulsesPerUnitLabel, L"Pulses Per"}, edit(PulsesPerUnit), {PulsesUnit, L"", Hidden}),
    Row({UnitsPerPulseLabel, L"Per Pulse"}, edit(UnitsPerPulse), {PulseUnit, L"", Hidden}),
};
}  // namespace FrequencyDialog

class ScalingPage : public ConfigPage {
protected:
    using ConfigPage::ConfigPage;
    void UpdateScaling(int rateFactor);  ///< enables the values of the chosen method
};
