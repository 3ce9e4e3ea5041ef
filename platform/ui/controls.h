// The platform's controls. Setting a selection or a check mark by program raises no notification.
#pragma once
#include "platform/base/time.h"
#include "platform/ui/window.h"

enum : UINT {
    LBN_DBLCLK = 2,
    CBN_EDITCHANGE = 5,
    DTN_DATETIMECHANGE = 0x301,
    DTN_CLOSEUP = 0x302,
    TCN_SELCHANGE = 0x303
};

class CStatic : public CWnd {
public:
    Native GetNative() const override { return Native::Static; }
};
class CGroupBox : public CWnd {
public:
    Native GetNative() const override { return Native::GroupBox; }
};

class CEdit : public CWnd {
public:
    Native GetNative() const override { return Native::Edit; }
    void SetReadOnly(bool readOnly = true);
    bool IsReadOnly() const;
    void SetMasked(bool);  ///< as with the style Password
    bool IsMasked() const;
    void SetLimitText(int max);        ///< for what the user types
    void SetSel(int first, int last);  ///< (0, -1): all
};

class CButton : public CWnd {
public:
    Native GetNative() const override { return Native::Button; }
    int GetCheck() const;
    void SetCheck(int);
};
class CCheckBox : public CButton {
public:
    Native GetNative() const override { return Native::Check; }
};
/// Excludes the other radio buttons of its box only.
class CRadioButton : public CButton {
public:
    Native GetNative() const override { return Native::Radio; }
};

/// What combo and list boxes share: texts with a number each.
class CTextList : public CWnd {
public:
    int AddString(const CString&, LPARAM data = 0);
    int InsertString(int at, const CString&, LPARAM data = 0);
    void DeleteString(int);
    void ResetContent();
    int GetCount() const;
    int GetCurSel() const;  ///< -1: none
    void SetCurSel(int);
    CString GetText(int) const;
    LPARAM GetItemData(int) const;                   ///< -1 beyond the list
    int FindString(const CString& beginning) const;  ///< the first that begins so, case ignored
    int FindStringExact(const CString& text) const;  ///< the first with this text, case ignored
};

class CComboBox : public CTextList {
public:
    Native GetNative() const override { return Native::Combo; }
    bool GetDroppedState() const;
    virtual COLORREF GetItemColor(int /*index*/) { return 0; }  ///< of an entry in the open list; 0: the system's
};
class CListBox : public CTextList {
public:
    Native GetNative() const override { return Native::ListBox; }
    std::vector<int> GetSelItems() const;
    void SetSel(int, bool selected = true);
};

/// Rows in columns.
class CListCtrl : public CWnd {
public:
    Native GetNative() const override { return Native::ListCtrl; }
    void InsertColumn(int at, const CString& heading);
    int InsertItem(int at, const CString& text, LPARAM data = 0);
    void SetItemText(int row, int column, const CString&);
    CString GetItemText(int row, int column) const;
    LPARAM GetItemData(int row) const;
    void DeleteItem(int row);
    void DeleteAllItems();
    int GetItemCount() const;
    std::vector<int> GetSelItems() const;
    void SetSel(int row, bool selected = true);
};

class CProgressCtrl : public CWnd {
public:
    Native GetNative() const override { return Native::Progress; }
    void SetRange(int lower, int upper);
    int SetPos(int);  ///< the position before
    int GetPos() const;
};

class CDateTimeCtrl : public CWnd {
public:
    Native GetNative() const override { return Native::DateTime; }
    bool GetTime(COleDateTime&) const;
    bool SetTime(const COleDateTime&);  ///< false for a date that isn't valid
};

/// A picture of the program's picture table; see picture.h.
class CPicture : public CWnd {
public:
    Native GetNative() const override { return Native::Picture; }
    void SetPicture(int id);  ///< 0: none
    int GetPicture() const { return m_picture; }
    bool OnDraw(CDC&) override;

private:
    int m_picture = 0;
};

class CTabCtrl : public CWnd {
public:
    Native GetNative() const override { return Native::Tabs; }
    void SetItemText(int, const CString&);
    CString GetItemText(int) const;
    void RedrawTab(int);
    virtual bool GetItemColor(int, COLORREF&) const { return false; }  ///< false: the system's
    virtual void OnItemDeleted(int) {}                                 ///< the later ones have moved up
};
