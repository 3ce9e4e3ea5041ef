#include "shared/qortools/texts.h"
#include <atomic>

namespace {
constexpr ResourceText kTexts[] = {
    {1,
     L"Changing configuration can affect transmitter operation.\n\n"
     L"Control loop should be set for manual operation.  Proceed?\n"},
    {2, L"NAN"},
    {9001, L"OK"},
    {9002, L"Cancel"},
    {9003, L"&Ignore"},
    {9004, L"&Retry"},
    {9005, L"&Abort"},
    {9006, L"&Help"},
    {9007, L"&Yes"},
    {9008, L"&No"},
    {9009, L"&Continue"},
    {9010, L"Don't ask me again"},
    {9011, L"Don't tell me again"},
    {9012, L"Don't show again"},
    {9013, L"Y&es to All"},
    {9014, L"N&o to All"},
    {9015, L"&Try Again"},
    {9016, L"Re&port"},
    {9017, L"I&gnore All"},
    {9018, L"&Skip"},
    {9019, L"S&kip All"},
};
std::atomic<HINSTANCE> g_module = &QorToolsTexts;
}  // namespace

const Module QorToolsTexts(L"qortools", kTexts);

void QorUtility::SetResourceInstance(HINSTANCE module) { g_module = module ? module : &QorToolsTexts; }
HINSTANCE QorUtility::GetResourceInstance() { return g_module; }
CString QorUtility::NanText() { return LoadString(g_module, 2); }
