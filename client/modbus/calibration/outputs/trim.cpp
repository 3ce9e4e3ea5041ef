/*
 * Trims a milliamp output at 4 and 20 mA, on top of what LevelGroup does to fix it at a level. The
 * output is fixed through FixOutput, and the current measured then goes to the trim register of
 * that point.
 */
#include "client/modbus/calibration/outputs/levelgroup.h"

namespace {
constexpr struct {
    Register at4, at20;
} kTrims[] = {
    {Open("sfp4xxxx_TrimMilliamp1At4mA"), Open("sfp4xxxx_TrimMilliamp1At20mA")},
    {Open("sfp4xxxx_TrimMilliamp2At4mA"), Open("sfp4xxxx_TrimMilliamp2At20mA")},
};
}  // namespace

template <class Kind, int Output>
class TrimGroup : public LevelGroup<Kind> {
public:
    // Fix is tied to three registers, the level's and both trims': the button is of use only when
    // all have a number.
    TrimGroup() : LevelGroup<Kind>(kMilliampLevels[Output - 1]) {
        for (const Register trim : {kTrims[Output - 1].at4, kTrims[Output - 1].at20})
            this->BindAction(trim, {FixDialog::Fix});
    }
    // Takes the current as measured, not the nominal 4 mA.
    DWORD Trim4mA(float measured) override { return this->Send(kTrims[Output - 1].at4, measured); }
    DWORD Trim20mA(float measured) override { return this->Send(kTrims[Output - 1].at20, measured); }
};
class QorGroupTrimMa1 : public TrimGroup<TrimMa1Group, 1> {};
class QorGroupTrimMa2 : public TrimGroup<TrimMa2Group, 2> {};

static const OfferGroups<QorGroupTrimMa1, QorGroupTrimMa2> offered;
