/*
 * Fixes a milliamp or frequency output at a level and shows whether it is fixed. LevelGroup does
 * the reading and writing; the templates here choose its registers and the status bits. The
 * concrete groups only combine a view's group with an output number, and the Tarn ones are wrapped
 * in OfOstra for two more bits.
 */
#include "client/modbus/calibration/outputs/levelgroup.h"

using namespace FixDialog;

template <class Kind, int Output>
class FixMilliamps : public LevelGroup<Kind> {
public:
    // Output counts from 1 and the table from 0: output 2 takes kMilliampLevels[1].
    FixMilliamps() : LevelGroup<Kind>(kMilliampLevels[Output - 1]) {
        // Each output has its own alarm, and each alarm an Ostra counterpart that BindBit chooses
        // when the group is built.
        if (Output == 1) this->BindBit(Alarm::A101, Alarm::Milliamp1Fixed, Milliamp1Fixed);
        if (Output == 2) this->BindBit(Alarm::A114, Alarm::Milliamp2Fixed, Milliamp2Fixed);
    }
};
template <class Kind>
class FixHertz : public LevelGroup<Kind> {
public:
    FixHertz() : LevelGroup<Kind>({Open("sfp3xxxx_FrequencyLevel"), "sfp40147_FixedFrequency"}) {
        // There is no Ostra counterpart to pass for this bit, so on an Ostra the control stays
        // unbound.
        if (!Session().GetTransmitter()->IsOstra()) this->BindBit(Alarm::A111, FrequencyFixed);
    }
};
template <class Group>
class OfOstra : public Group {
public:
    // Runs after the wrapped group's constructor, so these bits come on top of those bound there.
    // The family isn't tested: the wrapper is meant for Ostra groups only.
    OfOstra() {
        this->BindBit(Alarm::TransmitterFailure, TransmitterFailure);
        this->BindBit(Alarm::SensorFailure, SensorFailure);
    }
};

class QorGroupFixMa1Out : public FixMilliamps<FixMa1OutGroup, 1> {};
class QorGroupFixMa2Out : public FixMilliamps<FixMa2OutGroup, 2> {};
class QorGroupFixFrequency : public FixHertz<FixFrequencyGroup> {};
class QorGroupFixMa1OutTarn : public OfOstra<FixMilliamps<FixMa1OutTarnGroup, 1>> {};
class QorGroupFixMa2OutTarn : public OfOstra<FixMilliamps<FixMa2OutTarnGroup, 2>> {};
class QorGroupFixFrequencyTarn : public OfOstra<FixHertz<FixFrequencyTarnGroup>> {};

static const OfferGroups<QorGroupFixMa1Out, QorGroupFixMa2Out, QorGroupFixFrequency, QorGroupFixMa1OutTarn,
                         QorGroupFixMa2OutTarn, QorGroupFixFrequencyTarn>
    offered;
