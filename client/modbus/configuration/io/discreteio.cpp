/*
 * Links discrete output registers to three variants of the discrete I/O page. The shared template
 * binds output 1 for each variant, and a variant's constructor then adds its further outputs, its
 * input and the channel registers it needs. The channel getters read back what was bound, so their
 * answers depend on those constructors.
 */
#include "client/modbus/configuration/io/channels.h"
#include "client/views/configuration/io/discreteio.h"

using namespace DiscreteIODialog;

namespace {
template <class Kind>
class DiscreteOutputs : public Kind {
public:
    // Has a real answer only where the variant's constructor binds the channel; the Pike variant
    // binds neither B nor C.
    int GetChannelBAssignment() override { return this->ValueOf(kChannelB); }
    int GetChannelCAssignment() override { return this->ValueOf(kChannelC); }

protected:
    DiscreteOutputs() {
        this->bind("wnc41151_DiscreteOutput1Assignment", {Assignment1});
        this->bind("wnc41152_DiscreteOutput1Polarity", {Polarity1});
        this->bind("wnc42615_DO1FaultActionCode", {Fault1});
    }
    void BindSecond() {
        this->bind("wnc41153_DiscreteOutput2Assignment", {Assignment2});
        this->bind("wnc41154_DiscreteOutput2Polarity", {Polarity2});
        this->bind("wnc42616_DO2FaultActionCode", {Fault2});
    }
};
}  // namespace

class QorGroupConfigDiscreteIO : public DiscreteOutputs<ConfigDiscreteIOGroup> {
public:
    QorGroupConfigDiscreteIO() {
        BindSecond();
        bind("wnc41176_DiscreteInput1Assignment", {InputAssignment});
        // Bound without a control: the channel is there for GetChannelBAssignment() to read, and C
        // likewise for its getter.
        bind(kChannelB);
        bind(kChannelC);
    }
};
class QorGroupConfigDiscreteIOPike : public DiscreteOutputs<ConfigDiscreteIOPikeGroup> {
public:
    QorGroupConfigDiscreteIOPike() {
        BindSecond();
        bind("wnc41155_DiscreteOutput3Assignment", {Assignment3});
        bind("wnc41156_DiscreteOutput3Polarity", {Polarity3});
        bind("wnc42617_DO3FaultActionCode", {Fault3});
    }
};
class QorGroupConfigDiscreteIOFjorda : public DiscreteOutputs<ConfigDiscreteIOFjordaGroup> {
public:
    // Output 1 comes from the base. Channel C stays unbound, so only the B getter has a register
    // behind it.
    QorGroupConfigDiscreteIOFjorda() { bind(kChannelB); }
};

static const OfferGroups<QorGroupConfigDiscreteIO, QorGroupConfigDiscreteIOPike, QorGroupConfigDiscreteIOFjorda>
    offered;
