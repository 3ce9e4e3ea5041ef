// Collects the samples, each from a measurement of its own. It writes nothing.
#include "client/device/delivery/lineuse.h"
#include "client/shell/screen/telllater.h"
#include "client/verification/evaluation/charts.h"
#include "client/verification/evaluation/density.h"
#include "client/verification/knowndensity/dialogs.h"
#include "client/verification/knowndensity/knowndensity.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/pages.h"
#include "client/verification/wizard/runpage.h"
#include "shared/qortools/numbers.h"
#include <algorithm>
#include <cmath>

namespace {
using D = RunDialog;
constexpr Line kLines[] = {
    Box(-1, L"Test Conditions"),
    Use(RunPage::kTestRows),
    Row({-1, L"Expected Density"}, Ctl<CEdit>(D::Expected, L"", ReadOnly), {D::ExpectedUnit}),
    Row({-1, L"Upper Density Limit"}, Ctl<CEdit>(D::UpperLimit, L"", ReadOnly), {D::UpperLimitUnit}),
    Row({-1, L"Lower Density Limit"}, Ctl<CEdit>(D::LowerLimit, L"", ReadOnly), {D::LowerLimitUnit}),
    EndBox(),
    Column(),
    Use(kConditionRows<D>),
    Below(),
    Use(RunPage::kComparisonRows),
    Box(-1, L"Data Collection"),
    Row(Ctl<CButton>(D::StartStop, L"Start"), Ctl<CProgressCtrl>(D::Samples, L"", Note)),
    Row(Ctl<CButton>(D::ViewGraph, L"View Process Variables Graph..."), {D::Complete, L"Data Collection Complete!"}),
    Same({}, {D::SlowLine, L"The line is slow, so the samples lie further apart than 4 seconds.", Hidden}),
    EndBox(),
};
constexpr DialogTemplate kDialog{335, L"Known Density Meter Verification - Test Data Collection", kLines};
constexpr UINT kSampleTimer = 400, kSamplePeriod = 4000;
// Compared with >, so three lost periods in a row are tolerated and the fourth ends the
// collection.
constexpr int kMostLost = 3;

// Each timer tick asks for a measurement, OnValuesShown takes the sample once the answers are in,
// and the tick after the last sample ends the collection. A collection runs exactly while
// m_sampling holds a value, and SetCollecting alone creates and clears it.
class CFlowCalPropertyPage3 : public PageOf<FcfvP3DataCollectGroup, RunPage> {
public:
    explicit CFlowCalPropertyPage3(KnownDensityVerification& v)
        : PageOf(kDialog, v, IDS_KD_COMPARISON_NOTE), m_run(v) {}

private:
    bool OnPageMessage(MSG& m) override {
        using P = CFlowCalPropertyPage3;
        return On(m, this)
                   .Clicked(StartStop, &P::OnStartStop)
                   .Clicked(ViewGraph, &P::OnViewGraph)
                   .Timer(kSampleTimer, &P::OnSampleDue) ||
               RunPage::OnPageMessage(m);
    }
    void OnValuesShown() override {
        // Goes first, because a change of unit ends the sampling through OnEnter, and m_sampling
        // must be tested after that.
        FollowUnit();
        if (m_sampling && m_sampling->dueSince && IsMeasured()) TakeSample();
    }
    void FollowUnit();
    void OnEnter() override;
    bool OnWizardBack() override {
        // A false answer from OnQueryCancel leaves the page and the running collection as they
        // are.
        if (m_sampling && !OnQueryCancel()) return false;
        SetCollecting(false);
        return RunPage::OnWizardBack();
    }
    bool OnLeaveForward() override;
    void OnStartStop();
    void OnSampleDue();
    void TakeSample();
    void GiveUp(DWORD reason);
    bool IsMeasured() const;
    void SetCollecting(bool);
    void OnViewGraph() { CFcfvProcVarsGraphDlg(ProcessVariablesChart(m_run.collection, m_run.test)).DoModal(); }

