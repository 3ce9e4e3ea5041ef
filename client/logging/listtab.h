#pragma once
#include "platform/ui/controls.h"
#include <set>

/// A sorted list of variables to choose from. It is given their names in the database, and shows the user's.
class CListTab : public CListBox {
public:
    bool AddName(const CString&);  ///< false: it has that one
    void RemoveName(const CString&);
    void HideName(const CString&);  ///< while it is being logged
    void RestoreName(const CString&);
    std::vector<CString> GetSelectedNames() const;

private:
    int Find(const CString& name) const;
    std::set<CString> m_hidden;
};
