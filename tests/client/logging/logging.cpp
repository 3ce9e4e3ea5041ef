/*
 * Drives the data logger dialog through its own controls and parses UTF-16 tab-separated files
 * into rows. OpenLogger comes first, since the other dialog steps look up controls in the view it
 * brings up. Add then picks variables, Start sets the trigger and period, and WaitForMoreRecords
 * polls the displayed count.
 */
#include "tests/client/logging/logging.h"
#include "client/shell/app/commands.h"
#include "platform/ui/tabpages.h"
#include <fstream>

Texts Split(const CString& text, const CString& separator) {
    Texts parts;
    // The last part runs to the end, because substr clamps the huge length from npos. "a,b," gives
    // "a", "b" and "", and empty text gives one empty part. The separator must not be empty, or
    // the position stops advancing.
    for (std::size_t at = 0; at <= text.size(); at += parts.back().size() + separator.size())
        parts.push_back(text.substr(at, text.find(separator, at) - at));
    return parts;
}
CString ReadUtf16(const CString& path) {
    std::ifstream in(ToUtf8(path), std::ios::binary);
    CString text;
    for (char16_t c; in.read(reinterpret_cast<char*>(&c), 2);) text += wchar_t(c);
    EXPECT_TRUE(text.starts_with(L'\xFEFF'));
    return text.erase(0, 1);
}
std::vector<Texts> ReadCsv(const CString& path) {
    CString text = ReadUtf16(path);
    EXPECT_TRUE(text.ends_with(L"\r\n"));
    // Quotes go before splitting, so a tab inside a quoted field still separates.
    std::erase(text, L'"');
    std::vector<Texts> rows;
    for (const CString& line : Split(text, L"\r\n"))
        if (!line.empty()) rows.push_back(Split(line, L"\t"));
    return rows;
}

void Logging::OpenLogger(TransmitterSettings settings, Line line) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(settings, line));
    Choose(ID_DATA_LOGGER);
    ASSERT_TRUE(View()->GetDlgItem(DataLoggerDialog::UpdateUnits));
}
Texts Logging::Offered(int id) {
    Texts names;
    const CListBox& list = *View()->Item<CListBox>(id);
    for (int i = 0; i < list.GetCount(); ++i) names.push_back(list.GetText(i));
    return names;
}
void Logging::ShowPage(int list) {
    // Page index is the offset from ProcessVarsList, so list ids must be consecutive and in tab
    // order.
    View()->Item<CDlgTabCtrl>(DataLoggerDialog::Tabs)->SetCurrentPage(list - DataLoggerDialog::ProcessVarsList);
}
void Logging::Add(const Texts& names) {
    using namespace DataLoggerDialog;
    ShowPage(AllVarsList);
    for (const CString& name : names) {
        View()->Item<CListBox>(AllVarsList)->SetCurSel(-1);
        See().pick(AllVarsList, name);
        // Qualified because the member Add hides the control id.
        See().click(DataLoggerDialog::Add);
    }
}
void Logging::Start(bool timed, const CString& periodMs) {
    using namespace DataLoggerDialog;
    See().click(timed ? OnInterval : OnDataChange);
    See().type(UpdateRate, periodMs);
    See().click(DataLoggerDialog::Start);
}
bool Logging::WaitForMoreRecords(int count) {
    // Fixed before waiting, so records already present don't count.
    const int wanted = Records() + count;
    return Wait([&] { return Records() >= wanted; }, 40);
}
CString Logging::Shown(int row, int column) {
    return View()->Item<CListCtrl>(DataLoggerDialog::LogList)->GetItemText(row, column);
}
void Logging::Answer(int button) {
    ExpectDialog([=](CWnd& prompt) { Screen{prompt}.click(button); });
}
CString Logging::Path(const char* name) const { return FromUtf8((registry.folder() / "Corvane" / name).string()); }
