/*
 * Holds the texts behind the result codes and builds two global objects on them: the module that
 * the error classes load their texts from, and the exception that stands in when memory runs out.
 * A text is found by its number, which is either a small id or a whole result code. Some texts are
 * patterns, and the code that loads them fills their gaps afterwards. The exception loads its
 * context from the module while it is being built, so the order of the two definitions is part of
 * how this works.
 */
#include "shared/qorfault/messages.h"
#include "shared/qorfault/qorexception.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qorfault/typednumber.h"

namespace {
// The number is the key, so a second entry with the same one would leave it unclear which text is
// meant. QorError looks here for codes that have the bit 0x20000000; a new code without it would
// get the system's message, or none with `ownTable`. Text 4 lays out a whole error: its gaps take
// the message, the date with the time, and the context, in this order, so a changed wording has to
// keep that order. MessageOf() fills the %1 of two others: TextTooLong(8) is looked up under the
// bare QOR_E_TEXT_TOO_LONG and then says "holds 8 characters".
constexpr ResourceText kTexts[] = {
    {1, L"QOR: Unknown Error"},
    {4, L"%s\n%s \nContext: %s"},
    {5, L"Run time error encountered in the QorException class implementation"},
    {6, L"No error message is available"},
    {20000, L"Invalid OPC Server connection.  Try reconnecting to the transmitter."},
    {QOR_S_ALREADY_DISPLAYED, L"Corvane: Not Yet Implemented."},
    {QOR_S_READ_SUSPENDED, L"Corvane: Hart Screen Updates Are Currently Suspended."},
    {QOR_S_ONE_SELECTION_AT_A_TIME, L"Corvane: You may only change one selection at a time."},
    {QOR_S_GROUP_BUTTON_NOT_SET, L"Corvane: Internal Error: Group button could not be set."},
    {QOR_S_VALUE_REJECTED, L"Corvane: Transmitter rejected value."},
    {QOR_S_NO_RESPONSE, L"Corvane: No response from transmitter."},
    {QOR_S_COMM_ERROR, L"Corvane: Communications error."},
    {QOR_W_REGISTRY_READ_FAILED,
     L"Corvane: Warning - Could not read one or more of Corvane's registry entries.  Using defaults."},
    {QOR_W_REGISTRY_WRITE_FAILED,
     L"Corvane: Warning - Could not write one or more of Corvane's registry entries.  Values not saved."},
    {QOR_W_BUSY_AFTER_APPLY,
     L"Corvane: Warning - After these changes are applied, the transmitter will be busy for up to 60 seconds before it "
     L"refreshes the screen with new data.  Please be patient."},
    {QOR_W_BURST_DISCONNECTS,
     L"Corvane: Warning - If you enable bursting, you will lose your current transmitter connection, and will not be "
     L"able to reconnect using RS-485 Hart.  To disable bursting, you will need to reconnect using Bell202 Hart."},
    {QOR_W_END_OF_RECORDS, L"Corvane: Warning - EOF encountered - no more records."},
    {QOR_E_UNKNOWN_TRANSMITTER_ID, L"Corvane Connect: Unknown transmitter id"},
    {QOR_E_CONNECT_DEVICE_ERROR, L"Corvane Connect: Error received from transmitter"},
    {QOR_E_CALIBRATION_DEVICE_ERROR, L"Corvane Calibration: Error received from transmitter"},
    {QOR_E_LOAD_MENU_FAILED, L"Corvane Startup: LoadMenu() failed."},
    {QOR_E_OUT_OF_MEMORY, L"Corvane: Memory allocation error."},
    {QOR_E_NOT_SUPPORTED, L"Corvane Internal Error: Unexpected Internal Error."},
    {QOR_E_CHANGE_MENU_FAILED, L"Corvane: Unable to change menu."},
    {QOR_E_DATABASE_OPEN_FAILED, L"Corvane: Unable to open the Corvane Database"},
    {QOR_E_CLIENT_DATABASE_ACCESS, L"Corvane: Corvane Database Access Error"},
    {QOR_E_DATABASE_ACCESS, L"Corvane: Database Access Error"},
    {QOR_E_SERVER_DATABASE_ACCESS, L"Corvane: Opc Server Database Access Error"},
    {QOR_E_NO_RECORDS, L"Corvane: No Records in Record Set"},
    {QOR_E_UNKNOWN_DATA_TYPE,
     L"Corvane: Unexpected Internal Error. Corvane received an unknown data type from transmitter"},
    {QOR_E_CODE_TO_TEXT_FAILED,
     L"Corvane: Unexpected Internal Error. Corvane could not convert a transmitter-supplied integer to its equivalent "
     L"text"},
    {QOR_E_PICKOFF_UNITS_NOT_FOUND,
     L"Corvane: Unexpected Internal Error. Corvane could not find the pickoff units for currently connect "
     L"transmitter."},
    {QOR_E_OPC_CALL_FAILED, L"Corvane: Error returned by an OPC interface call."},
    {QOR_E_ITEM_HAS_NO_DATA, L"Corvane: Data Item has no data."},
    {QOR_E_SERVER_IN_USE, L"Corvane: OPC Server is currently being used by another process - try again later."},
    {QOR_E_ALREADY_CONNECTED, L"Corvane: You are already connected to the OPC Server - Disconnect and try again."},
    {QOR_E_NOT_CONNECTED_TO_SERVER, L"Corvane: You are not currently connected to the OPC Server."},
    {QOR_E_CANNOT_COMMUNICATE,
     L"Corvane: Cannot establish communications with the transmitter.  Make sure your connection parameters are "
     L"entered correctly."},
    {QOR_E_SYNC_READ_FAILED,
     L"Corvane: A synchronous read of the transmitter failed.  Check your communication link connections and try "
     L"again."},
    {QOR_E_DEVICE_CONNECT_FAILED, L"Corvane: Unable to connect to selected device."},
    {QOR_E_SYNC_WRITE_FAILED,
     L"Corvane: A synchronous write of the transmitter failed.  Check your communication link connections and try "
     L"again."},
    {QOR_E_ALREADY_RUNNING, L"Corvane: An instance of Corvane is already running."},
    {QOR_E_USER_CANCELLED, L"Corvane: User cancelled current operation."},
    {QOR_E_UNKNOWN_TRANSMITTER_TYPE, L"Corvane: Unknown transmitter type."},
    {QOR_E_ITEM_NOT_FOUND, L"Corvane: Group Item Not Found."},
    {QOR_E_VALUE_OUT_OF_RANGE, L"Corvane: Value probably out of range."},
    {QOR_E_NOT_IMPLEMENTED, L"Corvane: Not Yet Implemented."},
    {QOR_E_ADD_CONFIG_TAB_FAILED, L"Corvane: Error when attempting to add a configuration tab."},
    {QOR_E_CONNECTION_LOST, L"Corvane: Lost connection to transmitter"},
    {QOR_E_UNEXPECTED_DIALOG_TYPE,
     L"Corvane: Internal Error: Dialog created was not expected type - Please report to Halvern."},
    {QOR_E_SCREEN_NAME_NOT_FOUND,
     L"Corvane: Internal Error: Corvane could not find an internal screen name - Please report to Halvern."},
    {QOR_E_FILE_OPEN_FAILED, L"Corvane: Corvane could not open requested file"},
    {QOR_E_TRANSMITTER_NOT_CONNECTED, L"Corvane: Transmitter is not connected - please reconnect and try again"},
    {QOR_E_UNSUPPORTED_PROTOCOL, L"Corvane: Unknown or unsupported transmitter protocol"},
    {QOR_E_ASSIGNMENT_NOT_SUPPORTED, L"Corvane: Transmitter does not support this assignment"},
    {QOR_E_CONNECT_PARAMETERS_NOT_SUPPORTED,
     L"Corvane: Transmitter does not support the combination of connect parameters selected."},
    {QOR_E_AMBIGUOUS_NUMBER,
     L"Corvane: A number with a thousands separator can be misread.  Please enter it without one."},
    {QOR_E_NOT_A_NUMBER, L"Corvane: Please enter a number."},
    {QOR_E_WRONG_DECIMAL_SIGN, L"Corvane: The decimal sign here is '%1'."},
    {QOR_E_NUMBER_DOES_NOT_FIT, L"Corvane: The number is negative, or too large for this field of the transmitter."},
    {QOR_E_TEXT_TOO_LONG,
     L"Corvane: The text is longer than this field of the transmitter, which holds %1 characters."},
    {QOR_E_CHARACTER_NOT_ALLOWED, L"Corvane: The text has a character that this field of the transmitter can't hold."},
    {QOR_E_ALREADY_BUSY, L"Corvane: The transmitter is busy with another operation.  Please try again."},
    {QOR_E_UNIT_CHANGED,
     L"Corvane: The unit, the variable or the entry of a value that you had changed is another one now.  Your change "
     L"was dropped."},
    {QOR_E_UNIT_UNUSABLE,
     L"Corvane: The unit that the transmitter is set to can't be used here.  Please choose another one in the "
     L"configuration."},
    {QOR_E_WRITE_PROTECTED, L"Corvane: The transmitter is write-protected."},
    {QOR_E_FILE_READ_WRITE, L"Corvane: File Read/Write Error."},
    {QOR_E_TAB_INIT_READ_FAILED,
     L"Corvane: Corvane encountered a read error when attempting to initialize this dialog tab.  If some fields remain "
     L"blank, please exit the configuration window and retry."},
    {QOR_E_FEATURE_NOT_IMPLEMENTED, L"Corvane: Feature not yet implemented."},
    {QOR_E_SERIAL_PORT_OPEN_FAILED, L"Corvane: The specified serial port could not be opened."},
    {QOR_E_ERRSYS_OUT_OF_MEMORY, L"Qor Error Subsystem Internal Error: Memory Allocation Failure"},
    {QOR_E_ERRSYS_BRUSH_FAILED, L"Qor Error Subsystem Internal Error: Cannot create a background brush"},
    {QOR_E_ERRSYS_GROUP_BUTTON_REUSED,
     L"Qor Error Subsystem Internal Error: Group Button may only be assigned to one group box."},
    {QOR_E_ERRSYS_UNKNOWN, L"Qor Error Subsystem Internal Error: Unknown Cause"},
    {QOR_E_ERRSYS_DIALOG_ABORTED, L"Qor Error Subsystem Internal Error: Dialog terminated abnormally"},
    {QOR_ERRSYS_SUCCESSFUL_RESULT, L"Successful Result"},
};
}  // namespace
// The address of this object is used as a module handle: g_module starts with it, and
// SetResourceInstance() returns to it when it is given null. It therefore has to stay in place for
// as long as an error may still look up its message, which happens at the first use of the text
// and not when the error is made. A const object at this level would be private to its file; the
// extern declaration in messages.h, included above, is what lets other files link to it.
const Module QorFaultTexts(L"qorfault", kTexts);

// Built at the start, while there is memory; here, because the texts must be there first.
constexpr DWORD kRunTimeError = 5;
// The constructor passes 5 on as the context id, and QorError loads that text from the module at
// once. Globals of one file are built from top to bottom, so the module is ready here; in another
// file the order would not be fixed, and the load could meet a module that isn't built yet.
// Create() hands out the address of this object when `new` fails, and Delete() knows it by that
// address and leaves it alone, so it can be lent any number of times. It is one object for the
// whole program, while QorError has one for each thread.
QorException QorException::m_AllocationException(QOR_E_ERRSYS_OUT_OF_MEMORY, kRunTimeError, &QorFaultTexts);
