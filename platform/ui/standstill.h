#pragma once
#include "platform/ui/window.h"
#include <memory>

/// Asked when the windows have stood still for a second and nothing says why. What it answers, if anything, goes when
/// they move again.
void ExplainStandstills(std::unique_ptr<CWnd> (*explain)());
