// What the sensor's coils and tubes do, over HART.
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/logging/devicedatalogger.h"
#include "client/views/monitoring/diagnostics.h"

namespace {
// Common bindings of the diagnostics screen and the data logger, which differ only in their base
// and in StartTrigger.
template <class Kind>
class HartDiagnostics : public Kind {
protected:
    HartDiagnostics() {
        using namespace DiagnosticsDialog;
        const QorTransmitter& t = *Session().GetTransmitter();
        if (t.Is("Sorn")) {  // without command 33
            this->bind(m_testPoints["sfpDriveGain"], {DriveGain});
            this->bind(m_testPoints["sfpLeftPickoff"], {LeftPickoff});
            this->bind(m_testPoints["sfpRightPickoff"], {RightPickoff});
            this->bind(m_testPoints["sfpTubeFrequency"], {TubeFrequency});
        } else {
            this->bind(m_signals["sfpDataValue0"], {DriveGain});
            this->bind(m_signals["sfpDataValue1"], {LeftPickoff});
            this->bind(m_signals["sfpDataValue2"], {RightPickoff});
            this->bind(m_signals["sfpDataValue3"], {TubeFrequency});
            // The order must match the slots bound above: slot 0 is the drive gain, slot 3 the
            // tube frequency.
            this->refresh(m_signals, {Variable::DriveGain, Variable::LeftPickoff, Variable::RightPickoff,
                                      Variable::TubeFrequency});
        }
        // An Ostra's live zero comes from an item of its own instead of a slot of command 33.
        const bool hasLiveZero = !t.IsOstra();
        this->bind(hasLiveZero ? m_vars["sfpDataValue0"] : this->item(Opc::LiveZero), {LiveZero});
        // The pickoff unit follows from the device type, so the identity's type code is bound here
        // and not a unit code sent along with the values.
        this->bind(m_identity["byMfgDevTypeCode"], {PickoffUnit}, ShowPickOffUnit{});
        this->bind(this->item(Opc::SensorModel), {SensorModel});
        this->bind(m_vars["byUnitsCode0"], {MassFlowUnit}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
        // The request is needed even if slot 0 gives no live zero, because its unit code feeds
        // MassFlowUnit. An Ostra is therefore asked for MassFlow four times, the others for
        // LiveZero four times.
        this->refresh(m_vars, Arguments(4, hasLiveZero ? Variable::LiveZero : Variable::MassFlow));
    }

private:
    C033_ReadTransmitterVars m_signals{*this}, m_vars{*this};
    C214_ReadTransmitterTestPointDiagnostic m_testPoints{*this};
    C000_ReadUniqueID m_identity{*this};
};
}  // namespace

class HartQorGroupDiagnosticInfo : public HartDiagnostics<DiagnosticInfoGroup> {};

class HartQorGroupDeviceDataLogger : public HartDiagnostics<DeviceDataLoggerGroup> {
public:
    DWORD StartTrigger() override { return 0; }  // the logger itself can be reached over Modbus only
};

static const OfferGroups<HartQorGroupDiagnosticInfo, HartQorGroupDeviceDataLogger> offered;
