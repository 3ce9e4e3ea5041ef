/*
 * Maps discrete input actions to the controls of two input map pages. TotalActions binds the zero,
 * totalizer and curve actions that both share, along with the polarity of input 1. The full page
 * adds batch, printing and second input registers, while the Fjorda page adds just the channel
 * that may carry its input. Each page also answers one question from a register bound without a
 * control.
 */
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/portcodes.h"
#include "client/modbus/configuration/io/channels.h"
#include "client/views/configuration/io/codes.h"
#include "client/views/configuration/io/inputmap.h"

using namespace InputMapDialog;

namespace {
constexpr Register kProtocol = "wnc41132_RS485ProtocolSetting";

template <class Kind>
class TotalActions : public Kind {
protected:
    // Runs before the derived constructor body, so both pages have these bindings before they add
    // their own.
    TotalActions() {
        this->bind("wnc41315_DIAStartSensorZero", {StartZero});
        this->bind("wnc41316_DIAResetMassTotal", {ResetMass});
        this->bind("wnc41317_DIAResetVolumeTotal", {ResetVolume});
        this->bind("wnc41318_DIAResetAPIRefStdVolumeTotal", {ResetApiVolume});
        this->bind("wnc41319_DIAResetEDRefCorrectedVolumeTotal", {ResetEdVolume});
        this->bind("wnc41320_DIAResetEDNetMassTotal", {ResetEdNetMass});
        this->bind("wnc41321_DIAResetEDNetVolumeTotal", {ResetEdNetVolume});
        this->bind("wnc41322_DIAResetAllTotals", {ResetAll});
        this->bind("wnc41323_DIAStartStopAllTotalization", {StartStopTotals});
        this->bind("wnc41332_DIAIncrementCurrentEDCurve", {NextEdCurve});
        this->bind("wnc41335_DIAResetGasStdVolumeTotal", {ResetGasVolume});
        this->bind("wnc41178_DiscreteInput1Polarity", {Polarity1});
    }
};
}  // namespace

class QorGroupConfigDIMap : public TotalActions<ConfigDIMapGroup> {
public:
    QorGroupConfigDIMap() {
        bind("wnc41324_DIAEndDiscreteBatch", {EndBatch});
        bind("wnc41325_DIAInhibitDiscreteBatch", {InhibitBatch});
        bind("wnc41326_DIAInhibitDiscreteBatchTotalizer", {InhibitBatchTotalizer});
        bind("wnc41327_DIAResetDiscreteBatch", {ResetBatch});
        bind("wnc41328_DIAResumeDiscreteBatch", {ResumeBatch});
        bind("wnc41329_DIAStartDiscreteBatch", {StartBatch});
        bind("wnc41330_DIAStopDiscreteBatch", {StopBatch});
        bind("wnc41331_DIAIncrementCurrentBatchPreset", {NextPreset});
        bind("wnc41333_DIAPrintScreen", {PrintScreen});
        bind("wnc41334_DIAPrintWMTransferScreen", {Transfer});
        bind("wnc41340_DIAInhibitDiscreteBatchFlow", {InhibitBatchFlow});
        bind("wnc41179_DiscreteInput2Polarity", {Polarity2});
        bind("wnc41470_WorldAreaCode");
        // No control is given; the binding exists so that IsPrinterProtocolSelected() has a value
        // to compare.
        bind(kProtocol);
    }
    // True only while the RS-485 protocol register holds the printer code; any other value answers
    // false.
    bool IsPrinterProtocolSelected() override { return ValueOf(kProtocol) == PortProtocol::Printer; }
};

class QorGroupConfigDIMapFjorda : public TotalActions<ConfigDIMapFjordaGroup> {
public:
    // m_channel is already set here, because default member initializers run before the
    // constructor body.
    QorGroupConfigDIMapFjorda() { bind(m_channel); }
    bool IsDiscreteInputAssigned() override { return ValueOf(m_channel) == ChannelType::DiscreteInput; }

private:
    // Which channel can be the discrete input depends on the transmitter: B if the Is() test
    // holds, otherwise C. Being const, the choice is made once, so the constructor binds the same
    // register that IsDiscreteInputAssigned() reads.
    const Register m_channel = Session().GetTransmitter()->Is("Fjorda FjordFilling") ? kChannelB : kChannelC;
};

static const OfferGroups<QorGroupConfigDIMap, QorGroupConfigDIMapFjorda> offered;
