// The tab "Pressure": compensation, and the pressure that it works with.
#include "client/views/configuration/measurement/pressure.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/measurement/polledvariables.h"

namespace {
using namespace PressureDialog;
using PolledVariablesDialog::IsMilliampInput, PolledVariablesDialog::kNotPolled;
const ClientText IDS_CONFIG_PRESSURE(10028, L"Configuration - Pressure");

// Included by all three layouts, so CalPressure exists on each of these pages.
constexpr Line kValues[] = {
    Box(-1, L"Pressure Compensation Values"),
    Row({-1, L"Flow Factor:"}, edit(FlowFactor), {-1, L"% per PSI"}),
    Row({-1, L"Dens Factor:"}, edit(DensityFactor), {-1, L"g/cm3 per PSI"}),
    Row({-1, L"Cal Pressure:"}, edit(CalPressure), {CalPressureUnit, L"Units"}),
    EndBox(),
};
// Opens a box without closing it, so each template that uses it has to add an EndBox after its own
// rows.
constexpr Line kOptions = Box(-1, L"Pressure Configuration Options");
constexpr Line kUnits = Row({-1, L"Pressure Units:"}, codes(PressureUnits, L"PressureUnit"));
constexpr Line kPlain[] = {Use(kValues), kOptions, kUnits, EndBox(), kPageButtons};
constexpr Line kExternal[] = {
    Use(kValues), kOptions,     kUnits, Row({-1, L"External Pressure:"}, edit(External), {ExternalUnit, L"Units"}),
    EndBox(),     kPageButtons,
};
constexpr Line kInput[] = {
    Use(kValues),
    kOptions,
    kUnits,
    Row({-1, L"4 mA Pressure:"}, edit(PressureAt4mA), {PressureAt4mAUnit, L"Units"}),
    Row({-1, L"20 mA Pressure:"}, edit(PressureAt20mA), {PressureAt20mAUnit, L"Units"}),
    EndBox(),
    kPageButtons,
};
// The layouts differ in where the pressure comes from: the plain one has no edit for it, the
// second takes a fixed external pressure and the third the pressures at the two ends of a milliamp
// input.
constexpr DialogTemplate kPlainDialog{219, L"Pressure", kPlain}, kExternalDialog{218, L"Pressure", kExternal},
    kInputDialog{171, L"Pressure", kInput};

// Carries the title and the rules shared by the four pages. Derived pages that override
// UpdateControls call this one first and then add the condition for their own edits.
class ConfigPressureBase : public ConfigPage {
protected:
    ConfigPressureBase(const DialogTemplate& t, ScreenGroup<> group)
        : ConfigPage(t, IDS_CONFIG_PRESSURE, std::move(group)) {}
    void UpdateControls() override {
        // The list covers the pressure edits of all layouts, though no single layout has all of
        // them. Each is expressed in the pressure unit, so a change of unit affects them together.
        Lock({PressureUnits}, {CalPressure, External, PressureAt4mA, PressureAt20mA});
        ShowIf(HasItem(External), RowsOf({External}));
    }
};
}  // namespace

struct ConfigPressure : PageOf<ConfigPressureGroup, ConfigPressureBase> {
    ConfigPressure() : PageOf(kExternalDialog) {}
    void UpdateControls() override {
        ConfigPressureBase::UpdateControls();
        // A fixed pressure can be entered only while compensation is on and polling is off:
        // without compensation it has no effect, and with polling the pressure is read from
        // another device. Compensation on with a polling code of 5, for example, leaves the row
        // disabled.
        EnableIf(group().IsPressureCompensationEnabled() && group().GetPollingControlCode() == kNotPolled,
                 RowsOf({External}));
    }
};
// Needs no rules beyond those of the base, as the plain layout has neither an external pressure
// nor milliamp edits.
struct ConfigPressureRevLT20 : PageOf<ConfigPressureRevLT20Group, ConfigPressureBase> {
    ConfigPressureRevLT20() : PageOf(kPlainDialog) {}
};
struct ConfigPressureFBus_PBus_Cobalt : PageOf<ConfigPressureFBus_PBus_CobaltGroup, ConfigPressureBase> {
    ConfigPressureFBus_PBus_Cobalt() : PageOf(kExternalDialog) {}
    void UpdateControls() override {
        ConfigPressureBase::UpdateControls();
        // Unlike ConfigPressure, this page does not look at a polling code; compensation alone
        // decides.
        EnableIf(group().IsPressureCompensationEnabled(), RowsOf({External}));
    }
};
struct ConfigPressureTarn : PageOf<ConfigPressureTarnGroup, ConfigPressureBase> {
    ConfigPressureTarn() : PageOf(kInputDialog) {}
    void UpdateControls() override {
        ConfigPressureBase::UpdateControls();
        // The two pressures give the input's current its scale, so they are open for codes 5 and 6
        // and closed for any other source.
        EnableIf(IsMilliampInput(group().GetPollingControlCode()), RowsOf({PressureAt4mA, PressureAt20mA}));
    }
};

// Each class is offered under its own name as text; a renamed class needs its string checked
// against whatever asks for the screen by name.
static const OfferScreen<ConfigPressure> kOffer("ConfigPressure");
static const OfferScreen<ConfigPressureRevLT20> kOfferEarly("ConfigPressureRevLT20");
static const OfferScreen<ConfigPressureFBus_PBus_Cobalt> kOfferBus("ConfigPressureFBus_PBus_Cobalt");
static const OfferScreen<ConfigPressureTarn> kOfferTarn("ConfigPressureTarn");
