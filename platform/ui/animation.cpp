/*
 * Turns a progress bar into an endless animation, advanced by a timer that the bar owns and that
 * therefore ends with it.
 */
#include "platform/ui/animation.h"
#include <QProgressBar>
#include <QTimer>
#include "platform/ui/peer.h"

void CAnimateCtrl::OnAttach(const CString&) {
    static constexpr int kSteps = 10, kStepMs = 200;
    As<QProgressBar>(*this, [&](QProgressBar& bar) {
        bar.setRange(0, kSteps);
        bar.setValue(1);
        bar.setTextVisible(false);
        auto* timer = new QTimer(&bar);
        QObject::connect(timer, &QTimer::timeout, &bar, [&bar] {
            // Runs from 1 to 10 and back to 1, never 0: 9 % 10 + 1 is 10, 10 % 10 + 1 is 1.
            if (bar.isVisible()) bar.setValue(bar.value() % kSteps + 1);
        });
        timer->start(kStepMs);
    });
}
