#include "platform/ui/htmlhelp.h"
#include <QApplication>
#include <QFile>
#include <QPointer>
#include <QScreen>
#include <QScrollBar>
#include <QShortcut>
#include <QTextBrowser>
#include <QTextFrame>
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "platform/ui/peer.h"

/// Beside the window that it explains, and as narrow as that asks for. Where it has to cover a part of that, the field
/// in use stays in sight.
static void PlaceBeside(QWidget& help) {
    const QWidget* explained = QApplication::activeModalWidget();
    const auto* main = AfxGetApp()->m_pMainWnd;
    const CMDIChildWnd* front = main ? main->GetActiveFrame() : nullptr;
    if (const Peer* p = front && !explained ? Find(*front) : nullptr) explained = p->widget;
    if (!explained) return;
    constexpr int kFrame = 12;
    const QRect room = explained->screen()->availableGeometry();
    const QRect taken(explained->mapToGlobal(QPoint()), explained->size());
    const int right = room.right() - taken.right() - 2 * kFrame, left = taken.left() - room.left() - 2 * kFrame;
    const int width = std::clamp(std::max(left, right), help.width() * 3 / 4, help.width());
    help.resize(width, std::min(help.height(), room.height() - 50));
    const int top = std::clamp(taken.top() - 30, room.top(), std::max(room.top(), room.bottom() - help.height() - 50));
    const int atRight = std::min(taken.right() + kFrame, room.right() - width - kFrame);
    const int atLeft = std::max(taken.left() - kFrame - width, room.left());
    const QWidget* field = QApplication::focusWidget();
    const auto covers = [&](int x) {
        return field && QRect(x, top, width, help.height()).intersects({field->mapToGlobal(QPoint()), field->size()});
    };
    const bool hasRoomAtLeft = left > right && left >= width;  // else the right side has fewer labels and fields
    const bool goesRight = !hasRoomAtLeft && (!covers(atRight) || covers(atLeft));
    help.move(goesRight ? atRight : atLeft, top);
}
/// What stands at its top stays there when the window is made wider or higher.
struct HelpWindow : QTextBrowser {
    using QTextBrowser::QTextBrowser;
    void resizeEvent(QResizeEvent* e) override {
        const QTextCursor top = cursorForPosition({});
        QTextFrameFormat margins = document()->rootFrame()->frameFormat();
        margins.setBottomMargin(height());  // so that the last topics can stand at the top, too
        document()->rootFrame()->setFrameFormat(margins);
        QTextBrowser::resizeEvent(e);
        verticalScrollBar()->setValue(verticalScrollBar()->value() + cursorRect(top).top());
    }
};
static bool Show(const std::filesystem::path& path, DWORD topic) {
    static QPointer<HelpWindow> shown;
    QFile file(QString::fromStdString(path.string()));
    if (!file.open(QIODevice::ReadOnly)) return false;
    const QString page = QString::fromUtf8(file.readAll()), anchor = QString::number(topic);
    if (topic && !page.contains("name=\"" + anchor + '"')) return false;
    delete shown;
    // A modal dialog lets only its own windows live.
    shown = new HelpWindow(QApplication::activeModalWidget());
    shown->setAttribute(Qt::WA_DeleteOnClose);
    shown->setWindowFlags(Qt::Window);
    QObject::connect(new QShortcut(Qt::Key_Escape, shown), &QShortcut::activated, shown, &QWidget::close);
    shown->document()->setDocumentMargin(shown->fontMetrics().height());
    shown->setOpenExternalLinks(false);
    shown->setHtml(page);
    shown->setWindowTitle(shown->documentTitle());
    shown->resize(shown->fontMetrics().averageCharWidth() * 80, shown->fontMetrics().height() * 35);
    PlaceBeside(*shown);
    shown->show();
    if (topic) shown->scrollToAnchor(anchor);
    return true;
}
bool HtmlHelp(const std::filesystem::path& path, DWORD topic) {
    bool found = false;
    RunOnUi([&] { found = Show(path, topic); });
    return found;
}
