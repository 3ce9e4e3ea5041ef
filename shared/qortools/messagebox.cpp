#include "shared/qortools/messagebox.h"
#include "shared/qortools/texts.h"
#include <atomic>
#include <cstdio>

namespace {
constexpr int kOk = 1, kCancel = 2, kAbort = 3, kNo = 7;
int PrintAndRefuse(HWND, const CString& text, const CString&, DWORD type) {
    std::fprintf(stderr, "%s\n", ToUtf8(text).c_str());
    switch (type & 0xF) {
        case MB_OK:
            return kOk;
        case MB_ABORTRETRYIGNORE:
        case 7:  // continue or abort
            return kAbort;
        case MB_YESNO:
            return kNo;
        default:
            return kCancel;
    }
}
std::atomic<QorUtility::MessageBoxFunction> g_show = PrintAndRefuse;
}  // namespace

int QorUtility::QorMessageBox(HWND owner, const CString& text, const CString& caption, DWORD type) {
    const int answer = g_show.load()(owner, text, caption, type);
    return owner && !IsWindow(owner) ? kCancel : answer;
}
int QorUtility::QorMessageBox(HWND owner, DWORD stringId, const CString& caption, DWORD type) {
    return QorMessageBox(owner, LoadString(stringId), caption, type);
}
bool QorUtility::ConfirmWrite(HWND owner) {
    return QorMessageBox(owner, LoadString(GetResourceInstance(), 1), {}, MB_OKCANCEL | MB_ICONEXCLAMATION) == kOk;
}
QorUtility::MessageBoxFunction QorUtility::SetMessageBoxFunction(MessageBoxFunction f) {
    return g_show.exchange(f ? f : PrintAndRefuse);
}
