// The base of every stand-alone device screen: one group in one window.
#pragma once
#include "client/shell/app/documents.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/devicescreen.h"
#include "platform/ui/frame.h"

class CCorvaneFormView : public CFormView {  ///< with the help topic of its dialog
public:
    using CFormView::CFormView;
    bool OnMessage(MSG&) override;
};

class WinFormView : private TemplateWithAdvice, public CCorvaneFormView, public HotView, protected DeviceScreen {
public:
    /// `waitForFirstData`: the user waits until the transmitter has answered, but not for ever.
    WinFormView(const DialogTemplate&, DWORD contextId, DWORD titleId, bool waitForFirstData, ScreenGroup<>);
    bool OnMessage(MSG&) override;
    using DeviceScreen::GetGroup;
    bool IsHot() const override { return m_helper.IsAnyControlHot(); }

protected:
    void OnInitialUpdate() override;
    void DoDataExchange(CDataExchange&) override;
    /// True when there was nothing to write or the transmitter has taken it.
    bool Apply(bool confirm);
    /// For a button that has the transmitter work: not while edits wait, which it would work without. It says so.
    bool IsApplied() const;
    void RestoreEditedControls();
    void OnNews() override;
    virtual void FollowOptions();  ///< of the transmitter: lists, units and headings depend on them

private:
    enum : UINT { FirstDataTimer = 100 };
    void OnFirstDataTimer() { EndFirstDataWait(); }
    void OnOptions();
    void OnDestroy();
    void BeginFirstDataWait();
    void EndFirstDataWait();

    const CString m_title;
    const bool m_waitForFirstData;
    std::pair<DWORD, std::map<int, CString>> m_options;  // with the names of totals, as they are shown
    bool m_isWaiting = false, m_writeFailed = false, m_hasAdvice = false;
};
