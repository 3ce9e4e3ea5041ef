// Check boxes, and groups of radio buttons that stand for one code.
#pragma once
#include "platform/ui/controls.h"
#include "shared/qorwidgets/qorcontrol.h"

class QorGroupBox;

/// Bound to a value that is 0 or 1.
class QorButton : public DataBound<CCheckBox> {
public:
    explicit QorButton(bool readOnly = false) : m_readOnly(readOnly) {}
    bool OnMessage(MSG&) override;

    DWORD Display(const CString&) override;
    bool ResetCoolStateValue() override;
    void ChangeToCoolValue() override;
    bool CurrentValueWillChange(const CString& text) const override;
    bool HasCurrentValueChanged() const override { return GetCheck() != m_cool; }
    int GetCoolStateValue() const { return m_cool; }

protected:
    virtual void OnButtonDown();  ///< the state before the click becomes the cool one
    void OnClicked();

private:
    int m_cool = 0;
    const bool m_readOnly;
};

class QorGroupButton : public QorButton {
public:
    Native GetNative() const override { return Native::Radio; }
    bool DetermineAndSetHotState() override;  ///< a click on one button is judged for the whole group
    using QorButton::ClearHot;
    using QorButton::SetHot;
    void SetHot();    ///< the whole group's
    void ClearHot();  ///< likewise
    QorGroupBox* GetParentGroupBox() const { return m_box; }

protected:
    void OnButtonDown() override;

private:
    friend class QorGroupBox;
    QorGroupBox* m_box = nullptr;
};

class QorGroupBox : public QorButton {
public:
    Native GetNative() const override { return Native::GroupBox; }
    /// The buttons aren't owned. QOR_E_ERRSYS_GROUP_BUTTON_REUSED for one that has a box already.
    DWORD AddGroupButton(QorGroupButton*, int value);
    int GetWriteValue() const;  ///< 0 also when no button is checked
    int GetNumberOfHotFields() const;
    using QorButton::OnClicked;  ///< judges the buttons as after a click of the user's
    void SimulateUserClick() { OnClicked(); }

    DWORD Display(const CString&) override;  ///< QOR_S_GROUP_BUTTON_NOT_SET when no button stands for the value
    bool ClearHot(bool reset) override;
    bool ResetCoolStateValue() override;
    void ChangeToCoolValue() override;
    bool CurrentValueWillChange(const CString& text) const override;
    bool HasCurrentValueChanged() const override;
    bool DetermineAndSetHotState() override;

private:
    struct Member {
        QorGroupButton* button;
        int value;
    };
    std::vector<Member> m_members;
};
