#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qorstore/clientdatabase.h"
#include <algorithm>

bool QorCombo::OnMessage(MSG& m) {
    return On(m, this)
               .Own(CBN_SELCHANGE, &QorCombo::OnSelect)
               .Own(CBN_EDITCHANGE, &QorCombo::OnSelect)
               .Own(EN_SETFOCUS, &QorCombo::OnSetFocus)
               .Message(WM_CONTROL_ERASE, &QorCombo::OnErase)
               .Message(WM_CONTROL_CLEAR_HOT, &QorCombo::OnClearHot) ||
           CComboBox::OnMessage(m);
}
void QorCombo::OnSelect() {
    m_fresh = false;  // a value of the device that came meanwhile wasn't shown
    EnableHotStateChanges(true);
    DetermineAndSetHotState();
}
void QorCombo::OnSetFocus() {
    if (!IsHot()) ResetCoolStateValue();
}
void QorCombo::OnErase() {
    SetCurSel(-1);
    SetWindowText(L"");
}

int QorCombo::FindUsingDataItem(DWORD data) const {
    for (int i = 0; i < GetCount(); ++i)
        if (const LPARAM d = GetItemData(i); d != -1 && DWORD(d) == data) return i;
    return -1;
}
int QorCombo::SetCurSel(int i) {
    CComboBox::SetCurSel(i);
    DetermineAndSetHotState();
    return GetCurSel();
}
int QorCombo::GetCoolIndex() const {
    if (m_fresh || !m_cool) return GetCurSel();
    for (int i = 0; i < GetCount(); ++i)  // "lb" and not the "lb/min" before it
        if (GetText(i) == *m_cool) return i;
    return m_cool->empty() ? -1 : FindString(*m_cool);
}
bool QorCombo::ResetCoolStateValue() {
    m_cool = GetCurrentValue();
    m_fresh = false;
    return true;
}
void QorCombo::ChangeToCoolValue() {
    SetCurSel(GetCoolIndex());
    ClearHot(true);
}
bool QorCombo::CurrentValueWillChange(const CString& text) const {
    if (text.empty()) return GetCurSel() >= 0;
    return FindUsingDataItem(DWORD(IntegerValue(text))) != GetCurSel();
}

COLORREF QorCombo::GetItemColor(int index) { return m_cool && GetText(index) == *m_cool ? 0 : GetHotColor(); }

// ---- code combo box
static ClientDatabase* g_database = nullptr;
void QorCodeCombo::SetDatabase(ClientDatabase* db) { g_database = db; }

