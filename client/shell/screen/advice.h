#pragma once
#include "platform/ui/layout.h"

/// The template of a device's screen, and above it a banner that says what to do when the device doesn't answer.
struct TemplateWithAdvice {
    enum : int { Advice = 19999 };
    explicit TemplateWithAdvice(const DialogTemplate&);
    const Line lines[2];
    const DialogTemplate whole;
};
