#include "client/shell/screen/unconfirmed.h"
#include "client/texts/clienttexts.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qortools/messagebox.h"

namespace {
const ClientText IDS_UNCONFIRMED(
    L"The transmitter did not confirm the command.  It may have carried it out all the same: look at its values "
    L"before you send it again.");
}  // namespace

bool IsUnconfirmed(DWORD result) { return result == QOR_S_NO_RESPONSE || result == QOR_S_COMM_ERROR; }
bool TellIfUnconfirmed(HWND owner, DWORD result) {
    if (!IsUnconfirmed(result)) return false;
    QorUtility::QorMessageBox(owner, IDS_UNCONFIRMED, {}, MB_ICONEXCLAMATION);
    return true;
}
