// What the batcher and the filler share: buttons that act at once and follow the state, and a line of advice.
#pragma once
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/batch/batcher.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <functional>

const ClientText IDS_NO_FLOW_SOURCE(10429, L"Info Msg: Flow Source is not configured.");
const ClientText IDS_NO_SECONDARY_VALVE(10430, L"Info Msg: DO is not assgined for control function (Secondary Valve).");
const ClientText IDS_NO_CONTROL_OUTPUTS(
    10431, L"Info Msg: DOs are not assgined for control function (Primary Valve, Secondary Valve, Pump).");

/// The transmitter's codes; a batcher knows the first three.
namespace BatchState {
enum : int { Unknown = -1, Idle = 1, Paused, Running, PurgeDelay, Purging, Cleaning };
}

constexpr Line AlarmRow(int light, Control label) { return Row(Ctl<QorOnOffPic>(light), label); }
constexpr Line ActivityRow(int light, Control label) { return Row(Ctl<QorActivityPic>(light), label); }

class BatchView : public WinFormView {
public:
    enum Effect {
        Acts,    ///< as the transmitter is set up: not while edits wait for Apply
        Starts,  ///< likewise, and the state may show it late
        Ends,
        Stops  ///< closes the valves: it is offered while the state isn't sure
    };
    bool OnMessage(MSG&) override;

protected:
    BatchView(const DialogTemplate&, DWORD contextId, DWORD titleId, ScreenGroup<>);
    void OnButton(int button, Effect effect, std::function<DWORD()> command) {
        m_commands.push_back({button, effect, std::move(command)});
    }
    /// Enables the buttons and gives the advice, unless the state can't be had.
    virtual DWORD UpdateControlStates() = 0;
    virtual void OnApply() { Apply(true); }
    void OnInitialUpdate() override;

    /// The first of these getters' results that is a failure; what a protocol can't tell is none.
    static DWORD FirstFailure(std::initializer_list<DWORD>);
    struct Rule {
        int button;
        bool isEnabled;
    };
    void EnableButtons(int state, std::initializer_list<Rule>);  ///< all, while the state is unknown
    void ShowInfo(DWORD textId);                                 ///< 0: none

private:
    struct Command {
        int button;
        Effect effect;
        std::function<DWORD()> run;
    };
    enum : UINT { StartTimer = 101 };
    void OnValuesShown() final;
    void OnCommand(WPARAM button, LPARAM);
    void OnStartTimer();
    DWORD UpdateButtons();
    std::vector<Command> m_commands;
    bool m_awaitsStart = false, m_hasFailed = false;
};
