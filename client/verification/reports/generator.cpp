/*
 * Writes a report to disk as an HTML page with its pictures. SaveReport makes the meter's folder,
 * lets the user choose a name, has all files written to a draft folder beside the chosen one, and
 * moves them over only when every one was written, so a failure while writing leaves an earlier
 * report as it was. The page is made in two steps: ValuesOf escapes the texts of the report and
 * files them by key, and FillTemplate puts them into the template.
 */
#include "client/verification/reports/generator.h"
#include "client/verification/reports/logos.h"
#include "client/verification/reports/templates.h"
#include "client/verification/texts.h"
#include "platform/base/file.h"
#include "platform/base/folder.h"
#include "platform/ui/filedialog.h"

namespace {
namespace fs = std::filesystem;
const ClientText IDS_REPORT_FOLDER(L"Folder of the report");
// Added to the end of a folder's name, the leading dot makes this the extension of the path, by
// which RemoveDrafts knows a draft.
constexpr char kDraft[] = ".incomplete-report";  // nobody else has such folders
// WriteFiles saves the logos under these names and ValuesOf gives the same names to the page, so
// the page's references fit the files.
constexpr const char *kParentLogoFile = "dunmorelogo.bmp", *kMakerLogoFile = "qorlogo.bmp";

// Each character is looked at once, so the ampersands written here are not escaped again. The line
// break goes in unescaped and must therefore be valid HTML already.
CString EscapeHtml(const CString& text, const wchar_t* lineBreak = L"\n") {
    CString html;
    for (wchar_t c : text) switch (c) {
            case L'&':
                html += L"&amp;";
                break;
            case L'<':
                html += L"&lt;";
                break;
            case L'>':
                html += L"&gt;";
                break;
            case L'"':
                html += L"&quot;";
                break;
            case L'\'':
                html += L"&#39;";
                break;
            case L'\n':
                html += lineBreak;
                break;
            default:
                html += c;
        }
    return html;
}

/// A text from the transmitter, as far as it can be part of a folder's name.
CString NamePart(const CString& text) { return text.substr(0, text.find_first_of(CString(L"*/:<>?\\|") + L'\0')); }

bool CreateReportFolder(const TestReport& report, fs::path& folder) {
    // Each part is cut off at its first unsuitable character, not just rid of it: the tag FT:101
    // with the serial number 77 gives FT-77.
    folder = DocumentsFolder() / ToUtf8(LoadString(IDS_REPORTS_FOLDER)) / ToUtf8(LoadString(report.form.folder)) /
             ToUtf8(NamePart(report.tag) + L"-" + NamePart(report.serialNumber));
    return MakeFolder(folder);
}
/// What killed programs have left in the meter's own folder.
void RemoveDrafts(const fs::path& folder) {
    std::error_code error;
    // The paths are gathered first, because it is unspecified what a directory_iterator still
    // finds once entries are removed. A draft that can't be removed is passed over and doesn't
    // stop the save.
    std::vector<fs::path> drafts;
    for (const auto& entry : fs::directory_iterator(folder, error))
        if (entry.path().extension() == kDraft) drafts.push_back(entry.path());
    for (const fs::path& draft : drafts) fs::remove_all(draft, error);
}
fs::path PageName() { return ToUtf8(LoadString(IDS_REPORT_FILE) + L".html"); }

// Flush and Close count towards the result, since buffered data may fail to reach the disk only
// then.
bool WriteReportFile(const std::string& html, const fs::path& path) {
    CFile file;
    return file.Open(FromUtf8(path.string()), CFile::modeCreate | CFile::modeWrite) &&
           file.Write(html.data(), html.size()) && file.Flush() && file.Close();
}

bool WriteFiles(const TestReport& report, const Chart& chart, const fs::path& folder) {
    // The map can't be const, as FillTemplate adds the keys that it misses. The first failure
    // below ends the chain, and SaveReport then removes what was written.
    ReportValueMap values = ReportGenerator::ValuesOf(report);
    return SaveBitmapResource(ParentLogo, folder / kParentLogoFile) &&
           SaveBitmapResource(MakerLogo, folder / kMakerLogoFile) && SaveChart(chart, folder / report.form.graphFile) &&
           WriteReportFile(ReportGenerator::FillTemplate(LoadHtmlTemplate(report.form.htmlTemplate), values),
                           folder / PageName());
}
/// An earlier report there gives way to all of the new one's files: a graph is never another test's. Its page goes
/// first and the new one comes last, so that a killed program leaves no mixture that looks like a report.
bool PutInPlace(const fs::path& draft, const fs::path& folder) {
    std::error_code error;
    // With nothing at the target, a single rename moves the whole draft, and the comma expression
    // answers with the error it set.
    if (!fs::exists(folder, error)) return fs::rename(draft, folder, error), !error;
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(draft, error))
        if (entry.path().filename() != PageName()) files.push_back(entry.path());
    files.push_back(draft / PageName());
    // Removing a page that isn't there sets no error. The first error stops the moves that follow,
    // and as the page is last, it never arrives without its pictures.
    if (!error) fs::remove(folder / PageName(), error);
    for (const fs::path& file : files)
        if (!error) fs::rename(file, folder / file.filename(), error);
    return !error;
}
}  // namespace

