/*
 * Binds the four RS485 settings at 41132 to 41135 to their boxes, and holds the printer type
 * without a control.
 */
#include "client/views/configuration/device/comm.h"

using namespace CommDialog;

class QorGroupConfigComm : public ConfigCommGroup {
public:
    QorGroupConfigComm() {
        bind("wnc41132_RS485ProtocolSetting", {ProtocolBox});
        bind("wnc41133_RS485BaudRateSetting", {BaudRateBox});
        bind("wnc41134_RS485ParitySetting", {ParityBox});
        bind("wnc41135_RS485StopBitsSetting", {StopBitsBox});
        bind("wnc41441_PrinterTypeCode");
    }
};

static const OfferGroups<QorGroupConfigComm> offered;
