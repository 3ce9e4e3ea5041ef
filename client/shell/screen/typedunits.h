// What the user types is meant in the unit beside it. Which label stands for a unit, the group's bindings say.
#pragma once
#include "client/device/group/group.h"
#include "platform/ui/dialog.h"
#include <functional>
#include <map>
#include <set>

class TypedUnits {
public:
    explicit TypedUnits(CWnd& screen) : m_screen(screen) {}
    /// What is typed there is meant for the choice made here, which no binding tells.
    void Follow(int edit, int choice) { m_choices.insert({edit, choice}); }
    /// Each shown edit, with the items that tell what a number in it means.
    void EachUnit(const QorGroup&, const std::function<void(CWnd& edit, ClientSideItem& unit)>&) const;
    /// What the user has typed relies on these, but for what stands in `except`.
    Expectations GetExpected(const QorGroup&, std::span<const int> except = {}) const;
    /// Drops what was typed in a unit that has become another one since the last look. False: there was nothing to
    /// drop.
    bool DropOutdated(const QorGroup&);
    void Look(const QorGroup&);  ///< after the screen has changed a unit itself, and may write a number in it next

private:
    std::set<CWnd*> FindOutdated(const QorGroup&);
    CWnd& m_screen;
    std::set<std::pair<int, int>> m_choices;         // of an edit and a box
    std::map<std::pair<int, CString>, int> m_codes;  // of an edit and an item that tells its unit
};
