/*
 * Shows for each discrete output its state and whether it is fixed, and writes the state at which
 * one is to be fixed. FixDiscrete does this for both kinds of group: its constructor binds the
 * registers, and FixDiscreteOutput later finds them again by the output's number. QorGroupFixDO
 * adds the type assignments of channels B and C, which are read on request and then kept in their
 * items.
 */
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/outputs/discrete.h"

namespace {
constexpr Register kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                   kChannelC = "wnc41168_OutputChannelCTypeAssignment",
                   kFixes[] = {Open("w4xxxx_FixedDiscreteOutput1"), Open("w4xxxx_FixedDiscreteOutput2"),
                               Open("w4xxxx_FixedDiscreteOutput3")};
}

template <class Kind>
class FixDiscrete : public CalibrationGroup<Kind> {
public:
    FixDiscrete() {
        for (int i = 0; i < DiscreteOutputCount(); ++i) {
            const FixDODialog::Output& controls = FixDODialog::kOutputs[i];
            this->template BindBit<ShowBitState>(kOutputAlarms[i].on, controls.state);
            this->BindBit(kOutputAlarms[i].fixed, controls.fixed);
            // On, off and unfix share one register and differ only in the state sent, so they are
            // enabled or disabled together.
            this->BindAction(kFixes[i], {controls.on, controls.off, controls.unfix});
        }
    }
    DWORD FixDiscreteOutput(int output, int state) override {
        // Outputs count from 0: output 0 writes FixedDiscreteOutput1. The bound is the one the
        // constructor used, so a register that was never bound is refused here.
        if (output < 0 || output >= DiscreteOutputCount()) return QOR_E_NOT_SUPPORTED;
        return this->Send(kFixes[output], state);
    }
};

class QorGroupFixDO : public FixDiscrete<FixDOGroup> {
public:
    QorGroupFixDO() {
        for (const Register channel : {kChannelB, kChannelC}) BindAction(channel, {});  // read when asked for
    }
    DWORD ReadChannelBAssignment(int* out) override { return ReadChannel(kChannelB, out); }
    DWORD ReadChannelCAssignment(int* out) override { return ReadChannel(kChannelC, out); }
    // Gives what the last read left in the item. As the item is inactive, ReadChannelBAssignment
    // must come first to have a present value; the same holds for channel C.
    int GetChannelBAssignment() override { return ValueOf(kChannelB); }
    int GetChannelCAssignment() override { return ValueOf(kChannelC); }

private:
    DWORD ReadChannel(Register channel, int* out) {
        // A failed read puts -1 in out, so that the item's older value can't be taken for a new
        // one.
        const DWORD result = ReadItemById(IdOf(channel));
        *out = result ? -1 : ValueOf(channel);
        return result;
    }
};
class QorGroupFixDOPike : public FixDiscrete<FixDOPikeGroup> {};

static const OfferGroups<QorGroupFixDO, QorGroupFixDOPike> offered;
