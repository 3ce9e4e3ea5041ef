// What the transmitter's outputs and events are doing. One class for each set of outputs.
#include "client/views/monitoring/outputlevels.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/channeltype.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <span>

namespace {
using namespace OutputLevelsDialog;
const ClientText IDS_OUTPUT_LEVELS(10005, L"Output Levels Dialog");
const ClientText IDS_MILLIAMP2(10313, L"Milliamp 2");
const ClientText IDS_MILLIAMP2_NOT_ASSIGNED(10314, L"Milliamp 2 - NOT ASSIGNED");
const ClientText IDS_FREQUENCY(10315, L"Frequency");
const ClientText IDS_FREQUENCY_NOT_ASSIGNED(10316, L"Frequency - NOT ASSIGNED");
const ClientText IDS_OUTPUT_LEVELS_TITLE(10701, L"Output Levels - ");

// Captions and units of the level rows, which are hidden or disabled together with their values.
enum : int {
    Milliamp2LevelLabel = 1425,
    Milliamp2LevelUnit = 1422,
    FrequencyLevelLabel = 1421,
    FrequencyLevelUnit = 1429
};
constexpr Line kMilliamp1Level = Row({1276, L"Level"}, Value(Milliamp1Level), {-1, L"mA"}),
               kFrequencyLevel =
                   Row({FrequencyLevelLabel, L"Level"}, Value(FrequencyLevel), {FrequencyLevelUnit, L"Hz"}),
               kClose = Buttons(Ctl<CButton>(IDCANCEL, L"Close"));
// Caption, light and state text come from one Lamp, so OnValuesShown can find the text that
// belongs to a light.
constexpr Line LampRow(const Lamp& lamp, const wchar_t* caption) {
    return Row({lamp.caption, caption}, Ctl<QorActivityPic>(lamp.light), {lamp.state});
}
constexpr Line kMilliamp1[] = {
    Box(1280, L"Milliamp 1"),
    kMilliamp1Level,
    Measured({Milliamp1Name, L"Value"}, Milliamp1Value, Milliamp1Unit),
    EndBox(),
};
constexpr Line kMilliamp2[] = {
    Box(Milliamp2Box, L"Milliamp 2"),
    Row({Milliamp2LevelLabel, L"Level"}, Value(Milliamp2Level), {Milliamp2LevelUnit, L"mA"}),
    Measured({Milliamp2Name, L"Value"}, Milliamp2Value, Milliamp2Unit),
    EndBox(),
};
constexpr Line kFrequency[] = {
    Box(FrequencyBox, L"Frequency"),
    kFrequencyLevel,
    Measured({FrequencyName, L"Value"}, FrequencyValue, FrequencyUnit),
    EndBox(),
};
// The event's caption is the title of its box here, so the row holds just the light and the state.
constexpr Line kEventBoxes[] = {
    Box(kEvents[0].caption, L"Event 1 - "), Row(Ctl<QorActivityPic>(kEvents[0].light), {kEvents[0].state}), EndBox(),
    Box(kEvents[1].caption, L"Event 2 - "), Row(Ctl<QorActivityPic>(kEvents[1].light), {kEvents[1].state}), EndBox(),
};
constexpr Line kDiscreteEventBox[] = {
    Box(DiscreteEventsBox, L"Discrete Events"),
    LampRow(kDiscreteEvents[0], L"Event 1"),
    LampRow(kDiscreteEvents[1], L"Event 2"),
    LampRow(kDiscreteEvents[2], L"Event 3"),
    LampRow(kDiscreteEvents[3], L"Event 4"),
    LampRow(kDiscreteEvents[4], L"Event 5"),
    EndBox(),
};
// Leaves the Frequency box open on purpose: a layout that uses this must add its own rows and then
// EndBox.
constexpr Line kFlowOnly[] = {
    Box(1280, L"Milliamp 1"),
    kMilliamp1Level,
    Measured({Milliamp1Name, L"Flow Value"}, Milliamp1Value, Milliamp1Unit),
    EndBox(),
    Box(FrequencyBox, L"Frequency"),
};
// Takes the controls of the frequency value under another caption, so it can't stand beside
// kFrequency in one dialog.
constexpr Line kTotalValue = Measured({FrequencyName, L"Total Value"}, FrequencyValue, FrequencyUnit);

constexpr Line kAnalogLines[] = {Use(kMilliamp1), Use(kFrequency), Use(kEventBoxes), kClose},
               kTarnLines[] = {Use(kMilliamp1), Use(kMilliamp2), Use(kFrequency), Use(kEventBoxes), kClose},
               kSornLines[] = {Use(kFlowOnly), kFrequencyLevel, kTotalValue, EndBox(), kClose},
               kWendLines[] = {Use(kFlowOnly), kTotalValue, EndBox(), kClose};
constexpr Line kPikeLines[] = {
    Use(kMilliamp1),
    Use(kMilliamp2),
    Use(kFrequency),
    Column(),
    Use(kDiscreteEventBox),
    Box(DiscreteOutputsBox, L"Discrete Outputs"),
    LampRow(kDiscreteOutputs[0], L"DO1"),
    LampRow(kDiscreteOutputs[1], L"DO2"),
    LampRow(kDiscreteOutputs[2], L"DO3"),
    EndBox(),
    kClose,
};
constexpr Line kFjordaLines[] = {
    Use(kMilliamp1),
    Use(kFrequency),
    Column(),
    Use(kDiscreteEventBox),
    Box(DiscreteOutputsBox, L"Discrete Outputs"),
    LampRow(kDiscreteOutputs[0], L"DO1"),
    EndBox(),
    kClose,
};
constexpr const wchar_t* kCaption = L"Output Levels";
constexpr DialogTemplate kAnalog{178, kCaption, kAnalogLines}, kTarn{192, kCaption, kTarnLines},
    kSorn{245, kCaption, kSornLines}, kWend{256, kCaption, kWendLines}, kPike{274, kCaption, kPikeLines},
    kFjorda{315, kCaption, kFjordaLines};

// Common part of the output-level views, with the dialog fixed at compile time. Derived classes
// override ShowAssignments to hide what the transmitter's channels aren't used for; the lamps are
// handled here for all layouts.
template <const DialogTemplate& Dialog>
class OutputLevels : public WinFormView {
public:
    explicit OutputLevels(ScreenGroup<> group)
        : WinFormView(Dialog, IDS_OUTPUT_LEVELS, IDS_OUTPUT_LEVELS_TITLE, true, std::move(group)) {}
    bool OnMessage(MSG& m) override {
        return On(m, this).Clicked(IDCANCEL, &OutputLevels::OnCloseView) || WinFormView::OnMessage(m);
    }

protected:
    // Makes the first pass at opening, so assignments and lamps are right without waiting for
    // another update.
    void OnInitialUpdate() override {
        WinFormView::OnInitialUpdate();
        OnValuesShown();
    }
    // Called at the start of each OnValuesShown. By default it leaves the dialog as laid out.
    virtual void ShowAssignments() {}
    // Until a channel is read it may have any use; while the transmitter is silent it has its last one.
    bool IsChannelB(int use) { return Follow(m_channelB, m_device.GetChannelBAssignment(), use); }
    bool IsChannelC(int use) { return Follow(m_channelC, m_device.GetChannelCAssignment(), use); }
    // Asks channel C before the || so that its last known use is updated even when channel B
    // already matches. Written as one expression, C would be skipped then and could later answer
    // with an outdated use.
    bool IsAnyChannel(int use) {
        const bool isChannelC = IsChannelC(use);
        return IsChannelB(use) || isChannelC;
    }
    // The box stays visible and says that the output isn't assigned; just its contents disappear.
    void ShowMilliamp2(bool isAssigned) {
        SetDlgItemText(Milliamp2Box, LoadString(isAssigned ? IDS_MILLIAMP2 : IDS_MILLIAMP2_NOT_ASSIGNED));
        ShowItems(
            {Milliamp2LevelLabel, Milliamp2Level, Milliamp2LevelUnit, Milliamp2Name, Milliamp2Value, Milliamp2Unit},
            isAssigned);
    }
    void ShowFrequency(bool isAssigned) {
        SetDlgItemText(FrequencyBox, LoadString(isAssigned ? IDS_FREQUENCY : IDS_FREQUENCY_NOT_ASSIGNED));
        ShowItems(kFrequencyControls, isAssigned);
    }
    // Shared by ShowFrequency, which hides these, and the analog view, which disables them.
    static constexpr std::initializer_list<int> kFrequencyControls = {
        FrequencyLevelLabel, FrequencyLevel, FrequencyLevelUnit, FrequencyName, FrequencyValue, FrequencyUnit};
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();

private:
    static constexpr int kUnread = -1;
    // Remembers the last use that was read. Starting at -1, every use matches; after a reading of
    // 3 just 3 matches, and a later -1 leaves the 3 in place, so outputs don't flicker when the
    // connection drops.
    static bool Follow(int& channel, int now, int use) {
        if (now != kUnread) channel = now;
        return channel == use || channel == kUnread;
    }
    // Final, so that a derived view can't lose the lamp handling; it changes ShowAssignments
    // instead.
    void OnValuesShown() final {
        ShowAssignments();
        // Goes through the lamps of all layouts and skips those whose state text this dialog
        // lacks. The test must use the state's id: the lights 1342 and 1343 belong to both kinds
        // of events, while the state ids differ.
        for (const auto lamps : {std::span<const Lamp>(kEvents), {kDiscreteEvents}, {kDiscreteOutputs}})
            for (const Lamp& lamp : lamps)
                if (CWnd* state = GetDlgItem(lamp.state)) {
                    // The text goes stale together with its light. A dialog that has the state
                    // text must have the light as well, since that is used without a test.
                    MarkStale(*state, IsStale(*GetDlgItem(lamp.light)));
                    const ClientSideItem* item = GetGroup()->FindItemByControl(lamp.light);
                    // An item without a value gets a blank text, so no earlier state stays beside
                    // the light.
                    if (item && item->GetValue().vt == VT_EMPTY) state->SetWindowText(L"");
                }
    }
    // Posted, not sent, so the click handler has returned before the frame starts to close and
    // takes this view with it.
    void OnCloseView() { PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE); }
    int m_channelB = kUnread, m_channelC = kUnread;
    // The base has taken over the group by the time this is set. A group that doesn't implement
    // IOutputLevels makes the cast throw.
    IOutputLevels& m_device = dynamic_cast<IOutputLevels&>(*GetGroup());
};
}  // namespace

