/*
 * Keeps the list box sorted by the displayed names, while callers and m_hidden use those of the
 * database. Each lookup translates first, and a selection is translated back.
 */
#include "client/logging/listtab.h"
#include "client/logging/variables/names.h"
#include "platform/base/letters.h"

int CListTab::Find(const CString& name) const { return FindStringExact(DisplayName(name)); }

bool CListTab::AddName(const CString& name) {
    if (Find(name) >= 0) return false;
    const CString shown = DisplayName(name);
    int at = 0;
    while (at < GetCount() && BlindToCase()(GetText(at), shown)) ++at;
    // Goes before the first row that doesn't sort ahead of it, or at the end.
    InsertString(at, shown);
    return true;
}
void CListTab::RemoveName(const CString& name) {
    if (const int at = Find(name); at >= 0) DeleteString(at);
}
void CListTab::HideName(const CString& name) {
    // Remembers only what was listed, so that RestoreName can't add a name that never was.
    if (Find(name) >= 0) m_hidden.insert(name);
    RemoveName(name);
}
void CListTab::RestoreName(const CString& name) {
    if (m_hidden.erase(name)) AddName(name);
}
std::vector<CString> CListTab::GetSelectedNames() const {
    std::vector<CString> names;
    for (const int row : GetSelItems()) names.push_back(DatabaseName(GetText(row)));
    return names;
}
