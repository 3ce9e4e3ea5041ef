#pragma once
#include "platform/ui/window.h"

inline const UINT WM_SCANS_REST = NewMessage();  ///< to all screens: what they show is grey until new values come
