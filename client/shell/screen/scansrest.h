#pragma once
#include "platform/ui/window.h"

inline const UINT WM_SCANS_REST = NewMessage();  ///< to screens: what they show is grey until new values come
