// An output that a screen has fixed no longer follows the process. This is who sees to it that it does again.
#pragma once
#include "client/device/group/rehearsal.h"
#include "client/device/loans/loanbook.h"
#include "client/shell/screen/restore.h"
#include "client/texts/clienttexts.h"

const ClientText IDS_MILLIAMP1(L"mA output 1");
const ClientText IDS_MILLIAMP2(L"mA output 2");
const ClientText IDS_FREQUENCY_OUTPUT(L"The frequency output");
const ClientText IDS_DISCRETE_OUTPUTS[] = {ClientText(L"Discrete output 1"), ClientText(L"Discrete output 2"),
                                           ClientText(L"Discrete output 3")};

/// How a screen leaves an output, for the user and for whoever finds it so.
struct FixedState {
    CString text;  ///< "12 mA"
    std::vector<LoanSign> signs = {};
    void AddLevel(const ClientSideItem*, float);  ///< null: the transmitter doesn't tell
    void AddLamp(const ClientSideItem*, bool isOn = true);
};

/// Its screen calls Leave in WM_DESTROY, which every way out passes. Failures are reported here. Those that answer
/// false may have shown a message, during which the screen may have gone.
class FixedOutput {
public:
    using Operation = std::function<DWORD()>;
    using Question = std::function<bool()>;
    FixedOutput(CWnd& screen, DWORD contextId, DWORD nameId, Question ask, Operation release)
        : m_screen(screen),
          m_contextId(contextId),
          m_nameId(nameId),
          m_ask(std::move(ask)),
          m_release(std::move(release)) {}
    FixedOutput(const FixedOutput&) = delete;
    ~FixedOutput() { SetHeld(false); }

    // Both are refused while another screen holds the output.
    /// A fix, or a step that needs one. Asks before the first. After a failure the output is released.
    bool Hold(const FixedState&, const Operation&);
    bool Release(Patience = Patience::FewTries);  ///< also what another master has fixed
    void Leave();                                 ///< releases it if this screen may have fixed it

private:
    bool IsFree() const;  // or says who holds it
    void SetHeld(bool);
    DWORD Note(const FixedState&, LoanNumber&);
    CString TryRelease(Patience);  // what the user has to be told

    CWnd& m_screen;
    const DWORD m_contextId, m_nameId;
    const Question m_ask;
    const Operation m_release;
    bool m_isHeld = false;  // or may be: a fix without an answer counts
};
