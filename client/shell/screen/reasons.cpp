/*
 * Turns a failure into a text for the user. ReasonOfSilence looks for a known cause in the state
 * of the connection, and the other functions first decide whether the failure is a silence at all.
 */
#include "client/shell/screen/reasons.h"
#include "client/device/access/busy.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/serverwatch.h"
#include "client/device/connection/session.h"
#include "client/device/connection/texts.h"
#include "client/shell/screen/texts.h"
#include "shared/qortools/numbers.h"
#include <algorithm>

static const ClientText IDS_OTHER_MASTER(
    L"Another master, such as a PLC, is asking on this line. Use the transmitter's service port, or stop the other "
    L"master's polling.");
static const ClientText IDS_OTHER_MASTER_HERE(
    L"Another master, such as a PLC, is asking on this line. Stop the other master's polling.");

// The first cause that holds wins, from the nearest to the farthest: with the server or the port
// gone, nothing can be said about other masters on the line.
DWORD ReasonOfSilence(DWORD otherwise) {
    if (IsServerGone()) return IDS_SERVER_GONE;
    if (GetProxyServer().HasLostPort()) return IDS_PORT_GONE;
    if (IsLineShared()) return GetProxyServer().IsAtServicePort() ? IDS_OTHER_MASTER_HERE : IDS_OTHER_MASTER;
    return otherwise;
}
static CString ExplainSilence() {
    // 0 serves as "no known cause" here and leads on to the more general texts.
    if (const DWORD reason = ReasonOfSilence(0)) return LoadString(reason);
    // Only that tag is asked for: on a shared line any other transmitter may be a mere neighbour.
    if (GetProxyServer().IsByTag()) {
        CString tag = Session().GetTag();
        QorUtility::TrimRight(tag);
        return FillText(LoadString(IDS_TAG_SILENT), {tag});
    }
    return LoadString(IDS_NO_RESPONSE);
}
// A refusal is an answer, so the causes of silence don't apply to it.
CString AdviceOn(DWORD failure) { return IsRefusal(failure) ? LoadString(IDS_NO_VALUES) : ExplainSilence(); }
DWORD ReasonOfFailure(DWORD result, DWORD otherwise) {
    // Other results keep the caller's text, even if the line has trouble at that moment.
    constexpr DWORD kLosses[] = {QOR_E_SYNC_READ_FAILED, QOR_E_SYNC_WRITE_FAILED, QOR_E_TAB_INIT_READ_FAILED,
                                 QOR_S_NO_RESPONSE, QOR_S_COMM_ERROR};
    return std::ranges::count(kLosses, result) ? ReasonOfSilence(otherwise) : otherwise;
}
