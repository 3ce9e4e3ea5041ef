#pragma once
#include "platform/ui/layout.h"

/// The template of a device's screen, and above it a banner that says what to do when the device doesn't answer.
struct TemplateWithAdvice {
    enum : int { Advice = 19999, NumberAdvice = 19990 };
    explicit TemplateWithAdvice(const DialogTemplate&);
    const Line lines[3];
    const DialogTemplate whole;
};
