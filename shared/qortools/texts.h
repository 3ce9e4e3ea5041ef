#pragma once
#include "platform/base/resource.h"

extern const Module QorToolsTexts;
namespace QorUtility {
/// Where these helpers look up their texts: their own table until a language pack takes its place.
void SetResourceInstance(HINSTANCE);
HINSTANCE GetResourceInstance();
CString NanText();  ///< shown for a value that isn't a number
}  // namespace QorUtility
