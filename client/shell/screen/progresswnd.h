// A window for long work in steps. Its maker moves the bar, says what is going on, and lets the user press Cancel:
//   CProgressWnd progress;
//   progress.GoModal(L"Writing curve");
//   for (...) { progress.StepIt(); progress.PeekAndPump(); if (progress.IsCancelled()) break; ... }
#pragma once
#include "platform/ui/dialog.h"

class CProgressWnd : public CDialog {
public:
    CProgressWnd();
    explicit CProgressWnd(CWnd* parent, const CString& title = L"");  ///< with its window
    ~CProgressWnd() override { DestroyWindow(); }
    bool Create(CWnd* parent, const CString& title = L"");
    bool GoModal(const CString& title = L"");  ///< the main window rests as long as this one stands

    void SetRange(int lower, int upper, int step = 1);
    // The bar's position; each returns the one before.
    int SetPos(int);
    int OffsetPos(int by) { return SetPos(m_position + by); }
    int StepIt() { return OffsetPos(m_step); }
    void SetText(const CString&);
    void Clear();  ///< for another piece of work
    void Show();
    void Hide();
    void ShowCancelButton(bool show);

    bool IsCancelled() const { return m_isCancelled; }
    void PeekAndPump(bool cancelOnEscape = true);  ///< handles what waits: painting, clicks, messages
    void DestroyWindow() override;
    bool OnMessage(MSG&) override;

private:
    bool OnInitDialog() override;
    void OnCancel() override;
    void Cancel();
    CString m_title;
    bool m_isCancelled = false, m_isModal = false, m_escapeCancels = false;
    int m_position = 0, m_percent = 0, m_step = 1, m_lower = 0, m_upper = 100;
};