void QorCodeCombo::OnAttach(const CString& tables) {
    if (!tables.empty()) m_tables.clear();
    for (std::size_t at = 0; at < tables.size();) {
        const std::size_t comma = std::min(tables.find(L',', at), tables.size());
        m_tables.push_back(tables.substr(at, comma - at));
        at = comma + 1;
    }
    if (g_database) Init(g_database);
}
static CString Trim(const CString& s) {
    const std::size_t first = s.find_first_not_of(L' ');
    return first == s.npos ? CString() : s.substr(first, s.find_last_not_of(L' ') - first + 1);
}
DWORD QorCodeCombo::Init(ClientDatabase* db, const CodeTexts* texts) {
    if (!db) return QOR_E_CLIENT_DATABASE_ACCESS;
    if (m_tables.empty()) return 0;
    ResetContent();
    m_unlisted.reset();
    bool any = false;
    DWORD result = 0;
    for (const CString& table : m_tables)
        for (result = db->GetFirstRecord(table); result == 0; result = db->GetNextRecord()) {
            CString code, text, configurable;
            db->GetFieldValue(L"Code", code, db->GetActiveTableIterator());
            db->GetFieldValue(L"Name", text, db->GetActiveTableIterator());
            db->GetFieldValue(L"IsConfigurable", configurable, db->GetActiveTableIterator());
            m_hasConfigurable |= configurable == L"1";
            if (texts && configurable == L"1")
                if (const auto own = texts->find(IntegerValue(code)); own != texts->end()) text = own->second;
            AddMyEntry(Trim(text), IntegerValue(code));
            any = true;
        }
    for (const auto& [code, text] : m_lasting) AddMyEntry(text, code);
    if (!any) return QOR_E_CLIENT_DATABASE_ACCESS;
    return result == QOR_W_END_OF_RECORDS ? 0 : result;
}
DWORD QorCodeCombo::AddMyEntry(const CString& text, int code) {
    if (FindStringExact(text) >= 0) return 0;
    return AddString(text, code) < 0 ? QOR_E_OUT_OF_MEMORY : 0;
}
void QorCodeCombo::AddLastingEntry(const CString& text, int code) {
    m_lasting[code] = text;
    AddMyEntry(text, code);
}
bool QorCodeCombo::DeleteMyEntry(const CString& beginning) {
    const int i = FindString(beginning);
    if (i >= 0) DeleteString(i);
    return i >= 0;
}
void QorCodeCombo::Withhold(int code) {
    if (const int i = FindCode(code); i >= 0 && i != GetCurSel() && i != GetCoolIndex()) DeleteString(i);
}
bool QorCodeCombo::IsUnlisted(int index) const {
    return m_unlisted && index >= 0 && int(GetItemData(index)) == *m_unlisted;
}
bool QorCodeCombo::CurrentValueWillChange(const CString& text) const {
    return text.empty() ? GetCurSel() >= 0 : GetCurSel() < 0 || GetSelectedCode() != IntegerValue(text);
}
DWORD QorCodeCombo::Display(const CString& text) {
    if (const int former = m_unlisted ? FindCode(*m_unlisted) : -1; IsUnlisted(former)) DeleteString(former);
    m_unlisted.reset();
    const int code = IntegerValue(text);
    int i = text.empty() ? -1 : FindCode(code);
    if (i < 0 && !text.empty()) {
        CString name;
        for (const CString& table : m_tables)
            if (g_database && name.empty() && g_database->GetEvenIfHidden(table, L"Name", code, name))
                name = Trim(name);
        i = AddString(name.empty() || FindStringExact(name) >= 0 ? std::to_wstring(code) : name, code);
        m_unlisted = code;
    }
    CComboBox::SetCurSel(i);
    if (!HasCoolValue()) ResetCoolStateValue();
    return 0;
}
bool QorCodeCombo::Refill(ClientDatabase* db, const CodeTexts* texts) {
    if (m_tables.empty() || m_keepsEntries) return true;
    const bool wasHot = IsHot(), wasListed = GetCurSel() >= 0 && !IsUnlisted(GetCurSel());
    const int shown = GetSelectedCode(), cool = wasHot ? GetCoolIndex() : GetCurSel();
    const CString devices = cool < 0 ? L"" : std::to_wstring(GetItemData(cool));
    ClearHot(false);
    Init(db, texts);
    const bool isKept = FindCode(shown) >= 0;
    Display(devices);
    ResetCoolStateValue();
    if (wasHot && isKept) {
        CComboBox::SetCurSel(FindCode(shown));
        SetHot(true);
    }
    return isKept || !wasListed;
}

// ---- list box
bool QorListBox::OnMessage(MSG& m) {
    return On(m, this).Own(LBN_SELCHANGE, &QorListBox::OnSelect).Own(EN_SETFOCUS, &QorListBox::OnSetFocus) ||
           CListBox::OnMessage(m);
}
void QorListBox::OnSetFocus() {
    if (!IsHot()) ResetCoolStateValue();
}
DWORD QorListBox::Init(ClientDatabase* db) {
    ResetContent();
    DWORD result = db ? db->GetFirstRecord(m_table) : QOR_E_CLIENT_DATABASE_ACCESS;
    for (; result == 0; result = db->GetNextRecord()) {
        CString code, text;
        db->GetFieldValue(L"Code", code, db->GetActiveTableIterator());
        db->GetFieldValue(L"Name", text, db->GetActiveTableIterator());
        if (AddString(text, IntegerValue(code)) < 0) return QOR_E_OUT_OF_MEMORY;
    }
    if (GetCount() == 0) return QOR_E_CLIENT_DATABASE_ACCESS;
    return result == QOR_W_END_OF_RECORDS ? 0 : result;
}
DWORD QorListBox::AddMyEntry(const CString& text, int code) {
    if (FindStringExact(text) >= 0) return 0;
    return AddString(text, code) < 0 ? QOR_E_OUT_OF_MEMORY : 0;
}
bool QorListBox::DeleteMyEntry(const CString& beginning) {
    const int i = FindString(beginning);
    if (i >= 0) DeleteString(i);
    return i >= 0;
}
bool QorListBox::ResetCoolStateValue() {
    if (GetCurSel() >= 0) m_cool = GetText(GetCurSel());
    return true;
}
void QorListBox::ChangeToCoolValue() {
    SetSel(FindStringExact(m_cool));
    ClearHot(true);
}
bool QorListBox::HasCurrentValueChanged() const { return GetCurSel() < 0 || GetText(GetCurSel()) != m_cool; }
