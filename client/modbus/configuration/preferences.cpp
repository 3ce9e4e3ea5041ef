#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/views/configuration/preferences.h"

class QorGroupPreferences : public PreferencesGroup {
public:
    QorGroupPreferences() {
        using namespace PreferencesDialog;
        bind("b00082_EnableCoriolisPressureComp", {PressureCompensation});
        bind("b00086_EnableUseExternalTempForCalcs", {ExternalTemperature});
        bind("b00079_EnableCopperRTD", {CopperRTD});
        for (Register slot : kPolled) bind(slot);
    }
    DWORD UnpollVariable(int code) override {
        DWORD result = 0;
        for (Register slot : kPolled)
            if (ValueOf(slot) == code)
                if (const DWORD r = WriteItemValue(IdOf(slot), VARIANT(std::int16_t(Variable::None))); !result)
                    result = r;
        return result;
    }

private:
    static constexpr Register kPolled[] = {"wnc41145_PolledVariableCode1", "wnc41146_PolledVariableCode2"};
};

static const OfferGroups<QorGroupPreferences> offered;