bool ReportGenerator::SaveReport(const TestReport& report, const std::optional<Chart>& chart, CWnd* parent) {
    fs::path folder;
    if (!CreateReportFolder(report, folder)) return false;
    RemoveDrafts(folder);
    const TIMESTAMP& t = report.testDate;
    const CString test = Format(L"%04d%02d%02d-%02d%02d%02d", t.year, t.month, t.day, t.hour, t.minute, t.second);
    CString name = test;  // the dialog would put a second report into the first one's folder
    // A second report of the same test gets the test's name with -2, a third one -3; the first
    // free number is taken.
    for (int i = 2; fs::exists(folder / ToUtf8(name)); ++i) name = Format(L"%s-%d", test, i);
    CFileDialog dialog(false, L"", FromUtf8(folder.string()) + L"/" + name, OFN_OVERWRITEPROMPT,
                       LoadString(IDS_REPORT_FOLDER) + L"|*||", parent);
    if (dialog.DoModal() != IDOK) return true;

    folder = ToUtf8(dialog.GetPathName());
    // Beside the target and not inside it, the draft can become the target by a rename.
    const fs::path draft = folder.string() + kDraft;
    std::error_code error;
    fs::remove_all(draft, error);  // perhaps a killed program's
    // create_directory answers false for a folder that already exists too, so a draft that
    // couldn't be removed ends the save here instead of mixing its files with the new ones.
    if (!fs::create_directory(draft, error)) return false;
    // Without a chart nothing is written and the result is false.
    const bool isSaved = chart && WriteFiles(report, *chart, draft) && PutInPlace(draft, folder);
    // This runs after success and failure alike: it finds nothing after a rename of the whole
    // draft, and an emptied folder after a move file by file.
    fs::remove_all(draft, error);
    return isSaved;
}

ReportValueMap ReportGenerator::ValuesOf(const TestReport& report) {
    ReportValueMap values;
    // Empty rows, and headings without a text, have an empty key and stay out of the map.
    const auto add = [&](const TestReport::Text& t) {
        if (!t.key.empty()) values[t.key] = EscapeHtml(t.text);
    };
    // The title is stored twice, as its line breaks can be kept in the heading on the page but not
    // in the title element, which can't hold markup.
    values["Title"] = EscapeHtml(LoadString(report.form.title), L"<br>");
    values["PageTitle"] = EscapeHtml(LoadString(report.form.title), L" ");
    add({"DunmoreLogo", FromUtf8(kParentLogoFile)});
    add({"QorLogo", FromUtf8(kMakerLogoFile)});
    add({"Chart", FromUtf8(report.form.graphFile)});
    add({"Date", report.Date()});
    add({"Time", report.Time()});
    add({"ReportNotes", LoadString(IDS_REPORT_NOTES)});
    add(report.footnote);
    for (const TestReport::Band& band : report.bands)
        for (const TestReport::Section* section : {&band.left, &band.right}) {
            add(section->heading);
            for (const TestReport::Entry& entry : section->entries) {
                add(entry.label);
                if (!entry.label.key.empty()) add({entry.label.key + "Val", entry.value});
            }
        }
    for (const TestReport::Text& signature : report.signatures) add(signature);
    for (const TestReport::Note& note : report.notes) {
        add(note.title);
        for (const TestReport::Text& paragraph : note.paragraphs) add(paragraph);
        for (const TestReport::Text& step : note.steps) add(step);
    }
    return values;
}

// Decides by the current character and the one before it. In a{%Date%}b the brace is first copied
// to the output and taken back when the percent sign follows; Date then gathers in key, and the
// closing pair writes its value between a and b.
std::string ReportGenerator::FillTemplate(std::string_view html, ReportValueMap& values) {
    std::string out, key;
    bool inPlaceholder = false;
    char before = 0;
    for (char c : html) {
        if (c == '\r' || c == '\t' || c == '\xFF') {
        } else if (c == '\n') {
            out += c;
        } else if (!inPlaceholder) {
            inPlaceholder = before == '{' && c == '%';
            inPlaceholder ? out.pop_back() : out.push_back(c);
            // Otherwise a closing brace right after the opening pair would count as the end of an
            // empty key.
            if (inPlaceholder) c = 0;  // this '%' closes nothing
        } else if (before == '%' && c == '}') {
            out += ToUtf8(values[key]);
            key.clear();
            inPlaceholder = false;
        } else if (c != '%') {
            key += c;
        }
        before = c;
    }
    if (!html.empty() && html.back() != '\n') out += '\n';
    return out;
}
