// "Milliamp 1 Trim" and "Milliamp 2 Trim": at 4 mA and at 20 mA the transmitter is told what a meter reads.
#include "client/shell/screen/act.h"
#include "client/views/calibration/outputs/outputs.h"
#include "client/views/calibration/outputs/outputview.h"
#include "client/views/calibration/rows.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace TrimDialog;
using FixDialog::Fix, FixDialog::OutputUnit, FixDialog::PresentOutput;
// The context of both trims; their titles differ.
const ClientText IDS_CAL_TRIM(10041, L"Calibration - Milliamp Trim");
const ClientText IDS_TRIM_MILLIAMP1(L"Milliamp 1 Trim");
const ClientText IDS_TRIM_MILLIAMP2(L"Milliamp 2 Trim");
const ClientText IDS_NOT_AT_LEVEL(
    L"The output no longer stands at %s mA, so this reading can't be used. The trim begins again.");

// Steps 1 and 3 have this row. Steps 2 and 4 only ask whether the trim is accepted, so code that
// works on a page has to reckon with its absence.
constexpr Line kReading = Row({-1, L"Meter Reading"}, entry(Reading), {1067, L"mA"});
constexpr Line kStep1[] = {
    Paragraph(1000,
              L"Step 1 of 4: Put the control loop in manual and connect a meter. Fix the output at 4 mA, type what the "
              L"meter reads, and go on."),
    kReading};
constexpr Line kStep2[] = {Paragraph(1000,
                                     L"Step 2 of 4: The output is trimmed, and Cancel doesn't undo that. If the meter "
                                     L"reads 4 mA now, go on to 20 mA; else go back.")};
constexpr Line kStep3[] = {
    Paragraph(1000, L"Step 3 of 4: The output is fixed at 20 mA. Type what the meter reads, and go on."), kReading};
constexpr Line kStep4[] = {Paragraph(1000,
                                     L"Step 4 of 4: The output is trimmed, and Cancel doesn't undo that. If the meter "
                                     L"reads 20 mA now, Finish releases it; else go back.")};
constexpr DialogTemplate kSteps[] = {
    {1921, L"", kStep1}, {1922, L"", kStep2}, {1923, L"", kStep3}, {1924, L"", kStep4}};
// In the order of kSteps and of the enum Step, which indexes both as well as m_pages. The
// constructor creates the pages by these names, so they must also match those offered at the end.
constexpr const wchar_t* kStepNames[] = {L"CalTrimStep1_SetTo4_Cal4", L"CalTrimStep2_AcceptCal4",
                                         L"CalTrimStep3_SetTo20_Cal20", L"CalTrimStep4_AcceptCal20"};
enum Step { Measure4, Accept4, Measure20, Accept20 };

constexpr Line kLines[] = {
    Row({-1, L"Present Output"}, Value(PresentOutput), {OutputUnit, L"mA"}),
    Buttons(button(Fix, L"Fix at 4 mA"), button(Back, L"< Back"), button(Next, L"Next >", Default),
            button(Finish, L"Finish"), button(IDCANCEL, L"Cancel")),
};
constexpr DialogTemplate kDialog{1920, L"", kLines};

/// Only tells and asks: the view has the group, and the output.
struct CalTrimBasePage : CPropertyPage {
    using CPropertyPage::CPropertyPage;
    // Empties the field, so that a reading taken at an earlier fix can't be sent for this one.
    bool OnSetActive() override { return SetDlgItemText(Reading, L""), true; }
    // Leaving a page checks nothing. Back and a new beginning must work with an empty field, so
    // OnNext calls UpdateData itself where it needs the reading.
    bool OnKillActive() override { return true; }
    void DoDataExchange(CDataExchange& dx) override { DDX_Number(dx, Reading, reading); }
    float reading = 0;
};
template <Step Which>
struct CalTrimStep : CalTrimBasePage {
    CalTrimStep() : CalTrimBasePage(kSteps[Which]) {}
};

