// The rows of a screen of enhanced density: the mode says which of them have a value.
#pragma once
#include "client/shell/screen/windowupdater.h"
#include "platform/ui/dialog.h"

class EdRows {
public:
    struct Row {
        int variable, label, value, unit;
    };
    EdRows(CDialog& screen, QorWindowUpdater& updater, std::vector<Row> rows)
        : m_screen(screen), m_updater(updater), m_rows(std::move(rows)) {}

    /// Has a standard core put the mode's variables into their slots. Of failures in a row it answers the first.
    DWORD AssignSlots(QorGroup&, int mode);
    bool WereSlotsSent(int mode) const { return m_assignedMode == mode; }
    /// Rows whose slot may hold another variable stay empty. Totals have the names that the transmitter object knows.
    void Show(QorGroup&, int mode);
    static bool IsComputed(int variable, int mode);

private:
    CDialog& m_screen;
    QorWindowUpdater& m_updater;
    const std::vector<Row> m_rows;
    int m_assignedMode = -1, m_shownMode = -1;
    bool m_hasFailed = false;
};
