/*
 * Joins a base title with the transmitter's model and revision, or with a notice when none is
 * connected.
 */
#include "client/shell/windowtitle.h"
#include "client/device/transmitter.h"
#include "client/texts/texts.h"

CString BuildWindowTitle(const CString& base) {
    const auto t = Session().GetTransmitter();
    if (!t) return base + L" " + LoadString(IDS_TRANSMITTER_NOT_CONNECTED);
    return base + L" " + t->GetModelName() + LoadString(IDS_REV) + t->GetRevisionText();
}
