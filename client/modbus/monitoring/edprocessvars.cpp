// The variables of enhanced density, and the curve that they are computed with.
#include "catalogue/units.h"
#include "client/device/access/busy.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/putback.h"
#include "client/modbus/monitoring/monitoringgroup.h"
#include "client/views/monitoring/edprocessvars.h"

namespace {
using namespace EdProcessVarsDialog;
constexpr Register kMode = "wnc40524_EnhancedDensityMode", kActiveCurve = "wnc40523_ActiveCalculationCurve",
                   kCurveIndex = "wnc40527_CurveConfigurationIndex";

// What both groups below share. They differ in the registers that describe the curve, which each
// hands to the constructor, and in how the active curve is reached.
template <class Kind>
class EdVariables : public MonitoringGroup<Kind> {
public:
    int GetEDMode() override { return this->ValueOf(kMode); }
    // Builds the curve from the values that the items hold and asks the device for nothing, so
    // ReadCurve or a read of the group has to come first.
    IEDProcessVars::Curve GetCurve() override {
        IEDProcessVars::Curve curve{this->ValueOf(kActiveCurve), {}, {}};
        // A name may be spread over several registers. The parts are joined in the order of the
        // list, with nothing between them.
        for (const Register part : m_curve.name) curve.name += TextOf(part);
        // These two codes have no name of their own to look up, so the unit's text comes from the
        // device. For the other codes the name comes from the catalogue table.
        if (const int unit = this->ValueOf(m_curve.unit); unit == kSpecialUnit || unit == kNoStandardUnit)
            curve.concentrationUnit = TextOf(m_curve.unitText);
        else
            Session().Find(L"EDConcentrationCode", L"Name", unit, curve.concentrationUnit);
        return curve;
    }

protected:
    struct CurveRegisters {
        std::vector<Register> name;
        Register unit, unitText;
    };
    explicit EdVariables(CurveRegisters curve) : m_curve(std::move(curve)) {
        using namespace Variable;
        // Gives the control that shows the unit in the row of a variable.
        const auto unit = [](int variable) { return RowOf(variable).unit; };
        this->BindUnit(kVolumeFlowUnit, {unit(EdStandardVolumeFlow), unit(EdNetVolumeFlow)});
        // One register holds the unit of totals and inventories alike, so its text goes to four
        // controls.
        this->BindUnit(kVolumeTotalUnit, {unit(EdStandardVolumeTotal), unit(EdStandardVolumeInventory),
                                          unit(EdNetVolumeTotal), unit(EdNetVolumeInventory)});
        this->BindUnit(kMassFlowUnit, {unit(EdNetMassFlow)});
        this->BindUnit(kMassTotalUnit, {unit(EdNetMassTotal), unit(EdNetMassInventory)});
        this->BindUnit({"wnc40040_DensityUnitCode", L"DensityUnit"}, {unit(EdDensityAtReference)});
        // Both lamps look at the same register, each through its own mask: 0x0100 is bit 8 and
        // 0x0040 is bit 6.
        this->bind("wbf30422", {Extrapolation}, ShowStatusBit{0x0100});
        this->bind("wbf30422", {BadFit}, ShowStatusBit{0x0040});
        this->bind(kMode);
        // Bound without controls: GetCurve and ReadCurve need these items, though no control shows
        // them directly.
        for (const Register part : CurveItems()) this->bind(part);
    }
    // Returns zero when the curve has been read, after which GetCurve may be called.
    DWORD ReadCurve() {
        std::vector<CString> ids;
        for (const Register part : CurveItems()) ids.push_back(QorGroup::IdOf(part));
        return this->ReadItemsById(ids);
    }

private:
    // Binding and reading both use this list, so a register that GetCurve needs must be added here
    // to be bound and refreshed.
    std::vector<Register> CurveItems() const {
        std::vector<Register> items = m_curve.name;
        items.insert(items.end(), {kActiveCurve, m_curve.unit, m_curve.unitText});
        return items;
    }
    CString TextOf(Register r) const {
        CString text;
        if (const ClientSideItem* item = this->FindItem(r)) item->GetValueText(text);
        return text;
    }
    const CurveRegisters m_curve;
};
}  // namespace

/// A standard core tells of one curve at a time: the one selected for configuration.
class QorGroupEDProcessVars : public EdVariables<EDProcessVarsGroup> {
public:
    QorGroupEDProcessVars()
        : EdVariables(
              {{"str40557_CurveNName_Str12"}, "wnc40570_CurveNConcUnitsCode", "str40573_CurveNConcUnits_Str8"}) {
        // BindForWriting takes the index out of the regular reading, but ReadIndex still reads it
        // on request, by its id.
        BindForWriting(kCurveIndex);
    }
    // If another curve is selected than the active one, the selection is moved, the curve read and
    // the selection put back: with 2 selected and 0 active, it writes 0, reads, then writes 2. A
    // curve that can't be read leaves *out empty and still returns 0. An error comes back only
    // from putting the index back, and a refused selection needs no putting back.
    DWORD ReadActiveCurve(Curve* out) override {
        *out = {};
        const int selected = ReadIndex(kCurveIndex), active = ReadIndex(kActiveCurve);
        if (selected < 0 || active < 0) return 0;
        // The registers already describe the active curve, so nothing has to be written.
        if (selected == active) {
            if (!ReadCurve()) *out = GetCurve();
            return 0;
        }
        // No return may come between this line and RestoreActiveState, or the group would stay
        // inactive.
        SetActive(false);  // the other curve's name would pass for a change
        const DWORD selection = SelectCurve(active);
        if (!selection && !ReadCurve()) *out = GetCurve();
        // Without an answer the selection may have been taken all the same.
        const DWORD result =
            IsRefusal(selection) ? 0 : PutIndexBack(*this, IdOf(kCurveIndex), selected, Session().GetCurveWriteDelay());
        // The items still hold the texts of the other curve. They are read anew before the group
        // becomes active again.
        ReadCurve();
        RestoreActiveState();
        return result;
    }

private:
    // Gives -1 for a failed read, which the caller tells from a real index by its sign.
    int ReadIndex(Register index) { return ReadItemById(IdOf(index)) ? -1 : ValueOf(index); }
    // Waits after a successful write, so that the curve isn't read before the device has had time
    // to change it. A failed write returns at once.
    DWORD SelectCurve(int index) {
        const DWORD result = WriteItemValue(IdOf(kCurveIndex), VARIANT(index));
        if (!result) PauseForDevice(Session().GetCurveWriteDelay());
        return result;
    }
};

class QorGroupEDProcessVarsNickel : public EdVariables<EDProcessVarsNickelGroup> {
public:
    // The name comes in two parts, which GetCurve joins in this order. No index is bound for
    // writing, as this group doesn't move a selection.
    QorGroupEDProcessVarsNickel()
        : EdVariables({{"str42950_OriginalActiveCurveName_Str12", "str42956_ExtendedActiveCurveName_Str12"},
                       "wnc42967_ActiveCurveUnitCode",
                       "str42968_ActiveCurveUnit_Str8"}) {
        leaveSlots();  // it publishes these variables itself
    }
};

static const OfferGroups<QorGroupEDProcessVars, QorGroupEDProcessVarsNickel> offered;