// Follows no channel. For a density-only device the frequency controls are disabled once at
// opening but stay visible; ShowAssignments does nothing here, so no later pass undoes that.
class OutputLevelsAnalog : public PageOf<OutputLevelsAnalogGroup, OutputLevels<kAnalog>> {
    void OnInitialUpdate() override {
        OutputLevels::OnInitialUpdate();
        if (!m_transmitter->Is("Larki Larka") || !m_transmitter->Has(Option::DensityOnlyDevice)) return;
        SetDlgItemText(FrequencyBox, LoadString(IDS_FREQUENCY_NOT_ASSIGNED));
        EnableItems(kFrequencyControls, false);
    }
};
// Serves models with configurable channels and models without. Where there is no choice, the
// output is shown whatever the channels report.
class OutputLevelsPike : public PageOf<OutputLevelsPikeGroup, OutputLevels<kPike>> {
    void ShowAssignments() override {
        const QorTransmitter& t = *m_transmitter;
        const bool hasChoice = t.Is("Kavikc") || (t.Is("Fjorda") && t.HasSafeOutputs());
        // With this option the whole group of discrete events goes: the box and the three controls
        // of every lamp.
        const bool hasEvents = !t.Has(Option::FrequencyInputOnly);
        ShowItems({DiscreteEventsBox}, hasEvents);
        for (const Lamp& lamp : kDiscreteEvents) ShowItems({lamp.caption, lamp.light, lamp.state}, hasEvents);
        // Without a choice the channel isn't even asked. With one, milliamp 2 depends on channel B
        // alone, while the frequency below may be on B or C.
        ShowMilliamp2(!hasChoice || IsChannelB(ChannelType::MilliampOutput));
        ShowFrequency(!t.Is("Kavikc Kaviki Fjorda") || IsAnyChannel(ChannelType::FrequencyOutput));
    }
};
// The channel that carries the frequency depends on the model: C for the first one tested, B for
// the three listed next; other models show it unconditionally.
class OutputLevelsFjorda : public PageOf<OutputLevelsFjordaGroup, OutputLevels<kFjorda>> {
    void ShowAssignments() override {
        if (m_transmitter->Is("Brent")) return ShowFrequency(IsChannelC(ChannelType::FrequencyOutput));
        ShowFrequency(!m_transmitter->Is("Kavika Fjorda FjordFilling") || IsChannelB(ChannelType::FrequencyOutput));
    }
};
class OutputLevelsKavikc : public PageOf<OutputLevelsKavikcGroup, OutputLevels<kTarn>> {
    void ShowAssignments() override {
        ShowMilliamp2(IsChannelB(ChannelType::MilliampOutput));
        ShowFrequency(IsAnyChannel(ChannelType::FrequencyOutput));
    }
};
// Has the same group and dialog as OutputLevelsKavikc, but milliamp 2 stays visible whatever
// channel B is used for.
class OutputLevelsIS : public PageOf<OutputLevelsKavikcGroup, OutputLevels<kTarn>> {
    void ShowAssignments() override { ShowFrequency(IsAnyChannel(ChannelType::FrequencyOutput)); }
};

static const OfferScreen<OutputLevelsAnalog> kAnalogScreen("OutputLevelsAnalog");
static const OfferScreen<OutputLevelsPike> kPikeScreen("OutputLevelsPike");
static const OfferScreen<OutputLevelsFjorda> kFjordaScreen("OutputLevelsFjorda");
static const OfferScreen<OutputLevelsKavikc> kKavikcScreen("OutputLevelsKavikc");
static const OfferScreen<OutputLevelsIS> kISScreen("OutputLevelsIS");
// This and the next two follow no channel assignment, so they use the template directly without a
// class of their own.
static const OfferScreen<PageOf<OutputLevelsTarnGroup, OutputLevels<kTarn>>> kTarnScreen("OutputLevelsTarn");
static const OfferScreen<PageOf<OutputLevelsSornGroup, OutputLevels<kSorn>>> kSornScreen("OutputLevelsSorn");
static const OfferScreen<PageOf<OutputLevelsWendGroup, OutputLevels<kWend>>> kWendScreen("OutputLevelsWend");
