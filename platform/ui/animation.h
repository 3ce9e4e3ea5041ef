#pragma once
#include "platform/ui/controls.h"

/// Shows that work without a known end goes on: it moves as long as it is shown.
class CAnimateCtrl : public CWnd {
public:
    Native GetNative() const override { return Native::Progress; }
    void OnAttach(const CString&) override;
};
