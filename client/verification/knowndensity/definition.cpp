/*
 * Lets the user define the test: the fluid, its expected density, the uncertainty limit and the
 * choice of SPC reference points. Entering the page fills it from an earlier test of the same
 * fluid and sensor, then computes the expected density if the fluid is air or water. A change of
 * fluid or unit repeats what depends on it. Leaving forward computes once more, stores the density
 * and its unit in the shared test, and discards collected samples that no longer fit.
 */
#include "client/verification/evaluation/density.h"
#include "client/verification/knowndensity/knowndensity.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/definitionpage.h"
#include "client/verification/wizard/pages.h"
#include "platform/base/letters.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/typednumber.h"
#include "shared/qortools/numbers.h"
#include <algorithm>
#include <cmath>
#include <optional>

namespace {
using D = DefinitionDialog;
constexpr Line kLines[] = {
    Use(DefinitionPage::kCustomerRows),
    Box(-1, L"Test Definition"),
    Use(DefinitionPage::kTestRows),
    Row({-1, L"Expected Density"}, Ctl<CEdit>(D::Expected), {D::ExpectedUnit}),
    EndBox(),
    Column(),
    Use(kConditionRows<D>),
    Box(-1, L"Statistical Process Control"),
    Row(Ctl<CRadioButton>(D::KeepReference, L"Continue using current SPC reference points for fluid")),
    Row(Ctl<CRadioButton>(D::FirstAsReference, L"Reset SPC reference to first N test results for fluid")),
    Row(Ctl<CRadioButton>(D::LastAsReference, L"Reset SPC reference to last N test results for fluid")),
    Row({-1, L"N (3 to 20)"}, Ctl<CEdit>(D::ReferenceCount, L"3", Narrow)),
    EndBox(),
};
constexpr DialogTemplate kDialog{334, L"Known Density Meter Verification - Test Definition and Limits", kLines};
constexpr int kFewestReferences = 3, kMostReferences = 20;

// m_unit is the density unit last read from the meter, and the expected density is shown and
// stored in it. m_isPrefilled keeps a return to the page from overwriting what the user has
// edited.
class CFlowCalPropertyPage2 : public PageOf<FcfvP2TestDefGroup, DefinitionPage> {
public:
    explicit CFlowCalPropertyPage2(KnownDensityVerification& v) : PageOf(kDialog, v, v.test), m_run(v) {}

private:
    bool OnInitDialog() override {
        DefinitionPage::OnInitDialog();
        Fluids().SetCurSel(1);
        Limits().SetCurSel(2);
        Item<CButton>(KeepReference)->SetCheck(1);
        return true;
    }
    bool OnPageMessage(MSG& m) override {
        using P = CFlowCalPropertyPage2;
        const bool isHandled =
            bool(On(m, this)
                     .Selected(TestFluid, &P::OnFluidChosen)
                     .Notified(TestFluid, EN_KILLFOCUS, &P::UpdateExpectedDensity)
                     .Clicked({KeepReference, FirstAsReference, LastAsReference}, &P::UpdateSampleCountEdit));
        if (isHandled) OnControlChanged();  // captions are grey with their boxes
        return isHandled;
    }
    bool OnRead() override {
        m_unit = IsMissing(DensityUnit) ? kNoUnit : group().GetDensityUnit();
        return m_unit != kNoUnit;
    }
    void OnValuesShown() override {
        const LONG unit = group().GetDensityUnit();
        // The exchange stores the new unit before the update, which converts into m_unit. An
        // unchanged unit does nothing, so a refresh doesn't rewrite the field.
        if (unit != kNoUnit && std::exchange(m_unit, unit) != unit) UpdateExpectedDensity();
    }
    void OnEnter() override {
        if (!m_isPrefilled) FillFromPreviousTest();
        UpdateExpectedDensity();
        UpdateSampleCountEdit();
    }
    void OnFluidChosen() {
        // Makes OnEnter look for an earlier test again, now of the new fluid.
        m_isPrefilled = false;
        OnEnter();
    }
    void DoDataExchange(CDataExchange&) override;
    bool OnLeaveForward() override;
    void FillFromPreviousTest();
    void UpdateExpectedDensity();
    void UpdateSampleCountEdit();
    bool IsFluid(DWORD name) const;
    void DoubtSamples();

