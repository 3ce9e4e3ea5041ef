/*
 * Binds two variants of the system page over a common approval part. ApprovalGroup binds the world
 * area code, approved revision and reset option, and answers GetWorldAreaCode from the first of
 * these. One variant uses that part as it is; the other adds clock, password, security and
 * approval settings.
 */
#include "client/device/displays/numberdisplays.h"
#include "client/views/configuration/applications/system.h"

using namespace SystemDialog;

template <class Kind>
class ApprovalGroup : public Kind {
public:
    // Reads the item bound to Approval in the constructor below. ValueOf needs the QorGroup
    // qualifier because an unqualified name is not looked up in the dependent base Kind.
    int GetWorldAreaCode() override { return QorGroup::ValueOf(this->FindItemByControl(Approval)); }

protected:
    ApprovalGroup() {
        this->bind("wnc41470_WorldAreaCode", {Approval});
        this->bind("w31466_WMSoftwareVersion", {ApprovedRevision}, ShowRevision{});
        this->bind("wnc42619_TotalizerResetOptionCode_CT", {ResetOption});
    }
};

// The implicit constructor is enough, since the base already makes the three bindings this variant
// has.
class QorGroupConfigSystemFjorda : public ApprovalGroup<ConfigSystemFjordaGroup> {};

class QorGroupConfigSystem : public ApprovalGroup<ConfigSystemGroup> {
public:
    QorGroupConfigSystem() {
        // The clock is spread over six registers whose addresses run the other way, from seconds
        // at 41215 up to the year at 41220.
        bind("w41220_RTCYear", {Year});
        bind("w41219_RTCMonth", {Month});
        bind("w41218_RTCDay", {Day});
        bind("w41217_RTCHour", {Hour});
        bind("w41216_RTCMinute", {Minute});
        bind("w41215_RTCSecond", {Second});
        bind("b00092_EnablePPISecurity", {Security});
        // Twelve password digits occupy 41347 to 41358 without a gap: alarm first, then
        // maintenance, then configuration. The binding order here differs from the address order,
        // so match by name when editing.
        bind("wnc41351_PPIMaintPwd1Code", {Maintenance1});
        bind("wnc41352_PPIMaintPwd2Code", {Maintenance2});
        bind("wnc41353_PPIMaintPwd3Code", {Maintenance3});
        bind("wnc41354_PPIMaintPwd4Code", {Maintenance4});
        bind("wnc41355_PPIConfigPwd1Code", {Configuration1});
        bind("wnc41356_PPIConfigPwd2Code", {Configuration2});
        bind("wnc41357_PPIConfigPwd3Code", {Configuration3});
        bind("wnc41358_PPIConfigPwd4Code", {Configuration4});
        bind("wnc41347_PPIAlarmPwd1Code", {Alarm1});
        bind("wnc41348_PPIAlarmPwd2Code", {Alarm2});
        bind("wnc41349_PPIAlarmPwd3Code", {Alarm3});
        bind("wnc41350_PPIAlarmPwd4Code", {Alarm4});
        // QorGroupConfigDisplay binds this same register to UseAlarmPassword.
        bind("b00236_EnableLDOAlarmScreenPassword", {AlarmSecurity});
        bind("b00102_EnableFrontPanelSensorZeroSecurity", {PanelZero});
        bind("b00103_EnableRemoteCommSensorZeroSecurity", {RemoteZero});
        bind("b00104_EnableFrontPanelBatchResetSecurity", {PanelBatchReset});
        bind("b00105_EnableRemoteCommBatchResetSecurity", {RemoteBatchReset});
        bind("b00261_EnableOIML_CTApprovalForAPI", {ApiApproval});
        bind("b00262_EnableOIML_CTApprovalForED", {DensityApproval});
        bind("b00263_EnableOIML_CTApprovalForProcMonitor", {MonitorApproval});
        bind("b00264_EnableOIML_CTApprovalForDB", {BatcherApproval});
    }
};

static const OfferGroups<QorGroupConfigSystem, QorGroupConfigSystemFjorda> offered;
