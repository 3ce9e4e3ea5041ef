// Installed options and preferences over HART.
#include "client/device/displays.h"
#include "client/device/groups.h"
#include "client/device/hartcommand.h"
#include "client/device/session.h"
#include "client/views/options.ids.h"

// Shows which options the transmitter has. What can't be had over these commands is disabled or
// left unbound.
class HartQorGroupInstalledOptions : public InstalledOptionsGroup {
public:
    HartQorGroupInstalledOptions() {
        using namespace InstalledOptionsDialog;
        bind(m_api["byEnableAPICalcs"], {ApiEnabled});
        disable({EnhancedDensityEnabled});
        // The feature key row may be missing. Its command is reached through the reference, so the
        // test must come first.
        if (m_featureKey) bind(m_featureKey.command->GetField("wFeatureKeyBits"), {FeatureKey});
        whole(m_api);
    }

private:
    C216_ReadAPIConfiguration m_api{*this};
    // Looked up before the constructor's body runs, which decides by it.
    const ItemRef m_featureKey = item(Opc::FeatureKey);
};

// Pairs each reading command with the command that writes the same settings: 205 with 204, 218
// with 219, 193 with 192.
class HartQorGroupPreferences : public PreferencesGroup {
public:
    HartQorGroupPreferences() {
        using namespace PreferencesDialog;
        bind(m_pressure["byEnablePressCorrCode"], {PressureCompensation}, through(m_writePressure));
        bind(m_temperature["byEnableExternTempInput"], {ExternalTemperature}, through(m_writeTemperature));
        // No control shows the two polling slots; they are bound for UnpollVariable.
        bind(m_polling["byPolledVarCode1"], {}, through(m_writePolling));
        bind(m_polling["byPolledVarCode2"], {}, through(m_writePolling));
        disable({CopperRTD});
        const int type = Session().GetDeviceTypeCode();
        if (type == 30 || type == 7) disable({InventoryReset});
    }
    // Frees each polling slot that holds the variable and sends both slots in one write. Only the
    // low byte of the code counts: 0x0105 matches a slot holding 5.
    DWORD UnpollVariable(int code) override {
        const HartHelperThread::Access access(Session().hartHelper);
        DWORD result = 0;
        bool isPolled = false;
        for (const char* slot : {"byPolledVarCode1", "byPolledVarCode2"}) {
            if (ValueOf(m_polling.GetField(slot)) != (code & 0xFF)) continue;
            // The request starts as a copy of what was read, so a slot that doesn't match keeps
            // its variable. It is copied at the first match only; a second copy would undo the
            // slot just cleared.
            if (!std::exchange(isPolled, true)) result = m_writePolling.CopyRequestFrom(m_polling);
            if (!result) result = m_writePolling.SetItemByte(m_writePolling.GetField(slot).id, kNoVariable);
        }
        // Without a match nothing is written. A failed copy or a failed change of a slot also
        // prevents the write.
        if (isPolled && !result) result = m_writePolling.Execute();
        // Read back even after a failure, so that the items show what the device now holds. An
        // error here takes precedence over that of the write.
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

static const OfferGroups<HartQorGroupInstalledOptions, HartQorGroupPreferences> offered;
