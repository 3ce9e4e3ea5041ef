#pragma once
#include "platform/base/resource.h"

extern const Module QorWidgetsTexts;
