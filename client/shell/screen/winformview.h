// The base of every stand-alone device screen: one group in one window.
#pragma once
#include "client/device/delivery/messages.h"
#include "client/device/delivery/requestqueue.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/grouphelper.h"
#include "client/shell/screen/windowupdater.h"
#include "platform/ui/frame.h"

class CCorvaneFormView : public CFormView {  ///< with the help topic of its dialog
public:
    using CFormView::CFormView;
    bool OnMessage(MSG&) override;
};

/// A request to HartHelperThread; message 0: none.
struct RefreshRequest {
    UINT message = 0;
    int wParam = 0;
};

class WinFormView : private TemplateWithAdvice, public CCorvaneFormView {
public:
    /// `waitForFirstData`: the user waits until the transmitter has answered, but not for ever.
    WinFormView(const DialogTemplate&, DWORD contextId, GROUP_POINTER_WRAPPER*, DWORD titleId, bool waitForFirstData);
    WinFormView(const DialogTemplate&, DWORD contextId, QorGroup*, DWORD titleId, bool waitForFirstData);
    bool OnMessage(MSG&) override;

protected:
    void OnInitialUpdate() override;
    void DoDataExchange(CDataExchange&) override;
    /// True when there was nothing to write or the transmitter has taken it.
    bool Apply(bool confirm);
    virtual void RestoreFields(bool clearHot);
    void RestoreEditedControls();

    /// What keeps the screen up to date over HART, where subscriptions don't reach.
    virtual RefreshRequest GetRefreshRequest() const;
    void PostRefreshRequest();

    LRESULT OnDataArrived(WPARAM, LPARAM group, ProcessingToken);
    virtual void OnValuesShown() {}  ///< after each arrival, also of a part

    QorGroup* GetGroup() const { return m_helper.GetGroup(); }
    QorWindowUpdater m_updater;
    QorGroupHelper m_helper;

private:
    enum : UINT { FirstDataTimer = 100, RefreshTimer = 200 };
    LRESULT OnDataStep(WPARAM, LPARAM);
    LRESULT OnRefreshControls();
    LRESULT OnQueryProceed() { return m_isDestroying ? -1 : kProceed; }
    void OnFirstDataTimer() { EndFirstDataWait(); }
    void OnRefreshTimer();
    void OnDestroy();
    void BeginFirstDataWait();
    void EndFirstDataWait();
    void ShowNews();

    const DWORD m_contextId;
    const CString m_title;
    const bool m_waitForFirstData;
    bool m_isDestroying = false, m_isWaiting = false, m_writeFailed = false, m_isSilent = false;
    ProcessingToken
        m_lastToken;  ///< taken when the window goes, so that nobody hands it values; given back with the view
};
