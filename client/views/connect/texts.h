// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

// As a const object at namespace scope it has internal linkage, so each source file that includes
// this header gets a copy of its own, and no separate definition is needed.
const ClientText IDS_NO_SERVER(10077, L"The OPC server could not be started.");
const ClientText IDS_NO_CLIENT_DATABASE(10079, L"The OPC client database could not be opened.");
const ClientText IDS_UNEXPECTED_CODE(10082, L"An unexpected error code was returned.");
// One text for two causes, a port that does not open and a device that stays silent. The three
// port texts further down each name a single cause and its remedy.
const ClientText IDS_NO_PORT(
    10083,
    L"The serial port could not be opened, or the device did not respond.  Port availability and connection wiring "
    L"should be checked.");
const ClientText IDS_STOP(10300, L"Stop");
const ClientText IDS_POLL(10301, L"Poll");
const ClientText IDS_LOADING_PROCESS_VARS(10397, L"Loading Process Variables Screen");
const ClientText IDS_CONNECTING(10398, L"Connecting to OPC Server and Transmitter");
const ClientText IDS_LOADING_DATABASE(10399, L"Loading Client Database");
const ClientText IDS_NO_DEVICE_FOUND(10421, L"Couldnot find the device!!!");
// Ends in a dash and a space, so that a name can follow directly.
const ClientText IDS_CONNECT_TITLE(10703, L"Connect - ");
// This and the other texts without a number are built from the wording alone.
const ClientText IDS_NO_SUCH_PORT(
    L"There is no device behind this serial port.  Plug the adapter in, and choose the port that shows it.");
const ClientText IDS_PORT_FORBIDDEN(
    L"You have no permission to use this serial port.  Join the group \"dialout\" (sudo adduser $USER dialout), then "
    L"log in again.");
const ClientText IDS_PORT_IN_USE(
    L"The serial port is in use by another program.  Close that program, or choose another port.");
// Takes two strings, the lowest address first: with 1 and 247 it ends in "from 1 to 247."
const ClientText IDS_ADDRESS_RANGE(L"With this protocol a transmitter's address is a number from %s to %s.");
const ClientText IDS_ASKING_TRANSMITTER(L"Waiting for the Transmitter's Data");
// Quotes the register by its full name, which has to change here too if the register is renamed.
const ClientText IDS_NO_REVISION(
    L"The transmitter does not tell its software revision.  The settings need the number of the register "
    L"w31199_TransmitterSoftwareRevision.");
const ClientText IDS_UNKNOWN_MODEL(L"The device answers, but it is of a model that Corvane II does not know.");
// Unlike with an unknown model, trying again can help here.
const ClientText IDS_STILL_BUSY(
    L"The device answers, but it is busy, as it may be after power-up.  Connect again in a moment.");
// Repeats the whole of IDS_NO_PORT and adds a second paragraph after the line break, so the two
// should be reworded together.
const ClientText IDS_SIMULATED_NUMBERS(
    L"The serial port could not be opened, or the device did not respond.  Port availability and connection wiring "
    L"should be checked.\nThe settings hold register numbers of the simulated transmitter (from 9001 up), with which "
    L"no real port is opened.");
// Here a server does run, so the remedy is to end it, whereas IDS_NO_SERVER tells of one that did
// not start.
const ClientText IDS_SERVER_STANDS(
    L"An OPC server (busgate or loopgate) is running, but does not answer.  End that program, and connect again.");