// Four wizard pages inside a view that has the buttons, the group and the output. Every change of
// step goes through GoTo, which performs the operation while the output is held and then lets Show
// turn the page; a failure leads back to step 1.
class CalTrimView : public OutputView {
public:
    CalTrimView(DWORD titleId, DWORD nameId, ScreenGroup<> group)
        : OutputView(kDialog, IDS_CAL_TRIM, titleId, nameId, std::move(group)) {
        m_sheet.SetWizardMode();
        for (std::size_t i = 0; i < std::size(m_pages); ++i) {
            // A page that can't be made ends the construction with an exception, so the view never
            // exists with fewer than four.
            if (const DWORD r = CreateScreenObject(kStepNames[i], m_pages[i])) throw CreateQorError(r, IDS_CAL_TRIM);
            m_sheet.AddPage(*m_pages[i]);
        }
    }
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(Fix, &CalTrimView::OnFix)
                   .Clicked(Back, &CalTrimView::OnBack)
                   .Clicked(Next, &CalTrimView::OnNext)
                   .Clicked(Finish, &CalTrimView::OnFinish) ||
               OutputView::OnMessage(m);
    }
    bool PreTranslateMessage(MSG& m) override {  // its pages don't know why fields are grey
        const bool isHelp = m.message == WM_KEYDOWN && m.wParam == VK_F1;
        // F1 pressed in a page is sent to this view as WM_HELP. If that isn't handled, the key
        // takes its usual way.
        return (isHelp && SendMessage(GetSafeHwnd(), WM_HELP)) || OutputView::PreTranslateMessage(m);
    }

protected:
    DWORD Unfix() override { return Group().UnfixOutput(); }
    void OnInitialUpdate() override {
        // The sheet must exist before Show, which turns its pages. Nothing is fixed yet, so the
        // reading and Next start disabled.
        m_sheet.Create(*this);
        Show(Measure4, false);
        OutputView::OnInitialUpdate();
    }

