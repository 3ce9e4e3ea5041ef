/*
 * Binds the batch setup and the data of one batch preset at a time to the batcher page. The setup
 * has a read and a write command of its own, while the preset is read with the index kept by
 * IndexedGroup. That index comes either from the user's selection or, on the first ReadSpecialData
 * without one, from the preset number that m_running reports.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/hart/configuration/indexedgroup.h"
#include "client/views/configuration/applications/batcher.h"

/// Never sends command 227: it would change the preset that the plant runs on.
class HartQorGroupConfigBatcher : public IndexedGroup<ConfigBatcherGroup> {
public:
    HartQorGroupConfigBatcher() {
        using namespace BatcherDialog;
        bind(m_setup["byFlowSourceCode"], {FlowSource}, through(m_writeSetup));
        bind(m_setup["byEnableResetOnStart"], {ResetOnStart}, through(m_writeSetup));
        bind(m_setup["byEnableCountUp"], {CountUp}, through(m_writeSetup));
        bind(m_setup["byEnableIgnoreSourceAlarms"], {IgnoreSourceAlarms}, through(m_writeSetup));
        bind(m_setup["sfpBatchNoFlowTimeout"], {NoFlowTimeout}, through(m_writeSetup));
        bind(m_setup["sfpAlarmTimeout"], {AlarmTimeout}, through(m_writeSetup));
        bind(m_preset["byBatchPresetNumber"], {Preset});
        bind(m_preset["byEnableBatchPreset"], {EnablePreset}, through(m_writePreset));
        bind(m_preset["byEDCurveNumber"], {DensityCurve}, through(m_writePreset));
        bind(m_preset["sfpBatchTarget"], {Target}, through(m_writePreset));
        // The unit code alone doesn't settle the text: the display also gets the flow source,
        // which decides what is being totalled.
        bind(m_preset["byBatchTargetUnitsCode"], {TargetUnit}, ShowTotalUnitTextForCode{m_setup["byFlowSourceCode"]});
        onDemand(m_running);
        follow(m_preset);
    }
    DWORD ReadSpecialData() override {
        if (!m_hasPreset) {  // the page begins with the one that runs
            if (const DWORD result = ask(m_running, {})) return result;
            m_index = ValueOf(m_running["byBatchPresetNumber"], 0);
            // Set only after the index is stored. If the ask above fails, the flag stays false and
            // the next ReadSpecialData asks again.
            m_hasPreset = true;
        }
        return IndexedGroup::ReadSpecialData();
    }
    // The flag is set first, so that a later ReadSpecialData doesn't replace the user's choice
    // with the running preset. Select then stores the index and asks for that preset at once.
    DWORD SelectPresetConfigIndex(int code) override {
        m_hasPreset = true;
        return Select(code);
    }

private:
    C231_ReadBatchSetupData m_setup{*this};
    C232_WriteBatchSetupData m_writeSetup{*this};
    C226_ReadSelectedBatchPresetNumber m_running{*this};
    C228_ReadBatchPresetData m_preset{*this};
    C229_WriteBatchPresetData m_writePreset{*this};
    std::atomic<bool> m_hasPreset = false;
};

static const OfferGroups<HartQorGroupConfigBatcher> offered;
