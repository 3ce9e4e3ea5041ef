// What the groups of this room bind again and again.
#pragma once
#include "catalogue/openregisters.h"
#include "client/device/displays/displays.h"

struct UnitRegister {
    Register code;
    const wchar_t* table;
};
inline constexpr UnitRegister kMassFlowUnit{"wnc40039_StdOrSpclMassFlowRateUnitCode", L"MassFlowUnit"},
    kMassTotalUnit{Open("wnc30045_StdOrSpclMassTotalOrInventUnitCode"), L"MassTotInvUnit"},
    kVolumeFlowUnit{"wnc40042_StdOrSpclVolumeFlowRateUnitCode", L"VolFlowUnit"},
    kVolumeTotalUnit{"wnc30046_StdOrSpclVolumeTotalOrInventUnitCode", L"VolTotInvUnit"};

template <class Kind>
class MonitoringGroup : public Kind {
protected:
    void BindUnit(const UnitRegister& unit, Controls controls) {
        this->bind(unit.code, controls, ShowUnitCode{unit.table});
    }
    /// Never read. Its buttons are disabled when the transmitter lacks it, or it has no number.
    void BindForWriting(Register target, Controls buttons = {}) {
        if (ClientSideItem* item = this->bind(target, buttons)) item->isActive = item->isValueRequired = false;
    }
    DWORD Switch(Register coil, bool on = true) { return this->WriteItem(this->FindItem(coil), VARIANT(on)); }
};
