/*
 * Builds a grid of plain Qt widgets and refills it on demand. The constructor, AddChoices and Take
 * share one rule, the row number modulo 5, to know which kind of widget a row holds; their static
 * casts rely on it, so it has to change in all three together.
 */
#include "platform/ui/plain/dialog.h"
#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <vector>

struct PlainDialog::Widgets : QWidget {
    std::vector<QWidget*> values;
    std::vector<QLabel*> labels, units;
};

PlainDialog::PlainDialog(int rows) : m_widgets(std::make_unique<Widgets>()) {
    Widgets* const w = m_widgets.get();
    auto* grid = new QGridLayout(w);
    for (int i = 0; i < rows; ++i) {
        w->labels.push_back(new QLabel("Mass Flow Cutoff", w));
        // Rows 3, 8 and 13 get a choice, rows 4, 9 and 14 a check box, the others an edit.
        QWidget* value = i % 5 == 3   ? static_cast<QWidget*>(new QComboBox(w))
                         : i % 5 == 4 ? static_cast<QWidget*>(new QCheckBox("Enable", w))
                                      : new QLineEdit(w);
        w->values.push_back(value);
        w->units.push_back(new QLabel("Units", w));
        grid->addWidget(w->labels.back(), i, 0);
        grid->addWidget(value, i, 1);
        grid->addWidget(w->units.back(), i, 2);
    }
}
PlainDialog::~PlainDialog() = default;

void PlainDialog::Show() { m_widgets->show(); }
// Call it once before Take: an empty combo box can't take an index, and a second call would append
// the choices again.
void PlainDialog::AddChoices() {
    for (std::size_t i = 3; i < m_widgets->values.size(); i += 5)
        static_cast<QComboBox*>(m_widgets->values[i])->addItems({"g/s", "kg/s"});
}
void PlainDialog::Take(int turn) {
    for (std::size_t i = 0; i < m_widgets->values.size(); ++i) {
        // Take(7) writes "7" in row 0 and "8" in row 1, and selects the second choice in row 3
        // because 7 is odd.
        const QString value = QString::number(turn + int(i));
        QWidget* w = m_widgets->values[i];
        if (i % 5 == 3)
            static_cast<QComboBox*>(w)->setCurrentIndex(turn & 1);
        else if (i % 5 == 4)
            static_cast<QCheckBox*>(w)->setChecked(turn & 1);
        else
            static_cast<QLineEdit*>(w)->setText(value);
        m_widgets->labels[i]->setText("Flow " + value);
        m_widgets->units[i]->setText("g/" + value);
    }
}
