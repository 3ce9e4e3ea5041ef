// A way through all screens: every command of the menu that a transmitter allows. A new screen joins by itself.
#pragma once
#include "tests/client/views/technician.h"

class MenuWalk : public Technician {
protected:
    void Prepare() override;
    /// Opens one after the other and closes it again; a dialog within a dialog, too. None may change a setting.
    int OpenEachScreen();
    virtual void Look(CWnd& screen) = 0;
    virtual void CheckClosed(int /*command*/) {}  ///< its screen; the transmitter remembers what that has sent

private:
    bool IsEnabled(int command);
    void Visit(CWnd& screen);
    void CloseEachDialog();
    bool m_hasOpened = false;
};
