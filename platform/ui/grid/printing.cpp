/*
 * Prints a grid by way of a PDF made in memory. PrintGrid asks lpstat for the default printer;
 * with one, the PDF goes to the standard input of lp, without one to a file that the user names.
 * Both programs share one deadline. The PDF is complete before it is passed on, so a failed
 * drawing sends nothing and leaves an existing file alone.
 */
#include <QBuffer>
#include <QDeadlineTimer>
#include <QEventLoop>
#include <QPainter>
#include <QPdfWriter>
#include <QProcess>
#include <QSaveFile>
#include <QStandardPaths>
#include <QTimer>
#include <optional>
#include "platform/base/folder.h"
#include "platform/ui/filedialog.h"
#include "platform/ui/grid/painter.h"
#include "platform/ui/peer.h"

namespace {
constexpr double kScaleStep = 0.025, kPixelsPerInch = 96, kMarginInches = 0.5;

bool Print(QPagedPaintDevice& paper, const Grid& grid, int mostPages) {
    paper.setPageMargins(QMarginsF() + kMarginInches, QPageLayout::Inch);
    const QSizeF room = paper.pageLayout().paintRect(QPageLayout::Inch).size() * kPixelsPerInch;
    const GridPainter sheet(grid);
    // Goes down to about a quarter, where the sheet is printed whether it fits or not. Paper 8.5
    // inches wide leaves room for 720 pixels: a sheet of 780 is too wide at 0.925 and fits at 0.9,
    // if its pages are few enough.
    double scale = 1;
    const auto fits = [&] {
        return sheet.Width() * scale <= room.width() && std::ssize(sheet.Pages(room.height() / scale)) <= mostPages;
    };
    while (scale > 10 * kScaleStep && !fits()) scale -= kScaleStep;

    QPainter painter;
    if (!painter.begin(&paper)) return false;
    // Device dots for one pixel of the sheet. The shift below comes after the scaling and so
    // counts in sheet pixels, hence the room divided by the scale.
    const double dots = paper.logicalDpiX() / kPixelsPerInch * scale;
    painter.scale(dots, dots);
    painter.translate((room.width() / scale - sheet.Width()) / 2, 0);
    for (const GridPainter::Page page : sheet.Pages(room.height() / scale)) {
        // The first page is already there once the painter has begun.
        if (page.first > 1 && !paper.newPage()) return false;
        sheet.Draw(painter, page);
    }
    return painter.end();
}

/// Empty when it can't be drawn.
QByteArray PdfOf(const Grid& grid, const CString& job, int mostPages) {
    QBuffer made;  // a writer to a file doesn't tell of a full disk
    made.open(QIODevice::WriteOnly);
    QPdfWriter pdf(&made);
    pdf.setTitle(Q(job));
    pdf.setResolution(int(kPixelsPerInch));
    return Print(pdf, grid, mostPages) ? made.data() : QByteArray();
}

/// What a program of the print system answers. Nothing when it fails, or when its server keeps it waiting too long:
/// meanwhile the windows live, but take no input.
std::optional<QByteArray> Ask(QDeadlineTimer patience, const QString& program, const QStringList& arguments,
                              const QByteArray& input = {}) {
    QProcess process;
    QEventLoop waiting;
    QObject::connect(&process, &QProcess::finished, &waiting, &QEventLoop::quit);
    QTimer::singleShot(patience.remainingTime(), &waiting, &QEventLoop::quit);
    process.start(program, arguments);
    process.write(input);
    // Marks the end of the input, for which lp would otherwise go on waiting.
    process.closeWriteChannel();
    if (!process.waitForStarted()) return {};
    waiting.exec(QEventLoop::ExcludeUserInputEvents);
    // When the deadline ended the wait, the program still runs; it is killed as `process` is
    // destroyed.
    const bool isDone = process.state() == QProcess::NotRunning && process.exitStatus() == QProcess::NormalExit;
    return isDone && !process.exitCode() ? std::optional(process.readAllStandardOutput()) : std::nullopt;
}

HRESULT PrintToFile(const Grid& grid, const CString& job, int mostPages, CWnd* parent) {
    CFileDialog dialog(false, L"pdf", FromUtf8(DocumentsFolder().string()) + L"/" + job + L".pdf", OFN_OVERWRITEPROMPT,
                       L"PDF|*.pdf||", parent);
    if (dialog.DoModal() != IDOK) return S_FALSE;
    const QByteArray pdf = PdfOf(grid, job, mostPages);
    QSaveFile file(Q(dialog.GetPathName()));
    const bool written =
        !pdf.isEmpty() && file.open(QIODevice::WriteOnly) && file.write(pdf) == pdf.size() && file.commit();
    return written ? S_OK : E_FAIL;
}
}  // namespace

HRESULT PrintGrid(const Grid& grid, const CString& job, int mostPages, CWnd* parent) {
    const QDeadlineTimer patience(10'000);
    const bool canPrint = !QStandardPaths::findExecutable("lp").isEmpty();
    // Without lp the answer is empty, not missing, so a file is offered; an lpstat that fails or
    // is too slow ends in E_FAIL. LC_ALL=C keeps the user's language out of the wording that is
    // searched below.
    const auto standard = canPrint ? Ask(patience, "env", {"LC_ALL=C", "lpstat", "-d"}) : QByteArray();
    if (!standard) return E_FAIL;
    if (!standard->contains(": ")) return PrintToFile(grid, job, mostPages, parent);  // it names none
    const QByteArray pdf = PdfOf(grid, job, mostPages);
    return !pdf.isEmpty() && Ask(patience, "lp", {"-o", "fit-to-page", "-t", Q(job)}, pdf) ? S_OK : E_FAIL;
}
