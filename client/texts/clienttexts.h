// The module of the client's texts. Each folder, or a screen by itself, adds its own with a TextTable.
#pragma once
#include "platform/base/resource.h"

extern Module ClientTexts;
