// The data logger's view before a run: the choice of variables, and the settings.
#include "client/device/connection/transmitter.h"
#include "client/logging/datalogger.h"
#include "client/logging/dataloggerdialog.h"
#include "client/logging/texts.h"
#include "client/logging/variables/names.h"
#include "client/shell/app/mainframe.h"
#include "client/transfer/text/draftfile.h"
#include "platform/ui/app.h"
#include "platform/ui/filedialog.h"
#include <algorithm>

using namespace DataLoggerDialog;

namespace {
// ReadProfile and SaveProfile share this section with the values of m_file, so a new key must not
// have a name that the file choice uses too.
constexpr wchar_t kSection[] = L"DataLogger";
// The order is that of the tabs, and the profile keeps the selected tab as an index. After a
// change of order a stored SelectedTab of 3 would open another page than Favorites. Each table is
// read for its Name column.
const struct {
    int list;
    const wchar_t* table;
    DWORD title;
} kPages[] = {
    {ProcessVarsList, L"ProcessVars", IDS_TAB_PROCESS_VARS},
    {DiagnosticsList, L"Diagnostics", IDS_TAB_DIAGNOSTICS},
    {OutputVarsList, L"OutputVars", IDS_TAB_OUTPUT_VARS},
    {FavoritesList, CDataLoggerDB::kFavorites, IDS_TAB_FAVORITES},
    {AllVarsList, L"AllVars", IDS_TAB_ALL_VARS},
};

/// Empty after Cancel, and when the view has gone meanwhile.
CString AskForSettingsFile(CWnd& view, bool toOpen) {
    // Without a transmitter the model name is empty, and the proposal is just the date. A slash in
    // a model name would count as a path separator: "A/B" on 9 March becomes "A_B 03-09.txt".
    const auto t = Session().GetTransmitter();
    CString name = (t ? t->GetModelName() : CString()) + CTime::GetCurrentTime().Format(L" %m-%d.txt");
    std::ranges::replace(name, L'/', L'_');
    // The handle is copied because messages run during DoModal and may destroy the view.
    // Afterwards the copy can still be checked without touching the object.
    const HWND window = view.GetSafeHwnd();
    CFileDialog dialog(toOpen, L"txt", InDocuments(name),
                       OFN_HIDEREADONLY | OFN_PATHMUSTEXIST | (toOpen ? OFN_FILEMUSTEXIST : OFN_OVERWRITEPROMPT),
                       LoadString(IDS_TEXT_FILE) + L"(*.txt)|*.txt|All Files (*.*)|*.*||", &view);
    return dialog.DoModal() == IDOK && IsWindow(window) ? dialog.GetPathName() : CString();
}
}  // namespace

// ---- The choice of variables

CListTab& DataLogger::CurrentList() const { return static_cast<CListTab&>(*Item<CDlgTabCtrl>(Tabs)->GetCurrentPage()); }
CListCtrl& DataLogger::Log() const { return *Item<CListCtrl>(LogList); }

