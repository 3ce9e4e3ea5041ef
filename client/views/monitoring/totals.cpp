/*
 * Decides whether volume is shown as gas, and supplies the headings and units of totals.
 */
#include "client/views/monitoring/totals.h"
#include "client/device/connection/transmitter.h"
#include "platform/base/resource.h"

bool HasGasVolume(const QorTransmitter& t) { return t.IsLaterGeneration() && t.Has(Option::GSV); }
// API or enhanced density rules it out even where the transmitter has gas volume.
bool ShowsGasVolume(const QorTransmitter& t) {
    return HasGasVolume(t) && !t.Has(Option::API) && !t.Has(Option::EnhancedDensity);
}
static const wchar_t* FindText(const DialogTemplate& dialog, int control) {
    // The first control with this id wins. Null makes ShowTotalLabel leave the screen as it is.
    for (const Line& line : dialog.GetLines())
        for (const Control& c : line.cells)
            if (c.id == control) return c.text;
    return nullptr;
}
void ShowTotalLabel(CDialog& screen, int control, int variable) {
    const auto t = Session().GetTransmitter();
    const DialogTemplate& dialog = screen.GetTemplate();
    const wchar_t* english = FindText(dialog, control);
    if (!t || !english) return;
    const auto own = t->GetTotalizerLabels().find(variable);
    const CString text =
        own != t->GetTotalizerLabels().end() ? own->second : LoadDialogText(dialog.id, control, english);
    if (screen.GetDlgItemText(control) != text) screen.SetDlgItemText(control, text);
}
// Without a slash find gives npos and the whole text stays: "kg" remains "kg".
CString TotalUnitOf(const CString& flowUnit) { return flowUnit.substr(0, flowUnit.find(L'/')); }
