// Lists of texts with codes.
#pragma once
#include "platform/ui/controls.h"
#include "shared/qorwidgets/qorcontrol.h"
#include <map>
#include <optional>

class ClientDatabase;
using CodeTexts = std::map<int, CString>;

/// While it is open it shows which entry is the device's value and which ones would be a change.
class QorCombo : public DataBound<CComboBox> {
public:
    bool OnMessage(MSG&) override;
    COLORREF GetItemColor(int index) override;  ///< choosing it would be a change

    int FindUsingDataItem(DWORD data) const;  ///< -1: none
    int SetCurSel(int);                       ///< also judges whether the box is hot
    int GetCoolIndex() const;
    CString GetCurrentValue() const { return GetWindowText(); }  ///< the selected entry, or what was typed
    void SetNotYetDrawn() { m_fresh = true; }  ///< the next selection is the device's, whatever it was before

    bool ResetCoolStateValue() override;
    void ChangeToCoolValue() override;
    bool HasCurrentValueChanged() const override { return GetCurrentValue() != m_cool.value_or(L""); }
    bool CurrentValueWillChange(const CString& text) const override;

protected:
    bool HasCoolValue() const { return m_cool.has_value(); }

private:
    void OnSelect();
    void OnSetFocus();
    void OnErase();
    std::optional<CString> m_cool;
    bool m_fresh = true;
};

/// Filled from code tables of the client database.
class QorCodeCombo : public QorCombo {
public:
    QorCodeCombo() = default;
    explicit QorCodeCombo(const CString& table) { SetTableName(table); }
    QorCodeCombo(std::initializer_list<CString> tables) : m_tables(tables) {}
    /// The text of a template names the table, or several with commas between, and fills the box.
    void OnAttach(const CString& tables) override;
    static void SetDatabase(ClientDatabase*);  ///< from which boxes fill themselves when their dialog opens

    void SetTableName(const CString& table) { m_tables = {table}; }
    /// `texts` replaces the names of those codes that can be configured.
    DWORD Init(ClientDatabase*, const CodeTexts* texts = nullptr);
    /// The same for a box in use: the device's code and the user's choice stay. False when the list has lost the code
    /// that the box showed.
    bool Refill(ClientDatabase*, const CodeTexts* texts = nullptr);
    bool HasConfigurableNames() const { return m_hasConfigurable; }  ///< among those that it was ever filled with
    DWORD GetCode(int index) const { return DWORD(GetItemData(index)); }
    int GetSelectedCode() const { return int(GetItemData(GetCurSel())); }  ///< -1: none
    int FindCode(int code) const { return FindUsingDataItem(DWORD(code)); }
    DWORD AddMyEntry(const CString&, int code);      ///< a text that is there already isn't added again
    void AddLastingEntry(const CString&, int code);  ///< it follows the tables' rows whenever the box is filled
    bool DeleteMyEntry(const CString& beginning);
    void KeepEntries() { m_keepsEntries = true; }  ///< they don't come from the tables: no Refill replaces them
    void Withhold(int code);                       ///< takes it off the list, unless it is chosen or the device's
    DWORD Display(const CString&) override;        ///< a code that the list lacks shows its name or number
    bool CurrentValueWillChange(const CString& text) const override;
    bool IsUnlisted(int index) const;

private:
    std::vector<CString> m_tables;
    CodeTexts m_lasting;
    bool m_hasConfigurable = false, m_keepsEntries = false;
    std::optional<int> m_unlisted;  ///< has an entry as long as it is the device's code
};

/// A list box filled the same way. The selection of its user never makes it hot.
class QorListBox : public DataBound<CListBox> {
public:
    explicit QorListBox(const CString& table = L"") : m_table(table) {}
    bool OnMessage(MSG&) override;

    DWORD Init(ClientDatabase*);
    DWORD GetCode(int index) const { return DWORD(GetItemData(index)); }
    DWORD AddMyEntry(const CString&, int code);
    bool DeleteMyEntry(const CString& beginning);
    bool ResetCoolStateValue() override;
    void ChangeToCoolValue() override;
    bool HasCurrentValueChanged() const override;
    bool CurrentValueWillChange(const CString&) const override { return true; }

private:
    void OnSelect() { DetermineAndSetHotState(); }
    void OnSetFocus();
    CString m_table, m_cool;
};
