#include "client/views/configuration/io/scaling.h"

namespace {
enum : DWORD { IDS_PER_PULSE = 10404, IDS_PULSES_PER = 10405 };
constexpr ResourceText kTexts[] = {{IDS_PER_PULSE, L"Per Pulse"}, {IDS_PULSES_PER, L"Pulses Per"}};
const TextTable texts(ClientTexts, kTexts);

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
