// Lights: each has a shape of its own, for those who can't tell the colours apart.
#pragma once
#include "platform/ui/picture.h"

/// Pictures.
enum : int { LightBad = 9001, LightGood, LightUnknown, LightWarning, LightNotice, LightIdle, LightActive };

inline constexpr CPoint kLightSize{100, 100};  ///< the field that these draw in
void DrawGoodLight(CDC&);
void DrawBadLight(CDC&);
void DrawUnknownLight(CDC&);
