/*
 * Holds the library's own texts by number; QorControl uses this module unless another is set.
 */
#include "shared/qorwidgets/texts.h"

static constexpr ResourceText kTexts[] = {
    {1, L"Detected by QorDialog.  Return from CDialog::DoModal = %d"},
    {2, L"Next >"},
    {3, L"< Back"},
    {4, L"Finish"},
    {5, L"Cancel"},
    {6, L"Apply"},
    {7, L"OK"},
    {8, L"Help"},
};
const Module QorWidgetsTexts(L"qorwidgets", kTexts);
