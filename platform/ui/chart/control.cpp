/*
 * Shows a chart in a widget, repaints it whenever the data changes and offers a context menu that
 * saves it as a picture. The chart is held in an optional: without one, drawing falls back to an
 * empty Chart, appending adds nothing, and neither menu nor save dialog appears. The menu's
 * handlers carry the window handle, not a pointer to the control, and look the control up again
 * with Find at each step.
 */
#include <QMenu>
#include <QPainter>
#include "platform/base/folder.h"
#include "platform/ui/messagebox.h"
#include "platform/base/resource.h"
#include "platform/ui/chart/chart.h"
#include "platform/ui/filedialog.h"
#include "platform/ui/peer.h"
#include "platform/ui/picture.h"

namespace {
constexpr int kTexts = 30100;  // the chart's number in language packs

void MakeRoom(Peer& p, std::size_t axes) {
    const int line = p.widget->fontMetrics().height();
    // One or two axes both give 22 lines of height, three give 6 + 8 * 3 = 30.
    p.widget->setMinimumSize(46 * line, std::max(22, 6 + 8 * int(axes)) * line);
}

void ShowMenu(HWND chart, QPoint at) {
    const Peer* peer = Find(chart);
    if (!peer || !static_cast<CChartCtrl*>(peer->object)->GetChart()) return;
    auto* menu = new QMenu(peer->widget);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    const QAction* save = menu->addAction(Q(LoadDialogText(kTexts, 1, L"&Save Picture...")));
    const auto run = [chart] {
        const HandlerScope scope;
        // The queued call runs later, when the control may have gone, so it is looked up afresh.
        if (const Peer* p = Find(chart)) RunGuarded([&] { static_cast<CChartCtrl*>(p->object)->SavePictureAs(); });
    };
    QObject::connect(save, &QAction::triggered, peer->widget, run, Qt::QueuedConnection);  // once the menu has gone
    menu->popup(peer->widget->mapToGlobal(at));
}
}  // namespace

void CChartCtrl::OnAttach(const CString&) {
    With(*this, [](Peer& p) {
        MakeRoom(p, 1);
        p.widget->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        p.widget->setContextMenuPolicy(Qt::CustomContextMenu);
        QObject::connect(p.widget, &QWidget::customContextMenuRequested, p.widget,
                         [chart = p.hwnd](QPoint at) { ShowMenu(chart, at); });
    });
}

void CChartCtrl::SetChart(std::optional<Chart> chart) {
    m_chart = std::move(chart);
    if (m_chart) With(*this, [&](Peer& p) { MakeRoom(p, m_chart->y.size()); });
    Invalidate();
}
void CChartCtrl::Append(double at, std::initializer_list<double> values) {
    if (m_chart) m_chart->Append(at, values);
    Invalidate();
}

void CChartCtrl::SavePictureAs() {
    if (!m_chart) return;
    const Chart chart = *m_chart;  // as it was when the user asked
    CFileDialog dialog(false, L"png", FromUtf8((DocumentsFolder() / "Graph.png").string()), OFN_OVERWRITEPROMPT,
                       L"PNG|*.png|JPEG|*.jpg|BMP|*.bmp||", GetParent());
    // A cancelled dialog never reaches SaveChart, so the message appears only after a failed save.
    if (dialog.DoModal() == IDOK && !SaveChart(chart, ToUtf8(dialog.GetPathName())))
        ShowMessageBox({}, LoadDialogText(kTexts, 2, L"Unable to save the picture."), L"", MB_ICONEXCLAMATION);
}

bool CChartCtrl::OnDraw(CDC& dc) {
    const CRect area = dc.GetArea();
    dc.FillSolidRect(area, 0xA0A0A0);
    // The pixel left free on each side keeps the grey fill visible as a frame.
    const CRect inside{area.left + 1, area.top + 1, area.right - 1, area.bottom - 1};
    DrawChart(dc.GetPainter(), inside, m_chart ? *m_chart : Chart());
    return true;
}