// The pages and columns come first, then FollowOptions fills the lists. The same routine brings
// them up to date later, so there is one place that decides what is on offer.
void DataLogger::FillLists() {
    for (const auto& page : kPages)
        Item<CDlgTabCtrl>(Tabs)->AddPage(LoadString(page.title), *Item<CListTab>(page.list));
    for (int column = 0; const DWORD title : IDS_COLUMNS) Log().InsertColumn(column++, LoadString(title));
    FollowOptions();
}
// Works on empty lists and on filled ones. A name that isn't offered now is taken out, one that is
// offered and not in the log is put in, and one that is in the log is left alone, as AddVariables
// has hidden it.
void DataLogger::FollowOptions() {
    for (const auto& page : kPages)
        for (const CString& stored : m_database.ListValues(page.table, L"Name")) {
            // Favorites are stored as they were displayed when they were added, perhaps in another
            // language, so they are translated first. The other tables are used as they stand.
            const bool isAsTheUserSawIt = page.list == FavoritesList;
            const CString name = isAsTheUserSawIt ? NameHere(stored) : stored;
            if (!m_values->IsOffered(name))
                Item<CListTab>(page.list)->RemoveName(name);
            else if (!IsChosen(name))
                Item<CListTab>(page.list)->AddName(name);
        }
}
CString DataLogger::NameHere(const CString& inAnyLanguage) {
    return m_database.GetOwnName(DatabaseName(inAnyLanguage));
}
// Compares with the database's names. A displayed name has to go through DatabaseName or NameHere
// first.
bool DataLogger::IsChosen(const CString& name) const {
    return std::ranges::count(m_values->GetVariables(), name, &VarBase::name) != 0;
}
void DataLogger::OnAdd() { AddVariables(CurrentList().GetSelectedNames()); }
// Expects database names. A row is appended only after m_values has taken the variable, which
// keeps the rows and the variables in the same order. A refused name costs a message, and the loop
// goes on with the next one.
void DataLogger::AddVariables(const std::vector<CString>& names) {
    const HWND view = GetSafeHwnd();
    for (const CString& name : names) {
        if (!IsWindow(view) || m_run) return;  // a message may have stood for long
        if (IsChosen(name)) continue;
        if (const CWaitCursor wait; !m_values->AddVariable(name)) {
            Complain(DisplayName(name) + LoadString(IDS_VARIABLE_UNAVAILABLE));
            continue;
        }
        const int row = Log().InsertItem(Log().GetItemCount(), DisplayName(name));
        // The variable just added is the last one in the group, so back() is the one for this row.
        Log().SetItemText(row, UnitsColumn, m_values->GetVariables().back().units);
        for (int column = LastValueColumn; column <= MaxColumn; ++column) Log().SetItemText(row, column, kNoValue);
        // Hidden on every page, since one variable can be in several tables. RemoveVariable undoes
        // this with RestoreName.
        for (const auto& page : kPages) Item<CListTab>(page.list)->HideName(name);
        UpdateControlStates();
    }
}
// The name must be read before the row goes, as the row is what leads to it. The result is the
// group's answer, which OnRemove uses to report a failure.
bool DataLogger::RemoveVariable(int row) {
    const CString name = DatabaseName(Log().GetItemText(row, NameColumn));
    Log().DeleteItem(row);
    // If the options have changed since the variable was chosen, it may no longer be on offer, and
    // then it doesn't return to the lists.
    if (m_values->IsOffered(name))
        for (const auto& page : kPages) Item<CListTab>(page.list)->RestoreName(name);
    UpdateControlStates();
    return m_values->RemoveVariable(name);
}
void DataLogger::OnRemove() {
    std::vector<CString> failed;
    // The selected rows were numbered before any was deleted, so each number is lowered by the
    // count already gone. With rows 1 and 4 selected, row 1 goes first, and the old row 4 is then
    // found at 4 - 1 = 3. The messages wait until the loop is over.
    for (int gone = 0; const int row : Log().GetSelItems())
        if (const CString name = Log().GetItemText(row - gone, NameColumn); !RemoveVariable(row - gone++))
            failed.push_back(name);
    for (const CString& name : failed) Complain(FillText(LoadString(IDS_VARIABLE_NOT_REMOVED), {name}));
}
void DataLogger::OnClearAll() {
    const HWND view = GetSafeHwnd();
    if (!ConfirmEndOfLogging(IDS_CLEARING_STOPS_LOG) || !IsWindow(view)) return;
    // Logging ends before its variables are taken away. The loop below then removes row 0 until
    // the list is empty, and stops early if the view has gone or a run exists.
    StopLogging();
    while (IsWindow(view) && !m_run && Log().GetItemCount()) RemoveVariable(0);
}
// One button does both: on the Favorites page it takes the selected names out, on the other pages
// it adds them. Names that are favorites already aren't stored again.
void DataLogger::OnFavorites() {
    CListTab& favorites = *Item<CListTab>(FavoritesList);
    bool isSaved = true;
    for (const CString& name : CurrentList().GetSelectedNames())
        if (&CurrentList() == &favorites) {
            favorites.RemoveName(name);
            // Two stored names can mean the same variable, for example when it was saved in two
            // languages. Each one whose present name matches is deleted, or the favorite would
            // return at the next FollowOptions.
            for (const CString& stored : m_database.ListValues(CDataLoggerDB::kFavorites, L"Name"))
                if (NameHere(stored) == name) isSaved &= SUCCEEDED(m_database.DeleteFavorite(stored));
        } else if (favorites.AddName(name))
            isSaved &= SUCCEEDED(m_database.InsertFavorite(DisplayName(name)));
    if (!isSaved) Complain(FillText(LoadString(IDS_FAVORITES_NOT_SAVED), {FromUtf8(FavoritesFile().native())}));
}

// ---- Settings

