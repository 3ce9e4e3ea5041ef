#include "shared/qortools/itemnames.h"

CString QorUtility::GetHartCommandName(std::wstring_view id) {
    for (int part = 0; part < 2; ++part) {
        const std::size_t point = id.find(L'.');
        if (point == id.npos) return {};
        id.remove_prefix(point + 1);
    }
    const std::size_t end = id.find(L'.');
    return end == id.npos ? CString() : CString(id.substr(0, end));
}
CString QorUtility::TrimRegisterName(std::wstring_view id) { return CString(id.substr(id.rfind(L'.') + 1)); }
CString QorUtility::ExpandRegisterName(std::wstring_view name, std::wstring_view prefix) {
    return name.empty() ? CString() : CString(prefix) + CString(name);
}
DWORD QorUtility::GetHartDelay(int baudRate) {
    switch (baudRate) {
        case 4800:
            return 4000;
        case 9600:
            return 3000;
        case 19200:
            return 2000;
        case 38400:
            return 1000;
        default:
            return 5000;
    }
}
