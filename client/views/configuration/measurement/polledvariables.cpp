// The tab "Polled Variables": the transmitter asks other devices on its loop for pressure and temperature.
#include "client/views/configuration/measurement/polledvariables.h"
#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/shell/page/pagerows.h"
#include "platform/ui/readout.h"

namespace {
using namespace PolledVariablesDialog;
const ClientText IDS_CONFIG_POLLED_VARS(10029, L"Configuration - Polled Variables");

constexpr const wchar_t* kNothingToPoll =
    L"Neither external temperature nor external Pressure is enabled.   This tab will become functional when either is "
    L"enabled.";
// Shared by both templates, so the ids of the first variable are the same on either page.
constexpr Line kFirstBox = Box(1480, L"Polled Variable 1"), kFirstTag = Row({1471, L"External Tag:"}, edit(Tag1));
constexpr Line kLines[] = {
    kFirstBox,
    Row({1759, L"Polling Control:"}, codes(Control1, L"PollingControlCode_Veyra", Wide)),
    kFirstTag,
    Row({1758, L"Variable Type:"}, codes(Type1, L"ProcVar_PollVarType", Wide)),
    Measured({1760, L"Current Value:"}, Value1, Unit1),
    Row({Note1, kNothingToPoll, Note}),
    EndBox(),
    Box(Box2, L"Polled Variable 2"),
    Row({1765, L"Polling Control:"}, codes(Control2, L"PollingControlCode_Veyra", Wide)),
    Row({1475, L"External Tag:"}, edit(Tag2)),
    Row({1766, L"Variable Type:"}, codes(Type2, L"ProcVar_PollVarType", Wide)),
    Measured({1767, L"Current Value:"}, Value2, Unit2),
    Row({Note2, kNothingToPoll, Note}),
    EndBox(),
    kPageButtons,
};
constexpr Line kTarn[] = {
    kFirstBox,    Row({1759, L"Polling Control:"}, codes(Control1, L"PollingControlCode_Not_Veyra", Wide)),
    kFirstTag,    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{220, L"Polled Variables", kLines}, kTarnDialog{221, L"Polled Variables", kTarn};

// Gives both pages the title and the check of the tags, each against the limit of 8 characters.
class ConfigPolledVarsBase : public ConfigPage {
public:
    ConfigPolledVarsBase(const DialogTemplate& t, ScreenGroup<> group)
        : ConfigPage(t, IDS_CONFIG_POLLED_VARS, std::move(group)) {}
    void DoDataExchange(CDataExchange& dx) override {
        constexpr int kTagLength = 8;
        for (const int tag : {Tag1, Tag2}) CheckLength(dx, tag, kTagLength);
    }
};
}  // namespace

class ConfigPolledVars : public PageOf<ConfigPolledVarsGroup, ConfigPolledVarsBase> {
public:
    ConfigPolledVars() : PageOf(kDialog) {}

protected:
    void UpdateControls() override {
        // Compared with "at least", so revision 24 does not get the second control and 25 does.
        constexpr int kFirstRevisionWithTwo = 25;
        const ClientSideItem* control = group().FindItemByControl(Control1);
        // A group without this item does not count as lost; an item that exists but has no good
        // value does.
        const bool isLost = control && !control->HasGoodValue();  // then nobody knows, and edits stay in sight
        // A lost value counts as used, so the note that nothing is enabled does not appear just
        // because the transmitter failed to answer.
        const bool isUsed = isLost || group().IsPressureCompensationEnabled() || group().IsExternalTemperatureEnabled();
        // On this model one polling control governs both variables, which changes the rules for
        // the second box below.
        const bool hasOneControl = Connected().Is("Fjorda FjordFilling");
        const bool pollsFirst = CodeOf(Control1) != kNotPolled;
        // With a single control the second variable follows the first; otherwise its own control
        // decides.
        const bool pollsSecond = hasOneControl ? pollsFirst : CodeOf(Control2) != kNotPolled;
        // The notes replace the polling rows: they appear exactly when those rows have nothing to
        // act on.
        ShowIf(!isUsed, {Note1, Note2});
        ShowIf(isUsed, RowsOf({Control1}));
        ShowIf(isUsed && !hasOneControl && Connected().GetSoftwareRevision() >= kFirstRevisionWithTwo,
               RowsOf({Control2}));
        // The second box disappears in one case: polling is in use, one control governs both
        // variables and it is off. When nothing is in use the box stays, because it frames the
        // second note.
        ShowIf(!(isUsed && hasOneControl && !pollsFirst), {Box2});
        ShowVariable(isUsed && pollsFirst, Tag1, Type1, Value1);
        ShowVariable(isUsed && pollsSecond, Tag2, Type2, Value2);
    }

private:
    // Applies the same rules to either variable, so the two boxes cannot drift apart.
    void ShowVariable(bool isPolled, Id tag, Id type, Id value) {
        ShowIf(isPolled, RowsOf({tag, type, value}));
        // The value needs a chosen type that is not waiting to be written. If the user changes the
        // type from pressure to temperature, the reading on screen is still a pressure, so it is
        // hidden until the new type is applied.
        ShowIf(CodeOf(type) != Variable::None && !IsHot({type}), RowsOf({value}));  // it is still the former variable's
    }
};

struct ConfigPolledVarsTarn : PageOf<ConfigPolledVarsTarnGroup, ConfigPolledVarsBase> {
    ConfigPolledVarsTarn() : PageOf(kTarnDialog) {}
    void UpdateControls() override {
        const int control = CodeOf(Control1);
        // On a Tarn, codes 5 and 6 take the value from a milliamp input, so there is no device to
        // name by a tag. Other models with this page show the tag for any code but 0.
        ShowIf(control != kNotPolled && !(Connected().Is("Tarn") && IsMilliampInput(control)), RowsOf({Tag1}));
    }
};

static const OfferScreen<ConfigPolledVars> kOffer("ConfigPolledVars");
static const OfferScreen<ConfigPolledVarsTarn> kOfferTarn("ConfigPolledVarsTarn");
