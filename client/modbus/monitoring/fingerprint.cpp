// The transmitter computes its fingerprint's statistics for one variable at a time.
#include "client/modbus/monitoring/monitoringgroup.h"
#include "client/views/monitoring/fingerprint.h"

namespace {
constexpr Register kUnits = "wnc40625_MeterFingerPrintUnits", kVariable = "wnc40626_MeterFingerPrintPVIndex",
                   kType = "wnc40627_FingerPrintType", kSave = "b00039_SaveFactoryCalFingerprint",
                   kReset = "b00040_ResetFingerprintStatistics";
// ReadStatistics puts the text of entry i into values[i], so this order must match that of
// Statistics::values. It isn't the order of the register numbers: 30637 comes before 30635.
constexpr Register kValues[] = {"sfp30629_FingerPrintVarInstant", "sfp30631_FingerPrintVarAverage",
                                "sfp30633_FingerPrintVarStdDev", "sfp30637_FingerPrintVarMin",
                                "sfp30635_FingerPrintVarMax"};
}  // namespace

class QorGroupFingerPrint : public MonitoringGroup<FingerPrintGroup> {
public:
    QorGroupFingerPrint() {
        bind(kUnits, {FingerPrintDialog::UnitSet});
        bind(kType, {FingerPrintDialog::Type});
        // Has no control of its own, but SelectVariable writes it and ReadStatistics reports it.
        bind(kVariable);
        for (const Register value : kValues) bind(value);
        BindForWriting(kSave, {FingerPrintDialog::SaveFactory});
        BindForWriting(kReset, {FingerPrintDialog::ResetExtremes});
    }
    DWORD SelectVariable(int code) override { return WriteItem(FindItem(kVariable), VARIANT(code)); }
    // Reads the three codes and the five values in one call, so that the values come with the
    // variable, type and units they belong to. On failure *out is left as it was.
    DWORD ReadStatistics(Statistics* out) override {
        std::vector<ClientSideItem*> items = {FindItem(kUnits), FindItem(kType), FindItem(kVariable)};
        for (const Register value : kValues) items.push_back(FindItem(value));
        if (const DWORD result = ReadItems(items)) return result;
        *out = {ValueOf(kVariable), ValueOf(kType), ValueOf(kUnits), {}};
        // The values are handed over as texts, made by the items themselves.
        for (std::size_t i = 0; i < std::size(kValues); ++i) FindItem(kValues[i])->GetValueText(out->values[i]);
        return 0;
    }
    // Writes true to the coil, as ResetStatistics does with its own.
    DWORD SaveFactoryFingerprint() override { return Switch(kSave); }
    DWORD ResetStatistics() override { return Switch(kReset); }
};

static const OfferGroups<QorGroupFingerPrint> offered;
