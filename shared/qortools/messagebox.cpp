#include "shared/qortools/messagebox.h"
#include "shared/qortools/texts.h"
#include <atomic>
#include <cstdio>

namespace {
int PrintAndRefuse(HWND, const CString& text, const CString&, DWORD type) {
    std::fprintf(stderr, "%s\n", ToUtf8(text).c_str());
    constexpr int ok = 1, cancel = 2, abort = 3, no = 7;
    switch (type & 0xF) {
        case MB_OK:
            return ok;
        case MB_ABORTRETRYIGNORE:
        case 7:  // continue or abort
            return abort;
        case MB_YESNO:
            return no;
        default:
            return cancel;
    }
}
std::atomic<QorUtility::MessageBoxFunction> g_show = PrintAndRefuse;
}  // namespace

int QorUtility::QorMessageBox(HWND owner, const CString& text, const CString& caption, DWORD type) {
    return g_show.load()(owner, text, caption, type);
}
int QorUtility::QorMessageBox(HWND owner, DWORD stringId, const CString& caption, DWORD type) {
    return QorMessageBox(owner, LoadString(stringId), caption, type);
}
bool QorUtility::ConfirmWrite() {
    return QorMessageBox({}, LoadString(GetResourceInstance(), 1), {}, MB_OKCANCEL | MB_ICONEXCLAMATION) == 1;
}
QorUtility::MessageBoxFunction QorUtility::SetMessageBoxFunction(MessageBoxFunction f) {
    return g_show.exchange(f ? f : PrintAndRefuse);
}
