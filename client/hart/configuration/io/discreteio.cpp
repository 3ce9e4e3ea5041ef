#include "client/device/connection/transmitter.h"
#include "client/hart/configuration/io/discreteoutputs.h"
#include "client/hart/connect/channelassignments.h"
#include "client/views/configuration/io/discreteio.h"

using namespace DiscreteIODialog;

namespace {
template <class Kind>
class OutputsOnChannels : public WithDiscreteOutputs<Kind> {
public:
    int GetChannelBAssignment() override { return m_channels.GetChannelBAssignment(); }
    int GetChannelCAssignment() override { return m_channels.GetChannelCAssignment(); }

protected:
    OutputsOnChannels() {
        m_channels.AddChannelItems();
        this->BindDiscreteOutput(0, Assignment1, Polarity1, Fault1);
    }

private:
    HartQorGroupFixDOHelper m_channels{*this};
};
}  // namespace

class HartQorGroupConfigDiscreteIO : public OutputsOnChannels<ConfigDiscreteIOGroup> {
public:
    HartQorGroupConfigDiscreteIO() {
        BindDiscreteOutput(1, Assignment2, Polarity2, Fault2);
        if (Session().GetTransmitter()->IsLaterGeneration()) return;  // there the actions name their input
        bind(m_input["byDiscreteInputFunction"], {InputAssignment}, through(m_writeInput));
        refresh(m_input, {0});
    }

private:
    C147_ReadDiscreteInputAssignment m_input{*this};
    C148_WriteDiscreteInputAssignment m_writeInput{*this};
};
class HartQorGroupConfigDiscreteIOFjorda : public OutputsOnChannels<ConfigDiscreteIOFjordaGroup> {};

class HartQorGroupConfigDiscreteIOPike : public WithDiscreteOutputs<ConfigDiscreteIOPikeGroup> {
public:
    HartQorGroupConfigDiscreteIOPike() {
        BindDiscreteOutput(0, Assignment1, Polarity1, Fault1);
        BindDiscreteOutput(1, Assignment2, Polarity2, Fault2);
        BindDiscreteOutput(2, Assignment3, Polarity3, Fault3);
    }
};

static const OfferGroups<HartQorGroupConfigDiscreteIO, HartQorGroupConfigDiscreteIOFjorda,
                         HartQorGroupConfigDiscreteIOPike>
    offered;
