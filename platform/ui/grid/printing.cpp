#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QSaveFile>
#include "platform/base/folder.h"
#include "platform/ui/filedialog.h"
#include "platform/ui/grid/painter.h"
#include "platform/ui/peer.h"

namespace {
constexpr double kScaleStep = 0.025, kPixelsPerInch = 96, kMarginInches = 0.5;
bool g_usePrinters = true;

bool Print(QPagedPaintDevice& paper, const Grid& grid, int mostPages) {
    paper.setPageMargins(QMarginsF() + kMarginInches, QPageLayout::Inch);
    const QSizeF room = paper.pageLayout().paintRect(QPageLayout::Inch).size() * kPixelsPerInch;
    const GridPainter sheet(grid);
    double scale = 1;
    const auto fits = [&] {
        return sheet.Width() * scale <= room.width() && std::ssize(sheet.Pages(room.height() / scale)) <= mostPages;
    };
    while (scale > 10 * kScaleStep && !fits()) scale -= kScaleStep;

    QPainter painter;
    if (!painter.begin(&paper)) return false;
    const double dots = paper.logicalDpiX() / kPixelsPerInch * scale;
    painter.scale(dots, dots);
    painter.translate((room.width() / scale - sheet.Width()) / 2, 0);
    for (const GridPainter::Page page : sheet.Pages(room.height() / scale)) {
        if (page.first > 1 && !paper.newPage()) return false;
        sheet.Draw(painter, page);
    }
    return painter.end();
}

HRESULT PrintToFile(const Grid& grid, const CString& job, int mostPages, CWnd* parent) {
    CFileDialog dialog(false, L"pdf", FromUtf8(DocumentsFolder().string()) + L"/" + job + L".pdf", OFN_OVERWRITEPROMPT,
                       L"PDF|*.pdf||", parent);
    if (dialog.DoModal() != IDOK) return S_FALSE;
    QBuffer made;  // a writer doesn't tell of a full disk
    made.open(QIODevice::WriteOnly);
    QPdfWriter pdf(&made);
    pdf.setTitle(Q(job));
    pdf.setResolution(int(kPixelsPerInch));
    QSaveFile file(Q(dialog.GetPathName()));
    const bool written = Print(pdf, grid, mostPages) && file.open(QIODevice::WriteOnly) &&
                         file.write(made.data()) == made.size() && file.commit();
    return written ? S_OK : E_FAIL;
}
}  // namespace

void ForgetPrinters() { g_usePrinters = false; }

HRESULT PrintGrid(const Grid& grid, const CString& job, int mostPages, CWnd* parent) {
    const QPrinterInfo standard = g_usePrinters ? QPrinterInfo::defaultPrinter() : QPrinterInfo();
    if (standard.isNull()) return PrintToFile(grid, job, mostPages, parent);
    QPrinter printer(standard);
    printer.setDocName(Q(job));
    return Print(printer, grid, mostPages) && printer.printerState() != QPrinter::Error ? S_OK : E_FAIL;
}
