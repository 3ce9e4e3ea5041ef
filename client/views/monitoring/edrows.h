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

    /// The group has an item for each variable that the mode computes. Totals have the names that the transmitter
    /// object knows.
    void Show(QorGroup&, int mode);
    static bool IsComputed(int variable, int mode);

private:
    void Bind(QorGroup&, int mode);
    CDialog& m_screen;
    QorWindowUpdater& m_updater;
    const std::vector<Row> m_rows;
    int m_boundMode = -1;
};
