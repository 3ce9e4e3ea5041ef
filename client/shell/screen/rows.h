#pragma once
#include "platform/ui/layout.h"
#include <vector>

/// These controls with all that share a row with one of them.
std::vector<int> RowsOf(const DialogTemplate&, const std::vector<int>& ids);

/// A text and the controls that it names or tells the unit of. Of a frame: all in it.
struct ControlCaption {
    int text;
    std::vector<int> controls;
};
std::vector<ControlCaption> CaptionsOf(const DialogTemplate&, const CWnd& dialog);
