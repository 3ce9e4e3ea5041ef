// "Fix Milliamp 1", "Fix Milliamp 2" and "Fix Freq Out": a loop test at a level that the user types.
#include "client/views/calibration/outputs/outputs.h"
#include "client/views/calibration/outputs/outputview.h"
#include "client/views/calibration/rows.h"

namespace {
using namespace FixDialog;
const ClientText IDS_FIX_MILLIAMP1(L"Fix Milliamp 1");
const ClientText IDS_FIX_MILLIAMP2(L"Fix Milliamp 2");
const ClientText IDS_FIX_FREQUENCY(L"Fix Frequency Output");
const ClientText IDS_WOULD_RELEASE(L"The output can't be fixed at 0: that value would release it.");

// The last sentence is kept by OutputView, which has the output released when the window gets
// WM_DESTROY.
constexpr Line kFirst = Paragraph(
    1000, L"Put the control loop in manual. Type a level and fix the output. Closing this window releases it.");
constexpr Control kLevel{1054, L"Fix Output At"}, kPresent{1056, L"Present Output"};
// Shared by the milliamp 1 and milliamp 2 dialogs through Use. The unit needs a control of its
// own: OutputView::Hold reads its text and appends it to the typed level, so that "12" is noted as
// "12 mA".
constexpr Line kMilliamps[] = {kFirst, Row(kLevel, entry(Level), {-1, L"mA"}),
                               Row(kPresent, Value(PresentOutput), {OutputUnit, L"mA"})};
constexpr Line kHertz[] = {kFirst, Row(kLevel, entry(Level), {-1, L"Hz"}),
                           Row(kPresent, Value(PresentOutput), {OutputUnit, L"Hz"})};
constexpr Line kButtons =
    Buttons(button(Fix, L"Fix", Default), button(FixDialog::Unfix, L"Unfix"), button(IDCANCEL, L"Close"));
constexpr Line kFailures[] = {AlarmLight({-1, L"Transmitter Failure"}, TransmitterFailure),
                              AlarmLight({-1, L"Sensor Failure"}, SensorFailure), kButtons};
constexpr Line kUnable =
    Paragraph(-1, L"If either of the following is set, the transmitter is unable to fix the Analog Output");

// FixedLabel and its lamp make a pair, so that OnInitialUpdate can hide both where the group has
// no item for the lamp.
constexpr Line kMa1[] = {Use(kMilliamps), ActivityLight({FixedLabel, L"Primary mA Fixed (A101)"}, Milliamp1Fixed),
                         kButtons};
constexpr Line kMa2[] = {Use(kMilliamps), ActivityLight({FixedLabel, L"Secondary mA Fixed (A114)"}, Milliamp2Fixed),
                         kButtons};
constexpr Line kFrequency[] = {Use(kHertz), ActivityLight({FixedLabel, L"Freq Fixed (A111)"}, FrequencyFixed),
                               kButtons};
constexpr Line kMa1Sorn[] = {Use(kMilliamps), ActivityLight({FixedLabel, L"Primary mA Fixed"}, Milliamp1Fixed),
                             kButtons};
constexpr Line kMa1Tarn[] = {Use(kMilliamps), ActivityLight({FixedLabel, L"Primary mA Fixed"}, Milliamp1Fixed), kUnable,
                             Use(kFailures)};
constexpr Line kMa2Tarn[] = {Use(kMilliamps), ActivityLight({FixedLabel, L"Secondary mA Fixed"}, Milliamp2Fixed),
                             kUnable, Use(kFailures)};
constexpr Line kFrequencyTarn[] = {
    Use(kHertz), ActivityLight({FixedLabel, L"Freq Fixed"}, FrequencyFixed),
    Paragraph(-1, L"If either of the following is set, the transmitter is unable to fix the frequency"),
    Use(kFailures)};
constexpr DialogTemplate kMa1Dialog{1910, L"", kMa1}, kMa2Dialog{1911, L"", kMa2},
    kFrequencyDialog{1912, L"", kFrequency}, kMa1SornDialog{1913, L"", kMa1Sorn}, kMa1TarnDialog{1914, L"", kMa1Tarn},
    kMa2TarnDialog{1915, L"", kMa2Tarn}, kFrequencyTarnDialog{1916, L"", kFrequencyTarn};

// One view for milliamp and frequency outputs alike; they differ in the dialog, the texts and the
// group they are given. A click on Fix checks the level and hands the group's FixOutput to
// OutputView::Hold; releasing comes back through Unfix, whether by the button or on closing.
class FixView : public OutputView {
public:
    FixView(const DialogTemplate& t, DWORD titleId, DWORD nameId, ScreenGroup<> group)
        : OutputView(t, titleId, titleId, nameId, std::move(group)) {}
    // What isn't one of the two buttons goes on to OutputView. That has to stay: it handles Close,
    // and the WM_DESTROY on which the output is released.
    bool OnMessage(MSG& m) override {
        return On(m, this).Clicked(Fix, &FixView::OnFix).Clicked(FixDialog::Unfix, &FixView::OnUnfix) ||
               OutputView::OnMessage(m);
    }

protected:
    // Not called from the button directly. The release operation that OutputView gave to m_output
    // calls it, and reads the present output and the lamps anew afterwards.
    DWORD Unfix() override { return Group().UnfixOutput(); }
    void OnInitialUpdate() override {
        // A dialog without this lamp gives no window from GetDlgItem and is passed over. A lamp
        // without an item would have nothing to show, so it goes together with its label.
        for (const int lamp : {Milliamp1Fixed, FrequencyFixed})  // not every model has a bit for it
            if (GetDlgItem(lamp) && !GetGroup()->FindItemByControl(lamp)) ShowItems({FixedLabel, lamp}, false);
        OutputView::OnInitialUpdate();
    }
    void DoDataExchange(CDataExchange& dx) override {
        const auto t = Session().GetTransmitter();
        if (!dx.m_bSaveAndValidate || !t) return;
        DDX_Number(dx, Level, m_level);
        // Writing the unfix value ends the fix instead of setting a level, so it is refused here,
        // before anything is sent. If the transmitter's value is 0, a typed 0 fails and 0.01
        // passes. The constructor passes the title as context too, which is why m_contextId tells
        // the frequency screen from the milliamp ones.
        if (m_level == (m_contextId == IDS_FIX_FREQUENCY ? t->GetUnfixFrequencyValue() : t->GetUnfixValue()))
            dx.Fail(Level, LoadString(IDS_WOULD_RELEASE));
    }

private:
    // The cast to a reference throws std::bad_cast for a group that doesn't implement IFixMa, so
    // callers needn't test the result.
    IFixMa& Group() const { return dynamic_cast<IFixMa&>(*GetGroup()); }
    // UpdateData runs DoDataExchange, and a refused level ends the matter there. Hold gets the
    // text as typed, for people to read, and the number, for the signs. Its answer isn't needed:
    // failures are already reported, and the screen may have gone by then, so nothing may follow
    // that touches a member.
    void OnFix() {
        if (UpdateData(true)) Hold(GetDlgItemText(Level), m_level, [this] { return Group().FixOutput(m_level); });
    }
    void OnUnfix() { m_output.Release(); }
    float m_level = 0;
};

// Binds a group, a dialog and two texts into a class that can be made without arguments, as
// OfferScreen needs it. The texts are taken by reference, so they must be objects with static
// storage. PageOf is written with FixViewOf:: before it because the base depends on the template's
// parameters.
template <class Group, const DialogTemplate& Template, const ClientText& Title, const ClientText& Name>
struct FixViewOf : PageOf<Group, FixView> {
    FixViewOf() : FixViewOf::PageOf(Template, Title, Name) {}
};
// Each screen is offered under the name in quotes. The three for milliamp 1 share title and output
// name, and differ in group and dialog.
const OfferScreen<FixViewOf<FixMa1OutGroup, kMa1Dialog, IDS_FIX_MILLIAMP1, IDS_MILLIAMP1>> kOffer1("FixMa1Out");
const OfferScreen<FixViewOf<FixMa1OutTarnGroup, kMa1TarnDialog, IDS_FIX_MILLIAMP1, IDS_MILLIAMP1>> kOffer2(
    "FixMa1OutTarn");
const OfferScreen<FixViewOf<FixMa1Out_SornGroup, kMa1SornDialog, IDS_FIX_MILLIAMP1, IDS_MILLIAMP1>> kOffer3(
    "FixMa1Out_Sorn");
const OfferScreen<FixViewOf<FixMa2OutGroup, kMa2Dialog, IDS_FIX_MILLIAMP2, IDS_MILLIAMP2>> kOffer4("FixMa2Out");
const OfferScreen<FixViewOf<FixMa2OutTarnGroup, kMa2TarnDialog, IDS_FIX_MILLIAMP2, IDS_MILLIAMP2>> kOffer5(
    "FixMa2OutTarn");
const OfferScreen<FixViewOf<FixFrequencyGroup, kFrequencyDialog, IDS_FIX_FREQUENCY, IDS_FREQUENCY_OUTPUT>> kOffer6(
    "FixFrequency");
const OfferScreen<FixViewOf<FixFrequencyTarnGroup, kFrequencyTarnDialog, IDS_FIX_FREQUENCY, IDS_FREQUENCY_OUTPUT>>
    kOffer7("FixFrequencyTarn");
}  // namespace
