#include "client/views/configuration/device/reconnect.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/messages.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/views/connect/texts.h"

DWORD Reconnect(const ConnectParameters& parameters) {
    const CWinModelessMessage message(LoadString(IDS_CONNECTING));
    const DWORD result = GetProxyServer().ConnectDevice(parameters);
    if (!result && parameters.baudRate > 0) Session().baudRate = parameters.baudRate;
    PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);
    return result;
}
void ReportLostConnection(DWORD adviceText) { CreateQorError(QOR_E_DEVICE_CONNECT_FAILED, adviceText)->ReportError(); }

void ChangeConnectionSettings(const std::function<void(ConnectionSettings&)>& change) {
    ConnectionSettings settings = ConnectionSettings::Load();
    change(settings);
    if (!settings.Save()) CreateQorError(QOR_W_REGISTRY_WRITE_FAILED)->ReportError();
}
