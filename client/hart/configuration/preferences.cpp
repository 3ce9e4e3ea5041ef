#include "catalogue/variables.h"
#include "client/device/connection/session.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/preferences.h"

class HartQorGroupPreferences : public PreferencesGroup {
public:
    HartQorGroupPreferences() {
        using namespace PreferencesDialog;
        if (!bind(m_pressure["byEnablePressCorrCode"], {PressureCompensation}, through(m_writePressure)))
            hide({PressureCompensation});  // below revision 3.0 nothing tells whether it is on
        bind(m_temperature["byEnableExternTempInput"], {ExternalTemperature}, through(m_writeTemperature));
        bind(m_polling["byPolledVarCode1"], {}, through(m_writePolling));
        bind(m_polling["byPolledVarCode2"], {}, through(m_writePolling));
        disable({CopperRTD});
        const int type = Session().GetDeviceTypeCode();
        if (type == DeviceType::Sorn || type == DeviceType::Wend) disable({InventoryReset});
    }
    DWORD UnpollVariable(int code) override {
        const DeviceAccess access;
        DWORD result = 0;
        bool isPolled = false;
        for (const char* slot : {"byPolledVarCode1", "byPolledVarCode2"}) {
            if (ValueOf(m_polling.GetField(slot)) != (code & 0xFF)) continue;
            if (!std::exchange(isPolled, true)) result = m_writePolling.CopyRequestFrom(m_polling);
            if (!result)
                result = m_writePolling.SetItemValue(m_writePolling.GetField(slot).id, VARIANT(BYTE(Variable::None)));
        }
        if (isPolled && !result) result = m_writePolling.Execute();
        const DWORD readBack = m_polling.ReadResponse();
        return readBack ? readBack : result;
    }

private:
    C218_ReadExternTempConfiguration m_temperature{*this};
    C219_WriteExternTempConfiguration m_writeTemperature{*this};
    C204_WritePressCompFactors m_writePressure{*this};
    C205_ReadPressCompFactors m_pressure{*this};
    C193_ReadPollingInfo m_polling{*this};
    C192_WritePollingInfo m_writePolling{*this};
};

static const OfferGroups<HartQorGroupPreferences> offered;
