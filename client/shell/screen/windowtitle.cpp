/*
 * Builds a caption from the screen's name plus model and revision, or a notice when no transmitter
 * is connected.
 */
#include "client/shell/screen/windowtitle.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/texts.h"

CString BuildWindowTitle(const CString& base) {
    const auto t = Session().GetTransmitter();
    if (!t) return base + L" " + LoadString(IDS_TRANSMITTER_NOT_CONNECTED);
    return base + L" " + t->GetModelName() + LoadString(IDS_REV) + t->GetRevisionText();
}
