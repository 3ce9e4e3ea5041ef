// Brings a group's values to the controls of its screen.
#pragma once
#include "client/device/group/group.h"
#include "platform/ui/window.h"
#include <map>
#include <set>

class QorWindowUpdater : private ScreenControls {
public:
    explicit QorWindowUpdater(CWnd& window) : m_window(window) {}

    /// `changedOnly`: the news; else every item. A control that the user is editing is left alone.
    void Update(QorGroup&, bool changedOnly);
    void Await(ClientSideItem&);  ///< its controls are grey until a new value has come
    void ShowAge(const ClientSideItem&, bool isOld);
    /// Disables and hides the controls of items that this transmitter doesn't have.
    void ApplyUnsupportedControls(const QorGroup&);
    void ShowSources(const QorGroup&);  ///< likewise, after they have changed
    void ClearOnOffPictures();          ///< the lamps are grey until the first value

    bool HasCommunicationFailure() const { return m_communicationFailure; }    ///< of the last items that were shown
    bool HasAdvice() const { return m_communicationFailure || m_isOutdated; }  ///< for the banner, which has its text
    /// Controls that were being edited when their values came, and aren't any more. The next pass shows them.
    std::set<int> GetMissed() const;

private:
    struct Companions {
        std::vector<std::unique_ptr<ClientSideItem>> add;
        std::vector<ClientSideItem*> remove;
    };
    void RemoveCompanions(QorGroup&, QorGroup::ItemSpan);
    void MarkControls(const ClientSideItem&, bool stale);
    void UpdateItemControls(QorGroup&, ClientSideItem&, Companions&);
    void ShowInControl(ClientSideItem&, CWnd& control, const CString* text);

    CString GetText(int control) const override { return m_window.GetDlgItemText(control); }
    void SetText(int control, const CString& text) override { m_window.SetDlgItemText(control, text); }
    void SetDatePart(int control, DatePart, int value) override;
    void SetCodeTable(int combo, const CString& table) override;
    void AddCode(int combo, const CString& text, int code) override;
    void RefillCodes(int combo) override;

    CWnd& m_window;
    std::map<int, WORD> m_days;  ///< of the date controls, as the transmitter has them
    std::set<int> m_missed;      ///< with those that are still being edited
    std::set<CString> m_old;     ///< items whose controls are grey for their age alone
    bool m_communicationFailure = false, m_isOutdated = false;
};
