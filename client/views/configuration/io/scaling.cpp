/*
 * Enables the value rows that belong to the chosen scaling method and words the two pulse labels
 * to suit the unit on show.
 */
#include "client/views/configuration/io/scaling.h"

namespace {
const ClientText IDS_PER_PULSE(10404, L"Per Pulse");
const ClientText IDS_PULSES_PER(10405, L"Pulses Per");

// The values 0, 1 and 2 are compared with the code of the Scaling box, so their order must match
// those codes.
enum Method { ByFactors, ByPulsesPerUnit, ByUnitsPerPulse };
}  // namespace

void ScalingPage::UpdateScaling(int rateFactor) {
    using namespace FrequencyDialog;
    EnableIf(CodeOf(Scaling) == ByFactors, RowsOf({FrequencyFactor, rateFactor}));
    EnableIf(CodeOf(Scaling) == ByPulsesPerUnit, RowsOf({PulsesPerUnit}));
    EnableIf(CodeOf(Scaling) == ByUnitsPerPulse, RowsOf({UnitsPerPulse}));
    // The unit is read from a hidden control of the row. If it holds "g", the labels become
    // "Pulses Per g" and "g Per Pulse".
    SetDlgItemText(PulsesPerUnitLabel, LoadString(IDS_PULSES_PER) + L" " + GetDlgItemText(PulsesUnit));
    SetDlgItemText(UnitsPerPulseLabel, GetDlgItemText(PulseUnit) + L" " + LoadString(IDS_PER_PULSE));
}
