/*
 * Runs the controls in which the user picks a log file's type, delimiter and name, and opens the
 * file they describe. The controls themselves hold the state: Get, GetPath and Open read them anew
 * at each call, and Set and ReadProfile fill them. A change of type passes through OnFileType,
 * which keeps description, extension and delimiter box in step. A caller can use AskAboutFile to
 * learn what to do with an existing file and then pass the matching mode to Open.
 */
#include "client/logging/files/filechoice.h"
#include "client/logging/texts.h"
#include "platform/base/folder.h"
#include "platform/ui/dialog.h"
#include "platform/ui/filedialog.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>
#include <cwctype>

namespace {
using namespace FileChoiceRows;
// Stands for a tab in the delimiter box, where a real one could not be seen. Set translates into
// it and Open translates back.
constexpr wchar_t kTab[] = L"<tab>";

const struct FileType {
    int button;
    LogFormat format;
    const wchar_t *extension, *filterMark;
    DWORD description;
} kTypes[] = {
    {TxtButton, LogFormat::Txt, L".txt", L"", IDS_TEXT_FILE},
    {CsvButton, LogFormat::Csv, L".csv", L"(CSV)", IDS_CSV_FILE},
    {DifButton, LogFormat::Dif, L".dif", L"(DIF)", IDS_DIF_FILE},
};
// Falls back to the second entry, CSV, while no button is checked, so the order of kTypes matters.
const FileType& ChosenIn(const CWnd& view) {
    for (const FileType& type : kTypes)
        if (view.Item<CButton>(type.button)->GetCheck()) return type;
    return kTypes[1];
}

/// The end of "Tank 1.5" is no extension.
CString WithExtension(CString name, const CString& extension) {
    // Only letters after the last dot count as an extension: "log.txt" becomes "log.csv", while
    // "Tank 1.5" becomes "Tank 1.5.csv". A dot in a folder's name is left alone, since the
    // backslash after it is no letter. A name that was nothing but an extension ends up empty and
    // stays so.
    const std::size_t dot = name.rfind(L'.');
    if (dot != name.npos && std::all_of(name.begin() + std::ptrdiff_t(dot) + 1, name.end(), iswalpha)) name.erase(dot);
    return name.empty() ? name : name + extension;
}

class DataloggerOverwritePrompt : public CDialog {
public:
    DataloggerOverwritePrompt() : CDialog(kDialog) {}
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(OverwriteDialog::OverwriteButton, &DataloggerOverwritePrompt::OnOverwrite)
                   .Clicked(OverwriteDialog::AppendButton, &DataloggerOverwritePrompt::OnAppend) ||
               CDialog::OnMessage(m);
    }
    // The answer starts as Cancel and only the two buttons change it, so closing the prompt in
    // another way counts as Cancel.
    FileChoice::Answer Ask() { return DoModal(), m_answer; }

private:
    static constexpr Line kLines[] = {
        Row({OverwriteDialog::Prompt}),
        Buttons(Ctl<CButton>(OverwriteDialog::OverwriteButton, L"Overwrite"),
                Ctl<CButton>(OverwriteDialog::AppendButton, L"Append", Default), Ctl<CButton>(IDCANCEL, L"Cancel")),
    };
    static constexpr DialogTemplate kDialog{305, L"Data Logger", kLines};

    bool OnInitDialog() override {
        SetDlgItemText(OverwriteDialog::Prompt, LoadString(IDS_FILE_EXISTS));
        const bool result = CDialog::OnInitDialog();
        GetDlgItem(OverwriteDialog::AppendButton)->SetFocus();  // Enter loses nothing
        return result;
    }
    void OnOverwrite() { m_answer = FileChoice::Answer::Overwrite, EndDialog(IDOK); }
    void OnAppend() { m_answer = FileChoice::Answer::Append, EndDialog(IDOK); }
    FileChoice::Answer m_answer = FileChoice::Answer::Cancel;
};
}  // namespace

// Joining paths lets an absolute name replace the folder: "log.txt" lands in the documents,
// "D:\log.txt" stays where it is.
CString InDocuments(const CString& name) { return FromUtf8((DocumentsFolder() / ToUtf8(name)).string()); }
void Complain(const CString& text) { QorUtility::QorMessageBox({}, text, {}, MB_ICONEXCLAMATION); }

