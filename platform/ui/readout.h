// What a screen tells its user: measured values, and a banner above them.
#pragma once
#include "platform/ui/layout.h"

/// A measured value. It waits while it has no text, and keeps its size whatever it shows.
class CReadout : public CWnd {
public:
    Native GetNative() const override { return Native::Readout; }
};
constexpr Control Value(int id, unsigned style = 0) { return Ctl<CReadout>(id, L"", style); }
constexpr Line Measured(Control label, int value, int unit) { return Row(label, Value(value), {unit, L""}); }

/// What the control shows is no longer known to be so: it stays, but doesn't look live. For controls of any kind.
void MarkStale(CWnd&, bool stale);
bool IsStale(const CWnd&);
/// A check box that nobody has a value for shows a dash, which claims neither on nor off.
void MarkUnknown(CWnd& checkBox, bool unknown);
bool IsUnknown(const CWnd& checkBox);

/// Trouble with the connection. Wherever its row is, it has a place of its own, and moves no button when it comes.
class CBanner : public CWnd {
public:
    Native GetNative() const override { return Native::Banner; }
};
/// The same for what is merely good to know, or for how something ended.
class CNotice : public CWnd {
public:
    Native GetNative() const override { return Native::Notice; }
    COLORREF GetBackColor() override { return m_isFailure ? 0x0000FF : 0; }
    bool IsFailure() const { return m_isFailure; }
    void SetFailure(bool failure) {
        m_isFailure = failure;
        Invalidate();
    }

private:
    bool m_isFailure = false;
};
