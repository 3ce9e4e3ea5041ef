/*
 * Regains contact with the transmitter after a write that may have changed how it is reached.
 * Reconnect has the proxy server connect with the given parameters and answers zero on success;
 * WarnIfOutOfReach uses it as a probe and speaks up only when it fails. ChangeConnectionSettings
 * stands apart and touches the stored settings, not the running connection.
 */
#include "client/views/configuration/device/reconnect.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/messages.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/texts/clienttexts.h"
#include "client/views/connect/texts.h"
#include "shared/qortools/messagebox.h"

namespace {
const ClientText IDS_MAY_HAVE_MOVED(
    L"The transmitter does not answer any more.  It may have taken the new address or port settings: please "
    L"disconnect, and try to connect with them as well as with the former ones.");
}  // namespace

void PauseAllScans() {
    // Over HART this does nothing.
    if (!IsHartProtocol()) LineUse::UntilIdle(Session().mainFrame, Need::Action);
}
DWORD Reconnect(const ConnectParameters& parameters) {
    const CWinModelessMessage message(LoadString(IDS_CONNECTING));
    const DWORD result = GetProxyServer().ConnectDevice(parameters);
    // The session keeps a new baud rate only once the connection has worked with it; 0 means that
    // none was given.
    if (!result && parameters.baudRate > 0) Session().baudRate = parameters.baudRate;
    // Posted after a failure as well, so that the main frame shows the lost connection too.
    PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);
    return result;
}
void ReportLostConnection(DWORD adviceText) { CreateQorError(QOR_E_DEVICE_CONNECT_FAILED, adviceText)->ReportError(); }
void WarnIfOutOfReach() {
    if (Reconnect({.hart = IsHartProtocol()}) && !IsAnotherTransmitter())
        QorUtility::QorMessageBox({}, IDS_MAY_HAVE_MOVED, {}, MB_ICONEXCLAMATION);
}

void ChangeConnectionSettings(const std::function<void(ConnectionSettings&)>& change) {
    // Loads the stored settings first, so whatever the callback leaves alone is saved unchanged.
    ConnectionSettings settings = ConnectionSettings::Load();
    change(settings);
    if (!settings.Save()) CreateQorError(QOR_W_REGISTRY_WRITE_FAILED)->ReportError();
}
