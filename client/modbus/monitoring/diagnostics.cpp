/*
 * Ties the controls of the diagnostics dialog to the registers that feed them, all in one
 * constructor, and offers the finished group through a static object.
 */
#include "catalogue/openregisters.h"
#include "client/device/displays/displays.h"
#include "client/views/monitoring/diagnostics.h"

class QorGroupDiagnosticInfo : public DiagnosticInfoGroup {
public:
    QorGroupDiagnosticInfo() {
        using namespace DiagnosticsDialog;
        bind("sfp30291_DriveGain", {DriveGain});
        bind("sfp30379_LeftPickoff", {LeftPickoff});
        bind(Open("sfp30293_LiveZero"), {LiveZero});
        bind(Open("sfp30289_RightPickoff"), {RightPickoff});
        bind("sfp30285_TubeFrequency", {TubeFrequency});
        bind("wnc40120_DeviceTypeCode", {PickoffUnit}, ShowPickOffUnit{});
        bind("str40425_SensorType_Str16", {SensorModel});
        // The register holds a code, so ShowUnitCode gets the name of the table in which to look
        // it up.
        bind("wnc40039_StdOrSpclMassFlowRateUnitCode", {MassFlowUnit}, ShowUnitCode{L"MassFlowUnit"});
    }
};

static const OfferGroups<QorGroupDiagnosticInfo> offered;
