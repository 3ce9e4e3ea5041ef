#pragma once
#include "platform/ui/layout.h"

/// Shows a measured value, to be read from a distance.
class CValueBox : public CEdit {
public:
    void OnAttach(const CString&) override { SetFont({12, true}); }
};
constexpr Control Value(int id, unsigned style = 0) { return Ctl<CValueBox>(id, L"", style | ReadOnly); }
