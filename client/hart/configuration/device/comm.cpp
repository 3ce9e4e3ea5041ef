/*
 * Binds protocol, baud rate, parity and stop bits to the fields of one setup command, with one
 * write command for all four.
 */
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/device/comm.h"

using namespace CommDialog;

class HartQorGroupConfigComm : public ConfigCommGroup {
public:
    HartQorGroupConfigComm() {
        const HartCommand* setup = item(Opc::RS485Setup).command;
        // The binds below use the pointer directly; without a setup command the four boxes stay
        // unbound.
        if (!setup) return;
        const WriteRoad write = through(Opc::RS485SetupWrite);
        bind(setup->GetField("byProtocolCode"), {ProtocolBox}, write);
        bind(setup->GetField("byBaudRateCode"), {BaudRateBox}, write);
        bind(setup->GetField("byParityCode"), {ParityBox}, write);
        bind(setup->GetField("byStopBitsValue"), {StopBitsBox}, write);
    }
};

static const OfferGroups<HartQorGroupConfigComm> offered;
