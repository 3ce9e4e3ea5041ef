// A dialog with 60 controls opens and takes 60 new values: ours, and the same widgets made with Qt directly.
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include "platform/ui/app.h"
#include "platform/ui/dialog.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoredit.h"

namespace {
constexpr int kRows = 20;  // a label, an edit or a choice, and a unit in each
using Clock = std::chrono::steady_clock;

double Milliseconds(Clock::time_point since) {
    return std::chrono::duration<double, std::milli>(Clock::now() - since).count();
}
template <class F>
double Median(F f) {
    std::vector<double> all;
    for (int i = 0; i < 101; ++i) {
        const auto start = Clock::now();
        f();
        all.push_back(Milliseconds(start));
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    std::nth_element(all.begin(), all.begin() + 50, all.end());
    return all[50];
}
template <int... I>
constexpr std::array<Line, sizeof...(I)> MakeLines(std::integer_sequence<int, I...>) {
    return {Row({1000 + I, L"Mass Flow Cutoff"},
                I % 5 == 3   ? Ctl<QorCombo>(100 + I)
                : I % 5 == 4 ? Ctl<QorButton>(100 + I, L"Enable")
                             : Ctl<QorEdit>(100 + I),
                {1100 + I, L"Units"})...};
}
constexpr auto kLines = MakeLines(std::make_integer_sequence<int, kRows>());

struct Plain : QWidget {
    std::vector<QWidget*> values;
    std::vector<QLabel*> labels, units;
    Plain() {
        auto* grid = new QGridLayout(this);
        for (int i = 0; i < kRows; ++i) {
            labels.push_back(new QLabel("Mass Flow Cutoff", this));
            QWidget* value = i % 5 == 3   ? static_cast<QWidget*>(new QComboBox(this))
                             : i % 5 == 4 ? static_cast<QWidget*>(new QCheckBox("Enable", this))
                                          : new QLineEdit(this);
            values.push_back(value);
            units.push_back(new QLabel("Units", this));
            grid->addWidget(labels.back(), i, 0);
            grid->addWidget(value, i, 1);
            grid->addWidget(units.back(), i, 2);
        }
    }
};
}  // namespace

int main() {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    CWinApp app;
    const DialogTemplate kDialog = DialogTemplate::Of(1, L"Sixty", kLines);

    const double plainOpens = Median([] {
        Plain d;
        d.show();
        QCoreApplication::processEvents();
    });
    const double oursOpens = Median([&] {
        CDialog d(kDialog);
        d.Create();
        d.ShowWindow(SW_SHOW);
        QCoreApplication::processEvents();
    });
    std::printf("opens:      %.2f ms, with Qt %.2f ms, ratio %.2f\n", oursOpens, plainOpens, oursOpens / plainOpens);

    Plain plain;
    plain.show();
    CDialog ours(kDialog);
    ours.Create();
    ours.ShowWindow(SW_SHOW);
    for (int i = 3; i < kRows; i += 5) {
        static_cast<QComboBox*>(plain.values[std::size_t(i)])->addItems({"g/s", "kg/s"});
        for (auto* unit : {L"g/s", L"kg/s"}) ours.Item<CComboBox>(100 + i)->AddString(unit, unit[0] == L'k');
    }
    QCoreApplication::processEvents();
    int turn = 0;
    const double plainTakes = Median([&] {
        ++turn;
        for (int i = 0; i < kRows; ++i) {
            const QString value = QString::number(turn + i);
            QWidget* w = plain.values[std::size_t(i)];
            if (i % 5 == 3)
                static_cast<QComboBox*>(w)->setCurrentIndex(turn & 1);
            else if (i % 5 == 4)
                static_cast<QCheckBox*>(w)->setChecked(turn & 1);
            else
                static_cast<QLineEdit*>(w)->setText(value);
            plain.labels[std::size_t(i)]->setText("Flow " + value);
            plain.units[std::size_t(i)]->setText("g/" + value);
        }
        QCoreApplication::processEvents();
    });
    const double oursTakes = Median([&] {
        ++turn;
        for (int i = 0; i < kRows; ++i) {
            const CString value = std::to_wstring(turn + i);
            CWnd* w = ours.GetDlgItem(100 + i);
            if (auto* combo = dynamic_cast<CComboBox*>(w))
                combo->SetCurSel(turn & 1);
            else {
                QorControl* c = nullptr;
                QorControlUtility::IsQorControl(w, c);
                c->Display(i % 5 == 4 ? std::to_wstring(turn & 1) : value);
                c->ResetCoolStateValue();
            }
            ours.SetDlgItemText(1000 + i, L"Flow " + value);
            ours.SetDlgItemText(1100 + i, L"g/" + value);
        }
        QCoreApplication::processEvents();
    });
    std::printf("60 values:  %.2f ms, with Qt %.2f ms, ratio %.2f\n", oursTakes, plainTakes, oursTakes / plainTakes);
}