private:
    ICalTrimMa& Group() const { return dynamic_cast<ICalTrimMa&>(*GetGroup()); }
    Step Present() const { return Step(m_sheet.GetActiveIndex()); }
    // In mA, either way: at step 1 a present output of 4.04 still counts as 4, while 4.06 makes
    // the trim begin again.
    static constexpr float kLevelTolerance = 0.05f;
    static float MilliampsAt(Step step) { return step < Measure20 ? 4 : 20; }

    void OnFix() { FixFor(Measure4); }
    // Fixes anew at the level of the page it returns to: from step 3 to step 2 that is 4 mA, from
    // step 4 to step 3 it is 20. Show disables Back on step 1, so the index can't fall below 0.
    void OnBack() { FixFor(Step(Present() - 1)); }
    void OnNext() {
        const Step step = Present();
        // Step 2 has no reading to check; going on means fixing at 20 mA. Step 4 doesn't come
        // here, as its Next is disabled.
        if (step == Accept4) return FixFor(Measure20);
        if (!m_pages[step]->UpdateData(true)) return;
        // Starts at the nominal level, so that a group without an item for the present output
        // passes the comparison below.
        float level = MilliampsAt(step);
        if (const DWORD result = ReadOutput(level)) return Report(result);
        if (std::abs(level - MilliampsAt(step)) > kLevelTolerance) return BeginAgain(MilliampsAt(step));
        // The following step has the same level, so GoTo notes the right one: step 1 leads to step
        // 2, and both stand for 4 mA. Over HART the output is fixed once more just before the
        // trim, and if that fails no trim is sent.
        GoTo(Step(step + 1), [&]() -> DWORD {
            if (const DWORD r = GetGroup()->IsHart() ? Group().FixOutput(MilliampsAt(step)) : 0) return r;
            const float reading = m_pages[step]->reading;
            return step == Measure4 ? Group().Trim4mA(reading) : Group().Trim20mA(reading);
        });
    }
    void OnFinish() {
        // After a failed release the view stays open, and since it may have gone during the
        // message, nothing else is touched.
        if (m_output.Release()) Close();
    }

    /// Leaves `level` alone where nothing tells it.
    DWORD ReadOutput(float& level) {
        ClientSideItem* item = GetGroup()->FindItemByControl(PresentOutput);
        const DWORD result = item ? Act(*this, [&] { return GetGroup()->ReadItems({&item, 1}); }) : 0;
        // A failed read comes first; after a good one the item's own result tells whether it has a
        // value.
        return result || !item ? result : item->GetFloatValue(level);
    }
    /// Another master has moved the output. Whatever the meter has shown since belongs to no level.
    void BeginAgain(float milliamps) {
        // The handle is copied beforehand because Release may show a message, during which the
        // view can be destroyed. Then not even a member may be read, and IsWindow on the copy is
        // the test. The page is reset before the message box, so that the old step can't be used
        // behind it.
        const HWND window = GetSafeHwnd();
        m_output.Release();
        if (!IsWindow(window)) return;
        Show(Measure4, false);
        const CString level = std::to_wstring(int(milliamps));
        QorUtility::QorMessageBox(window, FillText(LoadString(IDS_NOT_AT_LEVEL), {level}), {}, MB_ICONEXCLAMATION);
    }

    void FixFor(Step step) {
        GoTo(step, [&] { return Group().FixOutput(MilliampsAt(step)); });
    }
    /// After a failure the output is no longer fixed, and the trim begins again.
    void GoTo(Step step, const FixedOutput::Operation& operation) {
        const HWND window = GetSafeHwnd();
        // The cast to int gives the text "20"; to_wstring of the float would give "20.000000".
        const float level = MilliampsAt(step);
        const bool isFixed = Hold(std::to_wstring(int(level)), level, operation);
        if (!IsWindow(window)) return;
        Show(isFixed ? step : Measure4, isFixed);
    }
    // Sets the page and all buttons together, so that they can't contradict each other. Without a
    // fix, Fix is the way on and Next is disabled; with one it is the reverse, except that step 4
    // offers Finish instead of Next.
    void Show(Step step, bool isFixed) {
        m_sheet.SetActivePage(step);
        m_sheet.SetWizardButtons(0);  // its own would turn the page and send nothing
        m_pages[step]->EnableItems({Reading}, isFixed);
        if (CWnd* reading = m_pages[step]->GetDlgItem(Reading); reading && isFixed) reading->SetFocus();
        EnableItems({Fix}, !isFixed);
        EnableItems({Back}, step != Measure4);
        EnableItems({Next}, isFixed && step != Accept20);
        EnableItems({Finish}, step == Accept20);
    }

    CPropertySheet m_sheet;
    std::unique_ptr<CalTrimBasePage> m_pages[4];
};

// The two trims differ in group, title and the name of the output; the steps are the same.
struct CalTrimMa1View : PageOf<TrimMa1Group, CalTrimView> {
    CalTrimMa1View() : PageOf(IDS_TRIM_MILLIAMP1, IDS_MILLIAMP1) {}
};
struct CalTrimMa2View : PageOf<TrimMa2Group, CalTrimView> {
    CalTrimMa2View() : PageOf(IDS_TRIM_MILLIAMP2, IDS_MILLIAMP2) {}
};
const OfferScreen<CalTrimMa1View> kOffer1("CalTrimMa1View");
const OfferScreen<CalTrimMa2View> kOffer2("CalTrimMa2View");
const OfferScreen<CalTrimStep<Measure4>> kOfferStep1("CalTrimStep1_SetTo4_Cal4");
// One page class under two names.
const OfferScreen<CalTrimStep<Accept4>> kOfferStep2("CalTrimStep2_AcceptCal4"),
    kOfferStep2Sorn("CalTrimStep2_AcceptCal4_Sorn");
const OfferScreen<CalTrimStep<Measure20>> kOfferStep3("CalTrimStep3_SetTo20_Cal20");
const OfferScreen<CalTrimStep<Accept20>> kOfferStep4("CalTrimStep4_AcceptCal20");
}  // namespace