    KnownDensityVerification& m_run;
    // Lives from the start of a collection to its end, so the LineUse is held for just that time
    // and a new collection begins with fresh counters.
    struct Sampling {
        Sampling() {}  // Clang can't emplace it in a member without this
        LineUse line{Need::Table};
        std::optional<FILETIME> dueSince;  // a sample waits for its measurement
        bool isLate = false;               // for longer than a period
        int periodsLost = 0;               // in which a noisy line brought none
    };
    std::optional<Sampling> m_sampling;
};

/// The expected density goes along with the transmitter's unit, the samples don't.
void CFlowCalPropertyPage3::FollowUnit() {
    KnownDensityTest& test = m_run.test;
    const LONG unit = group().GetDensityUnit();
    // Converted by way of kg/m3: 0.9 g/cm3 becomes 900 when the transmitter changes to kg/m3.
    const float expected = FromKgPerM3(ToKgPerM3(test.dfpExpectedDensity, test.density.unit), unit);
    const bool isLeft = !IsActive();  // the results belong to the test as it was
    // An unknown expected density is NaN, and it leaves the test and its unit untouched.
    if (isLeft || unit == test.density.unit || !std::isfinite(expected)) return;
    test.dfpExpectedDensity = expected;
    test.density.unit = unit;
    // Asked before the two calls below, which clear both signs that there are samples to lose.
    if (m_sampling || m_run.collection.IsFull()) TellLater(*this, IDS_BAD_SAMPLE);
    // TakeSample turns down samples in a unit other than the test's, so a collection can't go on
    // across the change.
    m_run.collection.Restart();
    OnEnter();
}
// FollowUnit runs this again to refresh the limits. A full collection survives it, since
// SetCollecting(false) doesn't restart it.
void CFlowCalPropertyPage3::OnEnter() {
    KnownDensityTest& test = m_run.test;
    const DensityLimits limits = LimitsAround(test.dfpExpectedDensity, test.density.unit, test.dfpUncertaintyLimit);
    SetDlgItemText(Expected, QorUtility::FormatDouble(test.dfpExpectedDensity, 5, true));
    SetDlgItemText(UpperLimit, QorUtility::FormatDouble(limits.upper, 5, true));
    SetDlgItemText(LowerLimit, QorUtility::FormatDouble(limits.lower, 5, true));
    Item<CProgressCtrl>(Samples)->SetRange(0, Collection::kSamples);
    SetCollecting(false);
    std::vector<KnownDensityTest> previous;
    ShowTest(test, m_run.database.GetTestResultsKD(test.txtTestFluid, test.txtSensorSerial, previous, 1), previous);
}

void CFlowCalPropertyPage3::SetCollecting(bool on) {
    m_sampling.reset();
    // Restarting comes before IsFull is read below, so the controls show the new, empty collection
    // and not the one before.
    if (on) m_sampling.emplace(), m_run.collection.Restart(), m_run.sampledFluid = m_run.test.txtTestFluid;
    ShowItems({SlowLine}, false);
    // The first tick comes one period after the start, so no measurement is asked for in the first
    // 4 seconds.
    on ? SetTimer(kSampleTimer, kSamplePeriod) : KillTimer(kSampleTimer);
    const bool isComplete = m_run.collection.IsFull();
    isVerificationDataHeld = on || isComplete;
    SetDlgItemText(StartStop, LoadString(on ? IDS_STOP_COLLECTION : IDS_START_COLLECTION));
    Item<CProgressCtrl>(Samples)->SetPos(isComplete ? Collection::kSamples : 0);
    ShowItems({Complete}, isComplete);
    EnableItems({ViewGraph}, isComplete);
    AllowNext(isComplete);
    if (on) SetFocus();  // off the button, which stops now
}

void CFlowCalPropertyPage3::OnStartStop() {
    // Starting over would discard a full collection, hence the question. When the timer calls with
    // a full one, m_sampling is still set and nothing is asked.
    if (!m_sampling && m_run.collection.IsFull() && !OnQueryCancel()) return;
    SetCollecting(!m_sampling);
    // A start has just emptied the collection, so this speaks up when one has ended complete, not
    // when it was broken off.
    if (m_run.collection.IsFull()) Say(LoadString(IDS_COLLECTION_COMPLETE), MB_ICONINFORMATION, IDS_COLLECTION_CAPTION);
}

void CFlowCalPropertyPage3::OnSampleDue() {
    Collection& collection = m_run.collection;
    // The last sample arrives between two ticks. This tick finds the collection full, and
    // OnStartStop switches it off because m_sampling is set.
    if (collection.IsFull()) return OnStartStop();
    // Everything was measured, yet dueSince is still set: TakeSample leaves it so when density or
    // temperature is not a number.
    const bool isLost = m_sampling->dueSince && IsMeasured();
    if (m_sampling->dueSince && !isLost) {
        // The earlier request is still open, so no new one is made and dueSince keeps its time.
        m_sampling->isLate = true;
        return ShowItems({SlowLine}, true);
    }
    // Counts periods in a row: lost ticks give 1, 2, 3, and the fourth gives 4, which exceeds
    // kMostLost. A sample taken in between sets it back to 0.
    m_sampling->periodsLost = isLost ? m_sampling->periodsLost + 1 : 0;
    if (m_sampling->periodsLost > kMostLost) return GiveUp(IDS_BAD_SAMPLE);
    // Noted before the requests go out, so that IsMeasured can tell their answers from older
    // values.
    m_sampling->dueSince = CoFileTimeNow();
    PostRefreshRequest();
    GetGroup()->RequestReadAllItems();
}
/// What can't be read doesn't keep the others waiting.
bool CFlowCalPropertyPage3::IsMeasured() const {
    // Callers check m_sampling and dueSince first, as both are dereferenced here. A value stamped
    // one second before the request is old and holds the sample back; one stamped at the same
    // instant counts.
    constexpr int kMeasured[] = {MassFlow, VolumeFlow, Density, Temperature, Pressure};
    return std::ranges::all_of(kMeasured, [this](int control) {
        const ClientSideItem* item = GetGroup()->FindItemByControl(control);
        return !item || !item->HasGoodValue() || item->GetTimeStamp().Value() >= m_sampling->dueSince->Value();
    });
}
void CFlowCalPropertyPage3::TakeSample() {
    Collection& collection = m_run.collection;
    const Collection::Sample sample{ConditionsOn<D>(*this, group()), GetLocalTime()};
    const float density = ToKgPerM3(sample.density.value, sample.density.unit);
    // Because dueSince stays set, the next OnValuesShown tries once more. If that brings nothing
    // either, the next tick counts a lost period.
    if (std::isnan(density) || std::isnan(ToCelsius(sample.temperature))) return;  // they are asked for again
    m_sampling->dueSince.reset();
    const bool isMeasured = density != 0;  // that comes from the cutoff, or from tubes that have yet to start
    // Add comes last, so a zero density or a foreign unit never enters the collection. A refusal
    // by Add ends the collection like the other two.
    if (isMeasured && sample.density.unit == m_run.test.density.unit &&
        collection.Add(sample, group().GetFlowCalFactor())) {
        Item<CProgressCtrl>(Samples)->SetPos(int(collection.Samples().size()));
        if (std::exchange(m_sampling->isLate, false))
            SetTimer(kSampleTimer, kSamplePeriod);  // the next one keeps its distance
        return;
    }
    GiveUp(!isMeasured && m_run.mayHideDensity ? IDS_CUTOFF_NOT_CLEARED : IDS_BAD_SAMPLE);
}
void CFlowCalPropertyPage3::GiveUp(DWORD reason) {
    SetCollecting(false);
    TellLater(*this, reason);
}

bool CFlowCalPropertyPage3::OnLeaveForward() {
    // Means and the first sample are read below, so the page isn't left without a full collection.
    if (!m_run.collection.IsFull()) return false;
    // The cast assigns just the Conditions part; meter data, customer texts and the expected
    // density stay as they are.
    static_cast<Conditions&>(m_run.test) = m_run.collection.Means();
    m_run.test.dtsTestDate = ToTimestamp(m_run.collection.Samples().front().time);
    m_run.test.bStabilityWarning = !m_run.collection.IsStable();
    return true;
}
}  // namespace

// The page keeps a reference to v, which must therefore outlive it.
std::unique_ptr<WizardPage> NewRunPage(KnownDensityVerification& v) {
    return std::make_unique<CFlowCalPropertyPage3>(v);
}
