/*
 * Keeps a colour for each tab and lets the sheet tell from these whether a page has unwritten
 * changes. OnInitDialog attaches m_tabs to the sheet's tab control; until then the sheet's colour
 * methods answer false.
 */
#include "shared/qorwidgets/qorpropertysheet.h"
#include "shared/qorwidgets/qorcontrol.h"

bool CTabCtrlEx::Install(QorPropertySheet& sheet) {
    CDataExchange dx{sheet, false};
    DDX_Control(dx, ID_TABS, *this);
    return bool(GetSafeHwnd());
}
bool CTabCtrlEx::Store(int i, Entry e) {
    if (i < 0) return false;
    // Tabs skipped by the growth count as reset.
    if (i >= int(m_colors.size())) m_colors.resize(std::size_t(i) + 1);
    m_colors[std::size_t(i)] = e;
    return true;
}
bool CTabCtrlEx::SetTabBackgroundColor(int i, COLORREF c) { return Store(i, {true, c}); }
bool CTabCtrlEx::ResetTabBackgroundColor(int i) { return Store(i, {}); }
bool CTabCtrlEx::GetTabBackgroundColor(int i, COLORREF& c) const {
    if (i < 0 || i >= int(m_colors.size())) return false;
    // An unset entry also answers true, which lets IsHot run on to the end of the list.
    c = m_colors[std::size_t(i)].color;
    return true;
}
bool CTabCtrlEx::TabBackgroundColorIsReset(int i) const {
    return i >= 0 && i < int(m_colors.size()) && !m_colors[std::size_t(i)].set;
}
bool CTabCtrlEx::GetItemColor(int i, COLORREF& c) const {
    return GetTabBackgroundColor(i, c) && m_colors[std::size_t(i)].set;
}
void CTabCtrlEx::OnItemDeleted(int i) {
    // Later entries move down with their tabs: after tab 1 is deleted, the colour of tab 2 is
    // found at 1.
    if (i < int(m_colors.size())) m_colors.erase(m_colors.begin() + i);
}

bool QorPropertySheet::OnInitDialog() {
    const bool result = CPropertySheet::OnInitDialog();
    // The base class has to come first, as the tab control must exist to be attached.
    m_tabs.Install(*this);
    const HINSTANCE texts = QorControl::GetResourceInstance();
    for (const auto& [id, text] : {std::pair(int(ID_WIZNEXT), 2), {ID_WIZBACK, 3}, {IDCANCEL, 5}, {IDHELP, 8}})
        SetDlgItemText(id, LoadString(texts, DWORD(text)));
    return result;
}
bool QorPropertySheet::IsHot() const {
    COLORREF c = 0;
    // The colour is the one that QorControl starts with as its hot colour; a tab in another colour
    // doesn't count.
    for (int i = 0; GetTabBackgroundColor(i, c); ++i)
        if (c == 0x0000FFFF) return true;
    return false;
}
bool QorPropertySheet::OnMessage(MSG& m) {
    return On(m, this).Clicked(57670, &QorPropertySheet::OnHelpCommand).Message(WM_HELP, &QorPropertySheet::OnHelp) ||
           CPropertySheet::OnMessage(m);
}
LRESULT QorPropertySheet::OnHelp(WPARAM, LPARAM control) {
    if (GetActivePage()) SendMessage(GetActivePage()->GetSafeHwnd(), WM_HELP, 0, control);
    return 1;
}
