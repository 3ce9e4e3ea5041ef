// The meter's identity and calibration over Modbus. Its numbers read as over HART: they are the key of its history.
#include "catalogue/openregisters.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/group/itemsource.h"
#include "client/device/kinds/verificationgroups.h"
#include "client/verification/wizard/meter.h"

// Binds each identity or calibration field in the constructor, choosing registers by model. The
// cutoff methods go through m_cutoff, which keeps the value together with its unit.
class QorGroupFcfvP1DeviceConfig : public FcfvP1DeviceConfigGroup {
public:
    QorGroupFcfvP1DeviceConfig() {
        using namespace MeterDialog;
        const auto t = Session().GetTransmitter();
        bind("str40068_Tag_Str8", {Tag});
        bind("dw40048_FinalAssemblyNumber", {TransmitterSerial}, ShowWordSwappedLong{});
        if (!t->Is("Brent") || t->IsLaterGeneration())  // an earlier one tests its stiffness, but has no ID over HART
            bind(t->HasEnhancedCore() || t->Is("Cobalt") ? Register("dw40122_CobaltHartDevID_Cobalt")
                                                         : Register("dw31187_CobaltHartDevID"),
                 {CoreId}, ShowWordSwappedLong{});
        bind("dw40127_SensorSerialNumber", {SensorSerial}, ShowWordSwappedLong{});
        bind("str40425_SensorType_Str16", {SensorModel});
        bind("sfp40189_FlowRateInternalDamping", {FlowDamping});
        bind("str40072_FlowCalFactor_Str10", {FlowCal});
        bind("sfp40279_MassRateFactor", {MassFactor});
        bind("sfp40283_DensityFactor", {DensityFactor});
        bind("sfp40281_VolumeRateFactor", {VolumeFactor});
        bind("sfp40193_DensityInternalDamping", {DensityDamping});
        bind("sfp40159_DensityCalConstant1", {K1});
        bind("sfp40161_DensityCalConstant2", {K2});
        bind("sfp40155_Density1", {D1});
        bind("sfp40157_Density2", {D2});
        // The single density calibration field is hidden, as K1, K2, D1 and D2 above show the
        // constants one by one.
        hide({DensityCalLabel, DensityCal});
        bind("sfp40233_FlowSignalOffsetAtZeroFlow", {CurrentZero});
        // The name must match the one bound in the next line: the test decides whether that
        // register has a number at all. If not, or for an earlier generation, label, value and
        // unit go together.
        if (t->IsLaterGeneration() && !LacksNumber(L"sfp3xxxx_FactoryZero"))  // the wizard does without it
            bind(Open("sfp3xxxx_FactoryZero"), {FactoryZero});
        else
            hide({FactoryZeroLabel, FactoryZero, FactoryZeroUnit});
        // Value and unit are bound without controls, just for the four methods below. On an Ostra,
        // m_cutoff keeps its default state.
        if (!t->IsOstra()) m_cutoff = {bind("sfp40149_LowDensityCutoff"), bind("wnc40040_DensityUnitCode")};
    }
    DWORD GetLowDensityCutoff(CString* text) override { return m_cutoff.Read(*this, text); }
    DWORD WriteLowDensityCutoff(const CString& text) override { return m_cutoff.Write(*this, text); }
    DWORD DescribeCutoffLoan(const CString& former, Loan& loan) override {
        return m_cutoff.DescribeLoan(*this, former, loan);
    }
    int GetLowDensityCutoffUnit() override { return m_cutoff.GetUnit(); }

private:
    LowDensityCutoff m_cutoff;
};

static const OfferGroups<QorGroupFcfvP1DeviceConfig> offered;
