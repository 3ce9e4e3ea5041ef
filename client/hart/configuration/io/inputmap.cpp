#include "client/device/connection/transmitter.h"
#include "client/device/kinds/portcodes.h"
#include "client/hart/connect/channelassignments.h"
#include "client/views/configuration/io/codes.h"
#include "client/views/configuration/io/inputmap.h"
#include <deque>

using namespace InputMapDialog;

namespace {
struct Action {
    int code;
    Id box;
};
constexpr Action kOfEnhancedCore[] = {{1, StartZero},      {2, ResetMass}, {3, ResetVolume},
                                      {4, ResetGasVolume}, {5, ResetAll},  {6, StartStopTotals}};
constexpr Action kTotals[] = {{1, StartZero},       {2, ResetMass},     {3, ResetVolume},    {4, ResetApiVolume},
                              {5, ResetAll},        {6, ResetEdVolume}, {7, ResetEdNetMass}, {8, ResetEdNetVolume},
                              {9, StartStopTotals}, {18, NextEdCurve}};
constexpr Action kBatchAndPrinter[] = {{10, EndBatch},   {11, InhibitBatch}, {12, InhibitBatchTotalizer},
                                       {13, ResetBatch}, {14, ResumeBatch},  {15, StartBatch},
                                       {16, StopBatch},  {17, NextPreset},   {19, PrintScreen}};
constexpr Action kTransfer = {20, Transfer}, kGasVolume = {21, ResetGasVolume}, kBatchFlow = {22, InhibitBatchFlow};

template <class Kind>
class InputActions : public Kind {
protected:
    InputActions() { this->showEachStep(); }
    void Bind(Action action) {
        auto& read = m_reads.emplace_back(*this);
        this->bind(read["byDiscreteInputAssignment"], {action.box}, Kind::through(m_write));
        this->refresh(read, {action.code});
    }
    void Bind(std::span<const Action> actions) {
        for (const Action action : actions) Bind(action);
    }
    void BindPolarity(HartCommand& read, WriteRoad write, int input, Id box) {
        if (this->bind(read.GetField("byDiscreteInputPolarity"), {box}, write)) this->refresh(read, {input});
    }
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();

private:
    std::deque<C150_ReadDiscreteInputActionAssignment> m_reads;
    C151_WriteDiscreteInputActionAssignment m_write{*this};
};
}  // namespace

class HartQorGroupConfigDIMap : public InputActions<ConfigDIMapGroup> {
public:
    HartQorGroupConfigDIMap() {
        constexpr int kFirstWithTransfer = 61;
        BindPolarity(m_first, through(m_writePolarity), 0, Polarity1);
        BindPolarity(m_second, through(m_writePolarity), 1, Polarity2);
        Bind(kTotals);
        Bind(kBatchAndPrinter);
        if (m_transmitter->GetSoftwareRevision() >= kFirstWithTransfer) Bind(kTransfer);
        if (m_transmitter->IsLaterGeneration()) {
            Bind(kGasVolume);
            Bind(kBatchFlow);
        }
        bind(m_protocol);
    }
    bool IsPrinterProtocolSelected() override { return ValueOf(m_protocol) == PortProtocol::Printer; }

private:
    C147_ReadDiscreteInputPolarity m_first{*this}, m_second{*this};
    C148_WriteDiscreteInputPolarity m_writePolarity{*this};
    const ItemRef m_protocol = item(Opc::RS485Setup);
};

class HartQorGroupConfigDIMapFjorda : public InputActions<ConfigDIMapFjordaGroup> {
public:
    HartQorGroupConfigDIMapFjorda() {
        if (HartCommand* polarity = item(Opc::DiscreteInputPolarity).command)
            BindPolarity(*polarity, through(Opc::DiscreteInputPolarityWrite), 0, Polarity1);
        if (m_transmitter->HasEnhancedCore())
            Bind(kOfEnhancedCore);
        else {
            Bind(kTotals);
            Bind(kGasVolume);
        }
        m_channels.AddChannelItems();
    }
    bool IsDiscreteInputAssigned() override {
        return (m_transmitter->Is("Fjorda") ? m_channels.GetChannelBAssignment()
                                            : m_channels.GetChannelCAssignment()) == ChannelType::DiscreteInput;
    }

private:
    HartQorGroupFixDOHelper m_channels{*this};
};

static const OfferGroups<HartQorGroupConfigDIMap, HartQorGroupConfigDIMapFjorda> offered;