bool FileChoice::OnMessage(MSG& m) {
    return bool(On(m, this)
                    .Clicked({TxtButton, CsvButton, DifButton}, &FileChoice::OnFileType)
                    .Clicked(Browse, &FileChoice::OnBrowse));
}
// Set calls this too, after checking a button. The delimiter is offered for text files alone,
// because the other formats ignore it.
void FileChoice::OnFileType() {
    const FileType& type = ChosenIn(m_view);
    m_view.SetDlgItemText(TypeDescription, L"(" + LoadString(type.description) + L")");
    m_view.SetDlgItemText(FileName, WithExtension(m_view.GetDlgItemText(FileName), type.extension));
    m_view.ShowItems({DelimiterLabel, Delimiter}, type.format == LogFormat::Txt);
}
void FileChoice::OnBrowse() {
    const FileType& type = ChosenIn(m_view);
    const CString extension = type.extension;
    // For CSV this gives "(CSV)", the description and "(*.csv)|*.csv||": the shown text, the
    // pattern and the end of the list.
    const CString filter =
        type.filterMark + LoadString(type.description) + Format(L"(*%s)|*%s||", extension, extension);
    // The view can be destroyed while the dialog is open, so its handle is kept here and tested
    // before m_view is used again. The name is also left alone if its field has been disabled by
    // then.
    const HWND view = m_view.GetSafeHwnd();
    CFileDialog dialog(m_dialog == OpenDialog, extension.substr(1), InDocuments(L"log" + extension),
                       OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT | OFN_PATHMUSTEXIST, filter, &m_view);
    dialog.DoModal();  // after Cancel it holds the proposed name
    if (IsWindow(view) && m_view.GetDlgItem(FileName)->IsWindowEnabled())
        m_view.SetDlgItemText(FileName, dialog.GetPathName());
}

FileChoice::Settings FileChoice::Get() const {
    return {ChosenIn(m_view).button, m_view.GetDlgItemText(FileName), m_view.GetDlgItemText(Delimiter)};
}
// An unknown type, perhaps from the stored settings, leaves the checked button or CSV in force.
// The button has to be checked before OnFileType, which reads it to choose the name's extension.
void FileChoice::Set(const Settings& settings) {
    const bool isKnown = std::ranges::count(kTypes, settings.type, &FileType::button);
    m_view.Item<CButton>(isKnown ? settings.type : ChosenIn(m_view).button)->SetCheck(true);
    m_view.SetDlgItemText(FileName, settings.name);
    m_view.SetDlgItemText(Delimiter, settings.delimiter == L"\t" ? kTab : settings.delimiter);
    OnFileType();
}
// Meant for one call per view, as each call adds the delimiters to the list again.
void FileChoice::ReadProfile(const CString& section) {
    m_view.SetDlgItemText(DelimiterLabel, LoadString(IDS_DELIMITER));
    for (const wchar_t* delimiter : {+kTab, L",", L".", L"-", L"\\", L"/", L"|"})
        m_view.Item<CComboBox>(Delimiter)->AddString(delimiter);
    // The default name ends in .txt but the default type is CSV; Set turns it into log.csv.
    Set({GetProfileInt(section, L"FileType", CsvButton),
         GetProfileString(section, L"FileName", InDocuments(L"log.txt")),
         GetProfileString(section, L"Delimiter", L",")});
}
std::vector<CRegKey::Value> FileChoice::GetProfile() const {
    const Settings s = Get();
    return {{L"FileName", s.name}, {L"Delimiter", s.delimiter}, {L"FileType", DWORD(s.type)}};
}
void FileChoice::Enable(bool on) {
    m_view.EnableItems({TxtButton, CsvButton, DifButton, Delimiter, FileName, Browse}, on);
}

CString FileChoice::GetPath() const { return InDocuments(m_view.GetDlgItemText(FileName)); }
FileChoice::Answer FileChoice::AskAboutFile() {
    // With the error code, a path that can't be examined raises no exception and counts as no
    // file, as does a folder.
    if (std::error_code ignored; !std::filesystem::is_regular_file(ToUtf8(GetPath()), ignored)) return Answer::NoFile;
    const HWND view = m_view.GetSafeHwnd();
    const Answer answer = DataloggerOverwritePrompt().Ask();
    return IsWindow(view) ? answer : Answer::Cancel;
}
std::unique_ptr<CLogFile> FileChoice::Open(Mode mode) {
    const CString delimiter = Get().delimiter;
    // The box is editable, so any text can arrive here as the delimiter, even an empty one.
    auto file = CLogFile::Create(ChosenIn(m_view).format, delimiter == kTab ? L"\t" : delimiter);
    if (mode == Mode::Draft ? file->OpenDraft(GetPath()) : file->Open(GetPath(), mode == Mode::Append)) return file;
    Complain(LoadString(IDS_UNABLE_TO_OPEN_FILE));
    return nullptr;
}