void DataLogger::ReadProfile() {
    CComboBox& units = *Item<CComboBox>(UpdateUnits);
    // The box needs its entries before SetCurSel can select one of them below.
    for (const DWORD unit : IDS_PERIOD_UNITS) units.AddString(LoadString(unit));
    m_file.ReadProfile(kSection);
    SetDlgItemText(UpdateRate, GetProfileString(kSection, L"UpdateRate", L"500"));
    units.SetCurSel(GetProfileInt(kSection, L"UpdateRateUnits", 0));
    Item<CButton>(LogStatus)->SetCheck(GetProfileInt(kSection, L"ErrorLog", 1));
    Item<CButton>(GetProfileInt(kSection, L"LoggingType", 0) ? OnInterval : OnDataChange)->SetCheck(true);
    Item<CDlgTabCtrl>(Tabs)->SetCurrentPage(GetProfileInt(kSection, L"SelectedTab", 0));
}
// Keeps how to log, but not the schedule or the chosen variables; these go into a settings file.
// The keys and the meaning of their numbers must match ReadProfile: LoggingType is 1 for an
// interval and 0 for data changes.
void DataLogger::SaveProfile() const {
    std::vector<CRegKey::Value> values = m_file.GetProfile();
    values.insert(values.end(), {{L"UpdateRate", GetDlgItemText(UpdateRate)},
                                 {L"UpdateRateUnits", DWORD(Item<CComboBox>(UpdateUnits)->GetCurSel())},
                                 {L"ErrorLog", DWORD(Item<CButton>(LogStatus)->GetCheck())},
                                 {L"SelectedTab", DWORD(Item<CDlgTabCtrl>(Tabs)->GetCurSel())},
                                 {L"LoggingType", DWORD(Item<CButton>(OnInterval)->GetCheck())}});
    WriteProfile(kSection, values);
}

// The variables stay empty here. OnSaveSettings adds them itself, and OnLoadSettings passes the
// result to ReadSettings to be filled from the file.
LoggerSettings DataLogger::GetSettings() const {
    return {.file = m_file.Get(),
            .updateRate = GetDlgItemText(UpdateRate),
            .updateUnits = Item<CComboBox>(UpdateUnits)->GetCurSel(),
            .logsStatus = Item<CButton>(LogStatus)->GetCheck() != 0,
            .start = m_start.Get(),
            .stop = m_stop.Get(),
            .append = m_append,
            .variables = {}};
}
void DataLogger::OnSaveSettings() {
    const CString path = AskForSettingsFile(*this, false);
    if (path.empty()) return;
    CFileStream file;
    DraftFile draft(file);
    if (!draft.Open(path, CFileStream::writeUnicode)) return Complain(LoadString(IDS_UNABLE_TO_OPEN_FILE));
    LoggerSettings settings = GetSettings();
    // English names make the file independent of the language it was saved under; OnLoadSettings
    // turns them back with NameHere.
    for (const VarBase& v : m_values->GetVariables()) settings.variables.push_back(m_database.GetEnglishName(v.name));
    WriteSettings(file, settings);
    if (draft.Finish(true)) return;
    draft.Discard();
    Complain(FillText(LoadString(IDS_FILE_NOT_WRITTEN), {path}));
}
void DataLogger::OnLoadSettings() {
    const CString path = AskForSettingsFile(*this, true);
    // A run may have begun while the dialog was open, and its settings must not change under it.
    if (path.empty() || m_run) return;
    CFileStream file;
    if (!file.Open(path, CFile::modeRead)) return Complain(LoadString(IDS_UNABLE_TO_OPEN_FILE));
    // The file is read into a copy, so one that holds no logger settings leaves the view as it
    // was.
    LoggerSettings settings = GetSettings();
    if (!ReadSettings(file, settings)) return Complain(FillText(LoadString(IDS_NO_LOGGER_SETTINGS), {path}));

    OnClearAll();
    m_file.Set(settings.file);
    SetDlgItemText(UpdateRate, settings.updateRate);
    Item<CComboBox>(UpdateUnits)->SetCurSel(settings.updateUnits);
    Item<CButton>(LogStatus)->SetCheck(settings.logsStatus);
    m_start.Set(settings.start);
    m_stop.Set(settings.stop);
    m_append = settings.append;
    // The user's permission was for the file chosen before, not for the one that the settings
    // name.
    m_mayOverwrite.clear();
    const HWND view = GetSafeHwnd();
    if (m_start.IsArmed() && !m_append) OnStartTimeEnable();  // a file can't allow what only the user may
    for (CString& name : settings.variables) name = NameHere(name);
    if (IsWindow(view)) AddVariables(settings.variables);
}
