#include "client/views/configuration/io/scaling.h"

namespace {
const ClientText IDS_PER_PULSE(10404, L"Per Pulse");
const ClientText IDS_PULSES_PER(10405, L"Pulses Per");

enum Method { ByFactors, ByPulsesPerUnit, ByUnitsPerPulse };
}  // namespace

void ScalingPage::UpdateScaling(int rateFactor, int unit) {
    using namespace FrequencyDialog;
    EnableIf(CodeOf(Scaling) == ByFactors, RowsOf({FrequencyFactor, rateFactor}));
    EnableIf(CodeOf(Scaling) == ByPulsesPerUnit, RowsOf({PulsesPerUnit}));
    EnableIf(CodeOf(Scaling) == ByUnitsPerPulse, RowsOf({UnitsPerPulse}));
    const CString text = GetDlgItemText(unit), quantity = text.substr(0, text.find(L'/'));
    SetDlgItemText(PulsesPerUnitLabel, LoadString(IDS_PULSES_PER) + L" " + quantity);
    SetDlgItemText(UnitsPerPulseLabel, quantity + L" " + LoadString(IDS_PER_PULSE));
}
