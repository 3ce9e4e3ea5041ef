/*
 * Asks for a file name with Qt's file dialog, or through g_stand.askFile when that is set. m_name
 * goes in as the proposal and comes out as the choice, so GetPathName has a chosen name only after
 * DoModal has given IDOK.
 */
#include "platform/ui/filedialog.h"
#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QRegularExpressionValidator>
#include <QShortcut>
#include <filesystem>
#include "platform/base/folder.h"
#include "platform/ui/app.h"
#include "platform/ui/peer.h"

CFileDialog::CFileDialog(bool open, const CString& extension, const CString& name, UINT flags, const CString& filter,
                         CWnd* parent)
    : m_open(open), m_extension(extension), m_name(name), m_flags(flags), m_filter(filter), m_parent(parent) {}

/// "Text (*.txt)|*.txt|All (*.*)|*.*||" becomes {"Text (*.txt)", "All (*)"}.
static QStringList NameFilters(const CString& filter) {
    QStringList all;
    const QStringList parts = Q(filter).split('|', Qt::SkipEmptyParts);
    // Cuts the pattern that ends a label: "Text (*.txt)" becomes "Text", which is the key for the
    // translation.
    static const QRegularExpression shown("\\s*\\([^)]*\\)\\s*$");
    // Labels and patterns alternate; a last label without a pattern is dropped.
    for (int i = 0; i + 1 < parts.size(); i += 2) {
        QString patterns = parts[i + 1];
        // Qt parts patterns with spaces, so "*.txt;*.doc" becomes "*.txt *.doc". As a plain
        // wildcard "*.*" would miss names without a dot.
        patterns.replace(';', ' ').replace("*.*", "*");
        const QByteArray kind = QString(parts[i]).remove(shown).toUtf8();
        all << QCoreApplication::translate("", kind) + " (" + patterns + ")";
    }
    return all;
}
int CFileDialog::DoModal() {
    std::error_code ignored;
    const bool mustExist = m_flags & OFN_FILEMUSTEXIST;
    // An absolute name replaces the folder in this join, so it is looked for where it points. If
    // the check itself fails, exists() gives false and the name is cleared too.
    if (mustExist && !std::filesystem::exists(DocumentsFolder() / ToUtf8(m_name), ignored)) m_name.clear();
    bool chosen = false;
    RunOnUi([&] {
        if (g_stand.askFile) {
            chosen = g_stand.askFile(m_name);
            return;
        }
        const ModalScope scope;
        QFileDialog d(m_parent && Find(*m_parent) ? Find(*m_parent)->widget : QApplication::activeWindow());
        d.setAcceptMode(m_open ? QFileDialog::AcceptOpen : QFileDialog::AcceptSave);
        d.setFileMode(m_open && (m_flags & OFN_FILEMUSTEXIST) ? QFileDialog::ExistingFile : QFileDialog::AnyFile);
        d.setOption(QFileDialog::DontConfirmOverwrite, !(m_flags & OFN_OVERWRITEPROMPT));
        d.setNameFilters(NameFilters(m_filter));
        d.setDefaultSuffix(Q(m_extension));
        d.setDirectory(QString::fromStdString(DocumentsFolder().string()));  // unless the name has a folder
        d.selectFile(Q(m_name));
        if (auto* name = d.findChild<QLineEdit*>())  // it would take only what stands between two quotes
            name->setValidator(new QRegularExpressionValidator(QRegularExpression("[^\"]*"), name));
        if (m_parent)  // it comes before that dialog is seen
            QObject::connect(new QShortcut(Qt::Key_F1, &d), &QShortcut::activated,
                             [this] { SendMessage(m_parent->GetSafeHwnd(), WM_HELP); });
        chosen = d.exec() == QDialog::Accepted && !d.selectedFiles().isEmpty();
        // After a cancel the proposal stays as it was.
        if (chosen) m_name = FromQ(d.selectedFiles().first());
    });
    return chosen ? IDOK : IDCANCEL;
}
