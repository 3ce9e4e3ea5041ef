#include "client/views/monitoring/totals.h"
#include "client/device/connection/transmitter.h"
#include "platform/base/resource.h"

bool HasGasVolume(const QorTransmitter& t) { return t.IsLaterGeneration() && t.Has(Option::GSV); }
bool ShowsGasVolume(const QorTransmitter& t) {
    return HasGasVolume(t) && !t.Has(Option::API) && !t.Has(Option::EnhancedDensity);
}
void ShowTotalLabel(CDialog& screen, const QorTransmitter& t, int control, int variable, const wchar_t* otherwise) {
    const auto& labels = t.GetTotalizerLabels();
    const auto own = labels.find(variable);
    screen.SetDlgItemText(
        control, own != labels.end() ? own->second : LoadDialogText(screen.GetTemplate().id, control, otherwise));
}
void ReadTotalLabels(CWnd& screen, const std::vector<OwnLabel>& labels) {
    const auto t = Session().GetTransmitter();
    if (!t) return;
    t->LoadTotalizerLabels();
    for (const OwnLabel& label : labels)
        if (const auto own = t->GetTotalizerLabels().find(label.variable); own != t->GetTotalizerLabels().end())
            screen.SetDlgItemText(label.control, own->second);
}
CString TotalUnitOf(const CString& flowUnit) { return flowUnit.substr(0, flowUnit.find(L'/')); }
