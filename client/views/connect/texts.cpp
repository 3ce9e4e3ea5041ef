/*
 * Enters the messages of the connect views into ClientTexts, by way of one static object that is
 * built at program start. Each row pairs an identifier from texts.h with a wording, and that
 * wording is the same as the one given with the identifier there. A change of wording therefore
 * belongs in both places.
 */
#include "client/views/connect/texts.h"
#include "client/texts/clienttexts.h"

// Neighbouring literals are joined as they stand, so a piece that ends within a sentence needs its
// space before the closing quote. The order of the rows is free, as each carries its identifier.
static constexpr ResourceText kTexts[] = {
    {IDS_NO_SERVER, L"The OPC server could not be started."},
    {IDS_SERVER_STANDS,
     L"An OPC server (busgate or loopgate) is running, but does not answer.  End that program, and connect again."},
    {IDS_NO_CLIENT_DATABASE, L"The OPC client database could not be opened."},
    {IDS_UNEXPECTED_CODE, L"An unexpected error code was returned."},
    {IDS_NO_PORT,
     L"The serial port could not be opened, or the device did not respond.  Port availability and connection wiring "
     L"should be checked."},
    {IDS_STOP, L"Stop"},
    {IDS_POLL, L"Poll"},
    {IDS_LOADING_PROCESS_VARS, L"Loading Process Variables Screen"},
    {IDS_CONNECTING, L"Connecting to OPC Server and Transmitter"},
    {IDS_LOADING_DATABASE, L"Loading Client Database"},
    {IDS_NO_DEVICE_FOUND, L"Couldnot find the device!!!"},
    {IDS_CONNECT_TITLE, L"Connect - "},
    {IDS_NO_REVISION,
     L"The transmitter does not tell its software revision.  The settings need the number of the register "
     L"w31199_TransmitterSoftwareRevision."},
    {IDS_SIMULATED_NUMBERS,
     L"The serial port could not be opened, or the device did not respond.  Port availability and connection wiring "
     L"should be checked.\nThe settings hold register numbers of the simulated transmitter (from 9001 up), with which "
     L"no real port is opened."},
    {IDS_NO_SUCH_PORT,
     L"There is no device behind this serial port.  Plug the adapter in, and choose the port that shows it."},
    {IDS_PORT_FORBIDDEN,
     L"You have no permission to use this serial port.  Join the group \"dialout\" (sudo adduser $USER dialout), then "
     L"log in again."},
    {IDS_PORT_IN_USE, L"The serial port is in use by another program.  Close that program, or choose another port."},
    {IDS_ASKING_TRANSMITTER, L"Waiting for the Transmitter's Data"},
};
// Nothing refers to this object by name; constructing it is what hands the rows over. It stands
// below kTexts because it takes that array as its argument.
static const TextTable table(ClientTexts, kTexts);
