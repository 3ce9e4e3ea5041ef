// "Fix Discrete Output": each output that the model and its channels have is switched on, off, or left to itself.
#include "client/device/kinds/channeltype.h"
#include "client/shell/screen/windialog.h"
#include "client/views/calibration/outputs/discrete.h"
#include "client/views/calibration/outputs/fixedoutput.h"
#include "client/views/calibration/rows.h"

namespace {
using FixDODialog::kOutputs, FixDODialog::State;
const ClientText IDS_FIX_DISCRETE_OUTPUT(L"Fix Discrete Output");

constexpr const wchar_t *kNames[] = {L"Discrete Output 1", L"Discrete Output 2", L"Discrete Output 3"},
                        *kFixed[] = {L"DO1 Fixed (red=fixed, green=unfixed)", L"DO2 Fixed (red=fixed, green=unfixed)",
                                     L"DO3 Fixed (red=fixed, green=unfixed)"};
// The two captions have no entry in kOutputs; their ids are counted from the group box. A box with
// id 100 would have its captions at 104 and 105, so these must stay free in the dialog.
constexpr int StateLabel(int output) { return kOutputs[output].box + 4; }
constexpr int FixedLabel(int output) { return kOutputs[output].box + 5; }
template <int N>
constexpr Line kOutput[] = {
    Box(kOutputs[N].box, kNames[N]),
    Row({StateLabel(N), L"Present output:"}, Value(kOutputs[N].state), button(kOutputs[N].on, L"On"),
        button(kOutputs[N].off, L"Off"), button(kOutputs[N].unfix, L"Unfix")),
    ActivityLight({FixedLabel(N), kFixed[N]}, kOutputs[N].fixed),
    EndBox(),
};
// All three outputs are always in the template. Those the model lacks are hidden when the dialog
// opens.
constexpr Line kLines[] = {
    Paragraph(-1, L"Make safe what the outputs switch. Then fix them on or off. Closing this window releases them."),
    Use(kOutput<0>),
    Use(kOutput<1>),
    Use(kOutput<2>),
    Buttons(button(IDCANCEL, L"Close")),
};
constexpr DialogTemplate kDialog{1917, L"Fix Discrete Output", kLines};

// Turns button clicks into holds and releases of three FixedOutput objects, and gives back on
// closing whatever is still held. Derived pages decide through Has which outputs are shown.
class FixDOBase : public WinDialog {
public:
    explicit FixDOBase(ScreenGroup<> group) : WinDialog(kDialog, IDS_FIX_DISCRETE_OUTPUT, std::move(group)) {}
    bool OnMessage(MSG& m) override {
        // Released here and not in the destructor, while the window and its group still exist, as
        // the release is sent through the group. Leave does nothing for an output that isn't held.
        if (m.message == WM_DESTROY) {
            BeginClosing();
            for (FixedOutput& output : m_outputs) output.Leave();
        }
        // The high word of wParam is the notification and the low word the control's id. Clicks on
        // other buttons, such as Close, go on to the base class.
        if (m.message == WM_COMMAND && m.wParam >> 16 == BN_CLICKED && OnButton(int(m.wParam & 0xFFFF))) return true;
        return WinDialog::OnMessage(m);
    }

protected:
    // A cast across from the group's class to the interface it also implements. As a reference
    // cast it throws if the group has no such interface, and never yields null.
    ICalFixDO& Group() const { return dynamic_cast<ICalFixDO&>(*GetGroup()); }
    // Outputs count from 0: with two of them, 0 and 1 are shown and 2 is hidden. First called from
    // OnInitDialog, when the object is complete, so an override takes effect.
    virtual bool Has(int output) { return output < DiscreteOutputCount(); }
    bool OnInitDialog() override {
        WinDialog::OnInitDialog();
        for (int i = 0; i < 3; ++i) {
            const FixDODialog::Output& o = kOutputs[i];
            ShowItems({o.box, StateLabel(i), o.state, o.on, o.off, o.unfix, FixedLabel(i), o.fixed}, Has(i));
        }
        return true;
    }
    // Empty, so that the Enter key doesn't close the window and thereby release the outputs.
    void OnOK() override {}

private:
    // The release callback copies i, as the parameter is gone by the time it is called. Both
    // callbacks keep this, so the page has to stay at its address.
    FixedOutput Output(int i) {
        return {*this, m_contextId, IDS_DISCRETE_OUTPUTS[i], [this] { return AskBeforeWrite(); },
                [=, this] { return Send(i, State::Released); }};
    }
    /// Whatever becomes of it, what the screen shows of the output isn't live any more.
    DWORD Send(int output, State state) {
        const DWORD result = Group().FixDiscreteOutput(output, state);
        ReadAnew({kOutputs[output].state, kOutputs[output].fixed});
        return result;
    }
    bool OnButton(int id) {
        for (int i = 0; i < 3; ++i) {
            const auto& buttons = kOutputs[i];
            if (id != buttons.on && id != buttons.off && id != buttons.unfix) continue;
            const bool isOn = id == buttons.on;
            // Captures by reference, which is enough because Hold has finished with it when it
            // returns.
            const auto fix = [&] { return Send(i, isOn ? State::On : State::Off); };
            FixedState state{L'"' + GetDlgItemText(id) + L'"'};
            // The signs by which the fixed state can be recognised: for On both lamps are lit, for
            // Off the "fixed" lamp is lit and the state lamp is not.
            state.AddLamp(GetGroup()->FindItemByControl(buttons.fixed));
            state.AddLamp(GetGroup()->FindItemByControl(buttons.state), isOn);
            id == buttons.unfix ? m_outputs[i].Release() : m_outputs[i].Hold(state, fix);
            return true;
        }
        return false;
    }
    // Initialised after the base class, whose context id Output uses. FixedOutput registers its
    // own address while it holds an output, so the elements must not be moved.
    FixedOutput m_outputs[3] = {Output(0), Output(1), Output(2)};
};
using FixDO = PageOf<FixDOGroup, FixDOBase>;
using FixDOPike = PageOf<FixDOPikeGroup, FixDOBase>;

/// Output 1 is on channel B, output 2 on channel C. A model with one output has it on either.
class FixDOConfigIO : public FixDO {
    bool Has(int output) override {
        if (!FixDO::Has(output)) return false;
        // With a single output the channels don't matter, so it is shown without asking the
        // transmitter.
        if (!FixDO::Has(1)) return true;
        int assignment = -1;
        // A result other than 0 means that the assignment couldn't be read; the one the session
        // already knows then replaces it. Output 1 of a two-output model, for instance, is shown
        // if channel C is assigned as a discrete output by either source.
        if (output == 0 ? Group().ReadChannelBAssignment(&assignment) : Group().ReadChannelCAssignment(&assignment)) {
            const auto t = Session().GetTransmitter();  // what the menu went by
            assignment = output == 0 ? t->GetChannelBAssignment() : t->GetChannelCAssignment();
        }
        return assignment == ChannelType::DiscreteOutput;
    }
};

// Nothing here refers to these three again: it is their construction at program start that counts.
// The names are looked up as text, so they can't be changed here alone.
const OfferScreen<FixDO> kOffer("FixDO");
const OfferScreen<FixDOPike> kOfferPike("FixDOPike");
const OfferScreen<FixDOConfigIO> kOfferConfigIO("FixDOConfigIO");
}  // namespace
