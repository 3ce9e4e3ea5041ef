// What the sensor's coils and tubes do, over HART.
#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/logging/devicedatalogger.h"
#include "client/views/monitoring/diagnostics.h"

namespace {
template <class Kind>
class HartDiagnostics : public Kind {
protected:
    HartDiagnostics() {
        using namespace DiagnosticsDialog;
        this->bind(m_diagnostic["sfpDriveGain"], {DriveGain});
        this->bind(m_diagnostic["sfpLeftPickoff"], {LeftPickoff});
        this->bind(this->item(Opc::LiveZero), {LiveZero});
        this->bind(m_diagnostic["sfpRightPickoff"], {RightPickoff});
        this->bind(m_diagnostic["sfpTubeFrequency"], {TubeFrequency});
        this->bind(m_identity["byMfgDevTypeCode"], {PickoffUnit}, ShowPickOffUnit{});
        this->bind(this->item(Opc::SensorModel), {SensorModel});
        this->bind(m_vars["byUnitsCode0"], {MassFlowUnit}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
        this->refresh(m_vars, {Variable::MassFlow, Variable::MassFlow, Variable::MassFlow, Variable::MassFlow});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
    C214_ReadTransmitterTestPointDiagnostic m_diagnostic{*this};
    C000_ReadUniqueID m_identity{*this};
};
}  // namespace

class HartQorGroupDiagnosticInfo : public HartDiagnostics<DiagnosticInfoGroup> {};

class HartQorGroupDeviceDataLogger : public HartDiagnostics<DeviceDataLoggerGroup> {
public:
    DWORD StartTrigger() override { return 0; }  // the logger itself can be reached over Modbus only
};

static const OfferGroups<HartQorGroupDiagnosticInfo, HartQorGroupDeviceDataLogger> offered;
