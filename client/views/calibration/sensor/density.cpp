// "Density Cal - Point 1" to "Point 4": the sensor is full of a fluid whose density is known.
#include "client/device/access/busy.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/progresswnd.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/views/calibration/sensor/calibrationdialog.h"

namespace {
using namespace CalibrationControls;
using namespace DensityPointDialog;
// Indexed by point - 1, so the order must follow the points. The entry goes to the base as the
// context id, and OnInitDialog() loads the window's title by it.
const ClientText kPointTitles[] = {{10043, L"Calibration - Density Point 1"},
                                   {10044, L"Calibration - Density Point 2"},
                                   {10045, L"Calibration - Density Point 3"},
                                   {10046, L"Calibration - Density Point 4"}};
const ClientText kInstructions[] = {
    ClientText(L"Stop the flow, with the sensor dry and full of air. Then calibrate."),
    ClientText(L"Stop the flow, with the sensor full of water and free of bubbles. Then calibrate."),
    ClientText(L"Stop the flow, with the sensor full of the fluid of point 3. Then calibrate."),
    ClientText(L"Stop the flow, with the sensor full of the fluid of point 4. Then calibrate.")};
const ClientText IDS_READING_SAMPLES(L"Reading Data from transmitter...");
// For a last step that computed the number but got no answer to the write: only the user can
// compare the two.
const ClientText IDS_COMPARE_NUMBER(
    L"The new Density Cal Factor is %s.  If the transmitter shows another one, calibrate again.");
const ClientText IDS_CLOSE_WHILE_SAMPLING(
    L"The calibration is still running.  It ends when this window is closed, and changes nothing.\nDo you want to "
    L"close the window?");

/// In g/cm3: point 1 is light, and nothing that flows is heavier than mercury. Who types kg/m3 is far beyond.
constexpr double kMostDensities[] = {0.9, 14, 14, 14};

// The paragraph has no text here, since all three layouts share it. OnInitDialog() fills in the
// one for the point.
constexpr Line kFirst[] = {Paragraph(Instruction), Measured({-1, L"Density"}, Density, DensityUnit)};
constexpr Control kFluid{1023, L"Density of the Fluid"}, kGrams{1025, L"g/cm3"};
constexpr Line kFull[] = {
    Use(kFirst),
    Row(kFluid, edit(D), kGrams),
    Row({-1, L"Calibration Constant K"}, Value(K), {1029, L"µSec"}),
    Use(kRunRows),
    kCalibrateButtons,
};
// Without a box D, DDX_Edited() returns false and no density is checked.
constexpr Line kWend[] = {Use(kFirst), Use(kRunRows), kCalibrateButtons};
// There is no failure light, as no status bit tells how the sampling ended: the results of the
// steps do. The density is an entry of the dialog and not a setting of the transmitter.
constexpr Line kSorn[] = {
    Use(kFirst),
    Row(kFluid, entry(Reference), kGrams),
    Row({-1, L"Density Cal Factor"}, Value(CalNumber, Wide)),
    kProgressRow,
    kOutcomeRow,
    kCalibrateButtons,
};
constexpr DialogTemplate kDialog{1903, L"", kFull}, kWendDialog{1904, L"", kWend}, kSornDialog{1905, L"", kSorn};

// The point must be 1 to 4. It is used as an index without a check, so 0 or 5 would read outside
// the three tables.
class PointDialog : public CalibrationDialog {
protected:
    PointDialog(const DialogTemplate& t, int point, ScreenGroup<> group)
        : CalibrationDialog(t, kPointTitles[point - 1], std::move(group)),
          m_instruction(kInstructions[point - 1]),
          m_mostDensity(kMostDensities[point - 1]) {}
    bool OnInitDialog() override {
        SetWindowText(LoadString(m_contextId));
        SetDlgItemText(Instruction, LoadString(m_instruction));
        return CalibrationDialog::OnInitDialog();
    }
    // Only a density that the user has edited is checked; one that came from the transmitter
    // passes as it is. Here m_density serves the check alone, because PerformCalibration() takes
    // no argument and the edited box is written by Apply().
    void DoDataExchange(CDataExchange& dx) override {
        if (DDX_Edited(dx, D, m_density)) Check(dx, D);
    }
    // Point 1 takes 0.0012 and refuses 1.0, which is above 0.9. Point 2 takes 0.998 and refuses
    // 998, the same water in kg/m3.
    void Check(CDataExchange& dx, int id) { DDV_MinMaxDouble(dx, id, m_density, 0, m_mostDensity); }
    float m_density = 0;

private:
    const DWORD m_instruction;
    const double m_mostDensity;
};

// The base depends on Group, so its members are not found by their bare names: hence "this->" and
// the qualified PageOf below.
template <int Point, class Group, const DialogTemplate& Template = kDialog>
struct CalDensityPoint : PageOf<Group, PointDialog> {
    CalDensityPoint() : CalDensityPoint::PageOf(Template, Point) {}
    DWORD StartCalibration() override { return this->group().PerformCalibration(); }
};

/// Sorn can't calibrate itself: its group computes the new number from samples.
class SampledPointDialog : public PointDialog {
public:
    bool OnMessage(MSG& m) override {
        return On(m, this).Timer(StepTimer, &SampledPointDialog::OnStep) || PointDialog::OnMessage(m);
    }

protected:
    SampledPointDialog(int point, ScreenGroup<> group) : PointDialog(kSornDialog, point, std::move(group)) {}
    bool OnInitDialog() override {
        PointDialog::OnInitDialog();
        Item<QorOnOffPic>(InProgress)->Display(L"0");  // only this dialog can start it
        return true;
    }
    // Unlike in PointDialog, the number is taken whether edited or not, since each sample is
    // computed with m_density.
    void DoDataExchange(CDataExchange& dx) override {
        DDX_Number(dx, Reference, m_density);
        Check(dx, Reference);
    }
    DWORD StartCalibration() override { return Calibration().PerformCalibration(); }
    // This replaces the base's wait: no status is polled, and the step timer drives the run.
    // ShowRunning() marks the dialog as busy, which the closing question and the Calibrate button
    // depend on. With m_step at 0, the first tick asks for step 1.
    void Follow() override {
        ShowRunning();
        m_progress.Clear();
        m_progress.Create(this);
        m_progress.SetRange(0, kSteps);
        m_progress.SetText(LoadString(IDS_READING_SAMPLES));
        m_step = 0;
        SetTimer(StepTimer, kStepMs);
    }
    DWORD ClosingQuestionText() const override { return IDS_CLOSE_WHILE_SAMPLING; }
    // End() calls this however the run ended. As OnStep() calls End() before Report(), no further
    // step can come while an error is being told.
    void OnEnded() override {
        KillTimer(StepTimer);
        m_progress.DestroyWindow();
    }

private:
    // Must differ from the base's PollTimer, 300, because both timers belong to the same window.
    enum : UINT { StepTimer = 301 };
    // kSteps must be the step at which the group computes and writes the number. 100 steps of 20
    // ms take about 2 seconds at best, and longer when the answers are slow.
    static constexpr int kSteps = 100, kStepMs = 20;
    // The cast to a reference throws std::bad_cast if the group lacks this interface.
    ICalDensitySorn& Calibration() const { return dynamic_cast<ICalDensitySorn&>(*GetGroup()); }
    // One tick takes one sample. Cancelling is looked at before the sample, so after it no step
    // begins and step 100 can't write.
    void OnStep() {
        if (m_progress.IsCancelled()) return End(StoppedText());
        CString number;
        const DWORD result =
            Act(*this, [&] { return Calibration().ProcessDensityCalSample(++m_step, m_density, &number); });
        m_progress.SetPos(m_step);
        // Step 99 with result 0 returns here and waits for the next tick. Step 100 goes on to the
        // end, and so does any failure, say at step 40.
        if (!result && m_step < kSteps) return;
        if (!result) SetDlgItemText(CalNumber, number);
        // A number together with an unheard result means that the write may have arrived though
        // its answer didn't.
        const bool mayBeWritten = !number.empty() && IsUnheard(result);
        // After a plain failure the outcome stays empty, because Report() below tells it.
        End(mayBeWritten ? FillText(LoadString(IDS_COMPARE_NUMBER), {number}) : result ? CString() : DoneText());
        if (!mayBeWritten || !TellIfUnconfirmed(GetSafeHwnd(), result)) Report(result);
    }
    CProgressWnd m_progress;
    int m_step = 0;
};
template <int Point, class Group>
struct CalDensityPointSorn : PageOf<Group, SampledPointDialog> {
    CalDensityPointSorn() : CalDensityPointSorn::PageOf(Point) {}
};

// Constructing these objects makes the offer, so they need no caller. Points 1 and 2 are offered
// by name, with variants for Wend and Sorn; points 3 and 4 are commands.
const OfferScreen<CalDensityPoint<1, CalDensityPoint1Group>> kPoint1("CalDensityPoint1");
const OfferScreen<CalDensityPoint<2, CalDensityPoint2Group>> kPoint2("CalDensityPoint2");
const OfferScreen<CalDensityPoint<1, CalDensityPoint1WendGroup, kWendDialog>> kWend1("CalDensityPoint1Wend");
const OfferScreen<CalDensityPoint<2, CalDensityPoint2WendGroup, kWendDialog>> kWend2("CalDensityPoint2Wend");
const OfferScreen<CalDensityPointSorn<1, CalDensityPoint1SornGroup>> kSorn1("CalDensityPoint1Sorn");
const OfferScreen<CalDensityPointSorn<2, CalDensityPoint2SornGroup>> kSorn2("CalDensityPoint2Sorn");
using CalDensityPoint3 = CalDensityPoint<3, CalDensityPoint3Group>;
using CalDensityPoint4 = CalDensityPoint<4, CalDensityPoint4Group>;
// Each command builds a new dialog, so no density or run is left over from the last time.
const OfferCommand kPoint3(ID_CAL_DENSITY_POINT3, [] { CalDensityPoint3().DoModal(); });
const OfferCommand kPoint4(ID_CAL_DENSITY_POINT4, [] { CalDensityPoint4().DoModal(); });
}  // namespace
