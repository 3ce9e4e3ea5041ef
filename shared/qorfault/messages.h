#pragma once
#include "platform/base/resource.h"

extern const Module QorFaultTexts;  ///< messages of the result codes, and the texts of the error objects
