// "Zero Calibration": the transmitter learns what its sensor tells without flow.
#include "client/device/access/busy.h"
#include "client/shell/app/app.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/views/calibration/sensor/calibrationdialog.h"

namespace {
using namespace CalibrationControls;
using namespace ZeroDialog;
const ClientText IDS_CAL_ZERO(10040, L"Calibration - Zero Flow");
const ClientText IDS_PRIOR_RESTORED(L"The prior zero is restored.");
const ClientText IDS_FACTORY_RESTORED(L"The factory zero is restored.");
const ClientText IDS_STOP_TOO_LATE(
    L"The stop came too late: the zero has changed. If you don't want it, restore the prior zero.");
const ClientText IDS_STOP_UNKNOWN(
    L"The calibration has ended.  Whether it was stopped in time is not known: look at the zero offset.");

// Common head of all three zero dialogs: the instruction and the live flow, by which the user can
// judge whether the flow has really stopped.
constexpr Line kFirst[] = {
    Paragraph(Instruction, L"Stop the flow, with the sensor full and at process temperature. Then start the zero."),
    Measured({-1, L"Flow Rate"}, Flow, FlowUnit),
};
constexpr Line kOffset = Row({-1, L"Zero Offset"}, Value(Offset), {-1, L"µSec"});
constexpr Control kStart = button(Calibrate, L"Perform Auto Zero");
constexpr Line kFull[] = {
    Use(kFirst),
    Measured({1009, L"Drive Gain"}, DriveGain, DriveGainUnit),
    Row({-1, L"Zero Time"}, edit(ZeroingTime), {ZeroingTimeUnit}),
    Row({DeviationLimitLabel, L"Std. Deviation Limit"}, edit(DeviationLimit), {DeviationLimitUnit, L"µSec"}),
    Row({-1, L"Std. Deviation"}, Value(Deviation), {1018, L"µSec"}),
    kOffset,
    Row({FactoryOffsetLabel, L"Factory Zero"}, Value(FactoryOffset), {FactoryOffsetUnit, L"µSec"}),
    Use(kRunRows),
    Buttons(kStart, button(ZeroDialog::Stop, L"Stop Calibration"), button(RestorePrior, L"Restore Prior Zero"),
            button(RestoreFactory, L"Restore Factory Zero"), kCloseButton),
};
// The two short dialogs have no Stop or Restore buttons, which is why StartOnly needs no handlers
// for them. This one still shows the offset, the next one does not.
constexpr Line kSorn[] = {Use(kFirst), kOffset, Use(kRunRows), Buttons(kStart, kCloseButton)};
constexpr Line kWend[] = {Use(kFirst), Use(kRunRows), Buttons(kStart, kCloseButton)};
constexpr DialogTemplate kDialog{1900, L"Zero Calibration", kFull}, kSornDialog{1901, L"Zero Calibration", kSorn},
    kWendDialog{1902, L"Zero Calibration", kWend};

/// The offset before the latest zero. It outlasts the window, which may be closed while the zero runs, but not the
/// connection.
class PriorZero {
public:
    // Remembers the transmitter together with the offset, because the number means something only
    // for the device that it was read from.
    void Keep(float offset) { m_of = Session().GetTransmitter(), m_offset = offset; }
    std::optional<float> Get() const {
        const auto t = Session().GetTransmitter();
        // The test of t comes first for a reason: without a connection t is null, and so is lock()
        // once the old transmitter is gone, so the two would compare equal and an old offset would
        // be handed out.
        return t && t == m_of.lock() ? std::optional(m_offset) : std::nullopt;
    }

private:
    // Weak, so that this global does not keep a transmitter alive after its connection has ended.
    // Once that object is gone lock() gives null, and no later transmitter can match it.
    std::weak_ptr<QorTransmitter> m_of;
    float m_offset = 0;
} g_prior;

// The full zero dialog. StartCalibration saves the old offset and starts the zero, Follow notes
// the state from which it began, and GoodOutcome compares the end with it if a stop was asked for.
// The restore buttons write an offset back without a new zero.
class CalFlow : public PageOf<CalFlowGroup, CalibrationDialog> {
public:
    CalFlow() : PageOf(kDialog, IDS_CAL_ZERO) {}
    // The three buttons of this dialog are tried first. A message that none of them takes goes on
    // to the base, which handles the rest.
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(ZeroDialog::Stop, &CalFlow::OnStop)
                   .Clicked(RestorePrior, &CalFlow::OnRestorePrior)
                   .Clicked(RestoreFactory, &CalFlow::OnRestoreFactory) ||
               PageOf::OnMessage(m);
    }

protected:
    bool OnInitDialog() override {
        PageOf::OnInitDialog();
        // The transmitter is used without a test for null, so the dialog must be opened only while
        // one is connected.
        SetDlgItemText(ZeroingTimeUnit, Session().GetTransmitter()->GetPeriodUnitsText());
        PostRefreshRequest();  // the flow must show, even if the group's start could not read the zeroing time
        return true;
    }
    DWORD StartCalibration() override {
        VARIANT offset;
        // The offset has to be read before the zero starts, since the zero overwrites it. If the
        // read fails its code is returned and no zero is started, so a zero never runs without a
        // prior value at hand.
        if (const DWORD r = group().ReadItemValue(group().FindItemByControl(Offset), offset)) return r;
        const DWORD result = group().PerformAutoZero();
        // A refused start changed nothing, so the value kept from an earlier zero stays valid and
        // must not be replaced.
        if (!IsRefusal(result)) g_prior.Keep(offset.fltVal);  // it may run although no answer came
        return result;
    }
    // Clears what the previous run left behind. The offset is noted before the base begins to
    // follow, while the item still holds the value from before this zero. GoodOutcome needs it for
    // its comparison.
    void Follow() override {
        m_isStopAsked = false;
        if (const ClientSideItem* offset = group().FindItemByControl(Offset)) offset->GetFloatValue(m_atStart);
        PageOf::Follow();
    }
    /// Whether a stop has acted shows only in the offset: it may come too late, or act without an answer.
    CString GoodOutcome() const override {
        // Without a request to stop, the end is an ordinary one and the base words it.
        if (!m_isStopAsked) return PageOf::GoodOutcome();
        float offset = 0;
        // No item, or an error code from reading it, means that the offset at the end can't be
        // compared, so neither success nor failure of the stop is claimed.
        if (const ClientSideItem* item = NewConstant(); !item || item->GetFloatValue(offset))
            return LoadString(IDS_STOP_UNKNOWN);
        // Exact equality is meant, as both numbers are read and not computed here. With 12.5 at
        // the start, 12.5 at the end means that the stop was in time, and 12.7 that the new zero
        // was already stored.
        return offset == m_atStart ? StoppedText() : LoadString(IDS_STOP_TOO_LATE);
    }
    // Tells the fingerprint view, if there is one and the connection is not HART, that a zero has
    // ended. The message is posted, so this dialog does not wait for the view to handle it.
    void OnEnded() override {
        if (!group().IsHart() && App().fingerPrintView) PostMessage(App().fingerPrintView, WM_ZERO_CAL_DONE);
    }
    void UpdateButtons() override {
        PageOf::UpdateButtons();
        // Stop is also offered when the outcome can't be told, because a zero may then still be
        // running in the transmitter.
        Offer(ZeroDialog::Stop, IsBusy() || !CanTellOutcome());
        Offer(RestorePrior, g_prior.Get() && !IsBusy());
        Offer(RestoreFactory, !IsBusy());
    }

private:
    void OnStop() {
        // Set before the request goes out, since a stop may act although its answer is lost. The
        // end must then be judged by the offset in any case.
        m_isStopAsked = true;
        const DWORD result = ActAndTell(*this, ZeroDialog::Stop, true,
                                        [this] { return Undisturbed([this] { return group().StopAutoZero(); }); });
        // The stop was accepted, but nobody is following the zero, so GoodOutcome will not be
        // asked for the closing text. The user gets the cautious one here.
        if (!result && !IsFollowing()) Say(LoadString(IDS_STOP_UNKNOWN));
        Report(result);
    }
    void OnRestorePrior() {
        const std::optional<float> prior = g_prior.Get();
        // Each step runs only if the one before it succeeded: a value kept for this connection,
        // the user's consent, then the write. The message therefore appears only after a restore
        // that worked.
        if (prior && AskBeforeWrite() && Perform([&] { return group().RestorePriorZero(*prior); }, Offset))
            Say(LoadString(IDS_PRIOR_RESTORED));
    }
    void OnRestoreFactory() {
        if (AskBeforeWrite() && Perform([this] { return group().RestoreFactoryZero(); }, Offset))
            Say(LoadString(IDS_FACTORY_RESTORED));
    }
    float m_atStart = 0;  // the offset, when the latest one began
    bool m_isStopAsked = false;
};

// The zero dialog for groups that can only start one. It keeps no prior offset, so a zero started
// here leaves g_prior as it was. The base depends on a template parameter, which is why its names
// must be reached through StartOnly:: and this->.
template <class Group, const DialogTemplate& Template>
struct StartOnly : PageOf<Group, CalibrationDialog> {
    StartOnly() : StartOnly::PageOf(Template, IDS_CAL_ZERO) {}
    DWORD StartCalibration() override { return this->group().PerformAutoZero(); }
};

const OfferScreen<CalFlow> kOffer("CalFlow");
const OfferScreen<StartOnly<CalFlowSornGroup, kSornDialog>> kOfferSorn("CalFlowSorn");
const OfferScreen<StartOnly<CalFlowWendGroup, kWendDialog>> kOfferWend("CalFlowWend");
}  // namespace
