/*
 * Answers a request for a dialog text with the caller's own wording, whatever the ids.
 */
#include "platform/ui/texts.h"

CString DialogText(int, int, const wchar_t* otherwise) { return otherwise; }
