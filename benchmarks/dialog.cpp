// A dialog with 60 controls opens and takes 60 new values: ours, and the same widgets made with Qt directly.
#include "platform/ui/plain/dialog.h"
#include "platform/ui/testdriver.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoredit.h"
#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>

namespace {
constexpr int kRows = 20;  // a label, an edit or a choice, and a unit in each
using Clock = std::chrono::steady_clock;

double Milliseconds(Clock::time_point since) {
    return std::chrono::duration<double, std::milli>(Clock::now() - since).count();
}
// Runs f 101 times and returns the middle time in milliseconds, so a few runs that the system held
// up don't move the result.
template <class F>
double Median(F f) {
    std::vector<double> all;
    for (int i = 0; i < 101; ++i) {
        const auto start = Clock::now();
        f();
        all.push_back(Milliseconds(start));
        // Comes after the time is taken, so the clean-up isn't counted.
        RunPending();  // deletes what was closed
    }
    // Puts the 51st smallest of the 101 times at index 50, with 50 on either side; the rest stays
    // unsorted.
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
}  // namespace

int main() {
    // The 0 keeps a platform that the environment already names.
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    CWinApp app;
    const DialogTemplate kDialog = DialogTemplate::Of(1, L"Sixty", kLines);

    const double plainOpens = Median([&] {
        PlainDialog d(kRows);
        d.Show();
        app.PumpMessages();
    });
    const double oursOpens = Median([&] {
        CDialog d(kDialog);
        d.Create();
        d.ShowWindow(SW_SHOW);
        app.PumpMessages();
    });
    std::printf("opens:      %.2f ms, with Qt %.2f ms, ratio %.2f\n", oursOpens, plainOpens, oursOpens / plainOpens);

    PlainDialog plain(kRows);
    plain.Show();
    plain.AddChoices();
    CDialog ours(kDialog);
    ours.Create();
    ours.ShowWindow(SW_SHOW);
    // Meets just the rows that MakeLines gave a combo; their choices must exist before SetCurSel
    // picks one.
    for (int i = 3; i < kRows; i += 5)
        for (auto* unit : {L"g/s", L"kg/s"}) ours.Item<CComboBox>(100 + i)->AddString(unit, unit[0] == L'k');
    app.PumpMessages();
    int turn = 0;
    const double plainTakes = Median([&] {
        plain.Take(++turn);
        app.PumpMessages();
    });
    const double oursTakes = Median([&] {
        // Goes on from the plain dialog's count, so it runs from 102 to 202. Each turn changes
        // every value: row 5 shows "107", then "108", while combos and buttons swap between 0 and
        // 1.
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
        app.PumpMessages();
    });
    std::printf("60 values:  %.2f ms, with Qt %.2f ms, ratio %.2f\n", oursTakes, plainTakes, oursTakes / plainTakes);
}
