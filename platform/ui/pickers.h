// Pickers for a moment that lies ahead.
#pragma once
#include "platform/ui/controls.h"

/// Offers no day before the one on which its dialog opened.
class CFutureDateCtrl : public CDateTimeCtrl {
public:
    void OnAttach(const CString&) override;
    bool SetTime(const COleDateTime&);  ///< false, and no change, for an earlier day too
};

/// Hours of 24, minutes and seconds.
class CTimeOfDayCtrl : public CDateTimeCtrl {
public:
    void OnAttach(const CString&) override;
};
