/*
 * Shows for each discrete output whether it is on and whether it is fixed, and sends the command
 * that fixes it in a state. The outputs' alarms and controls are two tables walked with one index,
 * up to the number of outputs that the transmitter has. Questions about channel assignments go on
 * to m_channels.
 */
#include "client/hart/calibration/calibrationgroup.h"
#include "client/hart/connect/channelassignments.h"
#include "client/views/calibration/outputs/discrete.h"

template <class Kind>
class HartFixDiscrete : public HartCalibrationGroup<Kind> {
public:
    HartFixDiscrete() {
        m_channels.AddChannelItems();
        for (int i = 0; i < DiscreteOutputCount(); ++i) {
            // The word `template` is needed because BindBit lies in a dependent base and gets an
            // explicit argument; the next call uses the default display.
            this->template BindBit<ShowBitState>(kOutputAlarms[i].on, FixDODialog::kOutputs[i].state);
            this->BindBit(kOutputAlarms[i].fixed, FixDODialog::kOutputs[i].fixed);
        }
        this->whole(m_fix);
    }
    DWORD ReadChannelBAssignment(int* out) override { return m_channels.ReadChannelBAssignment(out); }
    int GetChannelBAssignment() override { return m_channels.GetChannelBAssignment(); }
    DWORD FixDiscreteOutput(int output, int state) override { return this->execute(m_fix, {output, state}); }

protected:
    HartQorGroupFixDOHelper m_channels{*this};

private:
    C174_EnterExitFixedDiscreteOutputMode m_fix{*this};
};

// Adds channel C, which the Pike group doesn't answer for here.
class HartQorGroupFixDO : public HartFixDiscrete<FixDOGroup> {
public:
    DWORD ReadChannelCAssignment(int* out) override { return m_channels.ReadChannelCAssignment(out); }
    int GetChannelCAssignment() override { return m_channels.GetChannelCAssignment(); }
};
class HartQorGroupFixDOPike : public HartFixDiscrete<FixDOPikeGroup> {};

static const OfferGroups<HartQorGroupFixDO, HartQorGroupFixDOPike> offered;
