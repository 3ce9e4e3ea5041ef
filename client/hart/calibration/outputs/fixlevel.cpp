/*
 * Fixes a milliamp or frequency output at a given level and releases it again. A release takes the
 * same path as a fix, with a special level that the transmitter object supplies. The constructors
 * bind the present level and the lights that tell of a fixed output; the milliamp commands come
 * from HartMilliampGroup, the frequency command is held here. The Tarn groups are the same ones
 * wrapped in WithFailures, which adds two failure lights.
 */
#include "client/hart/calibration/outputs/milliampgroup.h"

using namespace FixDialog;

template <class Kind, int Output>
class HartFixMilliamps : public HartMilliampGroup<Kind, Output, true> {
public:
    HartFixMilliamps() {
        this->BindCurrent();
        if (Output == 1) this->BindBit(Alarm::A101, Milliamp1Fixed);
        if (Output == 2) this->BindBit(Alarm::A114, Milliamp2Fixed);
    }
};
template <class Kind>
class HartFixFrequency : public HartCalibrationGroup<Kind> {
public:
    HartFixFrequency() {
        const auto t = Session().GetTransmitter();
        CString id;
        // Stays -1 if the transmitter names no status item. An earlier generation then gets no
        // light, while a later one uses alarm A111 and ignores both values.
        int mask = -1;
        t->GetAddlStatusItem(id, mask);
        if (t->IsLaterGeneration())
            this->BindBit(Alarm::A111, FrequencyFixed);
        else if (mask >= 0)
            this->bind(ItemRef{&this->m_bits.bytes, id}, {FrequencyFixed}, ShowStatusBit(DWORD(mask)));
        this->bind(this->item(Opc::PresentFrequency), {PresentOutput});
        this->whole(m_fix);
    }
    DWORD FixOutput(float hertz) override { return this->execute(m_fix, {hertz}); }
    DWORD UnfixOutput() override {
        const auto t = Session().GetTransmitter();
        // Without a transmitter there is no release value to ask for, so nothing is sent.
        return t ? FixOutput(t->GetUnfixFrequencyValue()) : QOR_E_NOT_SUPPORTED;
    }

private:
    C145_EnterExitFixedFrequencyMode m_fix{*this};
};
template <class Group>
class WithFailures : public Group {
public:
    WithFailures() {
        this->BindBit(Alarm::TransmitterFailure, TransmitterFailure);
        this->BindBit(Alarm::SensorFailure, SensorFailure);
    }
};

class HartQorGroupFixMa1Out : public HartFixMilliamps<FixMa1OutGroup, 1> {};
class HartQorGroupFixMa2Out : public HartFixMilliamps<FixMa2OutGroup, 2> {};
class HartQorGroupFixFrequency : public HartFixFrequency<FixFrequencyGroup> {};
class HartQorGroupFixMa1OutTarn : public WithFailures<HartFixMilliamps<FixMa1OutTarnGroup, 1>> {};
class HartQorGroupFixMa2OutTarn : public WithFailures<HartFixMilliamps<FixMa2OutTarnGroup, 2>> {};
class HartQorGroupFixFrequencyTarn : public WithFailures<HartFixFrequency<FixFrequencyTarnGroup>> {};

// With ByNumber false the level goes out alone, without output number or unit. The present current
// is bound from m_dynamic, so BindCurrent isn't called, which would bind the same control from
// m_primary.
class HartQorGroupFixMa1Out_Sorn : public HartMilliampGroup<FixMa1Out_SornGroup, 1, false> {
public:
    HartQorGroupFixMa1Out_Sorn() {
        bind(m_dynamic["sfpPVCurrent"], {PresentOutput});
        if (!Session().GetTransmitter()->Is("Wend")) BindBit(Alarm::A101, Milliamp1Fixed);
    }

private:
    C003_ReadDynVarsAndPVCurrent m_dynamic{*this};
};

static const OfferGroups<HartQorGroupFixMa1Out, HartQorGroupFixMa2Out, HartQorGroupFixFrequency,
                         HartQorGroupFixMa1OutTarn, HartQorGroupFixMa2OutTarn, HartQorGroupFixFrequencyTarn,
                         HartQorGroupFixMa1Out_Sorn>
    offered;
