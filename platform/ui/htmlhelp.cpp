#include "platform/ui/htmlhelp.h"
#include <QApplication>
#include <QFile>
#include <QPointer>
#include <QShortcut>
#include <QTextBrowser>
#include <QTextFrame>
#include "platform/ui/app.h"
#include "platform/ui/peer.h"

static bool Show(const std::filesystem::path& path, DWORD topic) {
    static QPointer<QTextBrowser> shown;
    QFile file(QString::fromStdString(path.string()));
    if (!file.open(QIODevice::ReadOnly)) return false;
    const QString page = QString::fromUtf8(file.readAll()), anchor = QString::number(topic);
    if (topic && !page.contains("name=\"" + anchor + '"')) return false;
    delete shown;
    // A modal dialog lets only its own windows live.
    shown = new QTextBrowser(QApplication::activeModalWidget());
    shown->setAttribute(Qt::WA_DeleteOnClose);
    shown->setWindowFlags(Qt::Window);
    QObject::connect(new QShortcut(Qt::Key_Escape, shown), &QShortcut::activated, shown, &QWidget::close);
    shown->document()->setDocumentMargin(shown->fontMetrics().height());
    shown->setOpenExternalLinks(false);
    shown->setHtml(page);
    shown->setWindowTitle(shown->documentTitle());
    shown->resize(shown->fontMetrics().averageCharWidth() * 80, shown->fontMetrics().height() * 35);
    QTextFrameFormat margins = shown->document()->rootFrame()->frameFormat();
    margins.setBottomMargin(shown->height());  // so that the last topics can stand at the top, too
    shown->document()->rootFrame()->setFrameFormat(margins);
    shown->show();
    if (topic) shown->scrollToAnchor(anchor);
    return true;
}
bool HtmlHelp(const std::filesystem::path& path, DWORD topic) {
    bool found = false;
    RunOnUi([&] { found = Show(path, topic); });
    return found;
}