    KnownDensityVerification& m_run;
    LONG m_unit = kNoUnit;
    bool m_isPrefilled = false;
    std::optional<float> m_computed;  // the expected density, of which the text has five decimals
};

void CFlowCalPropertyPage2::FillFromPreviousTest() {
    std::vector<KnownDensityTest> previous;
    Report(m_run.database.GetTestResultsKD(GetDlgItemText(TestFluid), m_run.test.txtSensorSerial, previous, 1));
    // Without an earlier test the fields stay as they are and m_isPrefilled stays false, so the
    // next entry searches again.
    if (previous.empty()) return;
    ShowCustomerTexts(previous[0]);
    SetDlgItemText(ReferenceCount, std::to_wstring(previous[0].nlSPCRefNumRecs));
    m_isPrefilled = true;
}

bool CFlowCalPropertyPage2::IsFluid(DWORD name) const {
    // Both sides pass through CapitalLetter, so a fluid typed as "water" or "WATER" is also
    // recognized.
    return std::ranges::equal(GetDlgItemText(TestFluid), LoadString(name), {}, CapitalLetter, CapitalLetter);
}
void CFlowCalPropertyPage2::UpdateExpectedDensity() {
    const bool isKnown = IsFluid(IDS_AIR) || IsFluid(IDS_WATER);
    EnableItems({Expected}, !isKnown);
    // A value in m_computed tells that the text in the field was calculated here. Only then is it
    // cleared for another fluid; a density that the user has typed stays.
    const bool wasKnown = std::exchange(m_computed, {}).has_value();
    if (!isKnown && wasKnown) SetDlgItemText(Expected, L"");  // that was another fluid's
    if (!isKnown) return;
    const float celsius = ToCelsius(ConditionsOf(group()).temperature);
    const float density = FromKgPerM3(IsFluid(IDS_AIR) ? AirDensity(celsius) : WaterDensity(celsius), m_unit);
    // The temperature needs its own check: for a NaN, AirDensity returns 0 and WaterDensity 1000,
    // both finite, and a made-up density would be shown.
    const bool isValid = std::isfinite(celsius) && std::isfinite(density);
    if (isValid) m_computed = density;
    SetDlgItemText(Expected, isValid ? QorUtility::FormatDouble(density, 5, true) : CString());
}

void CFlowCalPropertyPage2::UpdateSampleCountEdit() {
    const float n = ParseUserNumber(GetDlgItemText(ReferenceCount));
    // The count is locked only while the current reference points are kept and it lies within 3 to
    // 20. The negated range also holds for a NaN, so an empty or unreadable count can still be
    // corrected.
    EnableItems({ReferenceCount},
                !(n >= kFewestReferences && n <= kMostReferences) || !Item<CButton>(KeepReference)->GetCheck());
}

void CFlowCalPropertyPage2::DoDataExchange(CDataExchange& dx) {
    DefinitionPage::DoDataExchange(dx);
    if (!dx.m_bSaveAndValidate) return;
    int reference = 0;
    // The index of the checked button is cast straight to SpcReference, so the order of the three
    // radio buttons has to match the values of that enum.
    DDX_Radio(dx, KeepReference, reference);
    m_run.reference = SpcReference(reference);
    ::DDX_Text(dx, ReferenceCount, m_run.test.nlSPCRefNumRecs);
    DDV_MinMaxInt(dx, ReferenceCount, m_run.test.nlSPCRefNumRecs, kFewestReferences, kMostReferences);
    m_run.test.dfpUncertaintyLimit = ParseUserNumber(GetDlgItemText(Limit));
}

/// Another fluid may correct the name, or be what the sensor holds by now.
void CFlowCalPropertyPage2::DoubtSamples() {
    // The new name is stored whatever the answer will be, so the question comes once for each
    // change of fluid. It is asked only if the collection is full; any answer but Yes, which isn't
    // the default, discards the samples.
    const CString before = std::exchange(m_run.sampledFluid, m_run.test.txtTestFluid);
    if (!m_run.collection.IsFull() || before == m_run.sampledFluid) return;
    const CString question = FillText(LoadString(IDS_ASK_SAMPLED_FLUID), {before, m_run.sampledFluid});
    if (Say(question, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES) m_run.collection.Restart();
}

/// A test without its expected density would be the wrong baseline of all that follow.
bool CFlowCalPropertyPage2::OnLeaveForward() {
    if (!EnsureRead()) return false;
    // With a unit that can't be converted, the errors would not be numbers and the test could
    // never be judged.
    if (!std::isfinite(ToKgPerM3(1, m_unit))) return Report(QOR_E_UNIT_UNUSABLE), false;
    // Brings m_computed up to date with the fluid and the temperature as they are now, before it
    // is stored.
    UpdateExpectedDensity();
    KnownDensityTest& test = m_run.test;
    // The computed value is preferred because reading the field back would lose everything beyond
    // five decimals.
    test.dfpExpectedDensity = m_computed ? *m_computed : ParseUserNumber(GetDlgItemText(Expected));
    // Samples collected in the former unit can't be compared with a density in the new one.
    if (std::exchange(test.density.unit, m_unit) != m_unit) m_run.collection.Restart();
    if (std::isfinite(test.dfpExpectedDensity) && !test.txtTestFluid.empty()) return DoubtSamples(), true;
    const CString typed = GetDlgItemText(Expected);
    // A disabled field means air or water, where the user can't type anything: the density is
    // missing because the meter's temperature or unit gave no usable number.
    if (!GetDlgItem(Expected)->IsWindowEnabled())
        Say(LoadString(IDS_METER_NOT_READ));
    else if (typed.empty() || test.txtTestFluid.empty())
        Say(LoadString(IDS_NO_EXPECTED_DENSITY));
    else
        Say(MessageOf(WhyRefused(typed)));
    return false;
}
}  // namespace

std::unique_ptr<WizardPage> NewDefinitionPage(KnownDensityVerification& v) {
    return std::make_unique<CFlowCalPropertyPage2>(v);
}
