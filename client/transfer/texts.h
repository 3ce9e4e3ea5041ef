// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

// Constants at namespace scope have internal linkage, so each source file that includes this
// header has objects of its own and needs no definition elsewhere.
const ClientText IDS_CANNOT_OPEN_FILE(10353, L"Cannot Open File %s");
const ClientText IDS_DOWNLOAD_ABORTED(10388, L"Download Aborted");
const ClientText IDS_GENERATING_ERROR_LOG(
    10389, L"A write or read error has occured, generating error log file.\nPlease select file location.");
// The blank in front is needed, since the text is appended directly to the path.
const ClientText IDS_NO_RELEVANT_DATA(10390, L" has no relevant data.");
// Asked when the file's first line doesn't fit the connected transmitter; any answer but yes ends
// the send before it starts.
const ClientText IDS_USE_FILE_ANYWAY(
    10391,
    L"The device type or software version, or the communications protocol of the selected file may not match "
    L"settings currently in use.\nDo you want to use this file anyway?");
// The first gap takes the file's path, the second the model name, followed by the tag in quotes if
// there is one.
const ClientText IDS_CONFIRM_SEND(
    L"The settings in %1 go to the transmitter %2.\n\nIf they were saved from another meter, they overwrite this one's "
    L"tag and its sensor's calibration factors.\n\nControl loop should be set for manual operation.  Do you want to "
    L"send them?");
// First the number of missing settings, then the number that a new file would have. It stands
// before the question above, in the same message box.
const ClientText IDS_FILE_LACKS(
    L"The file lacks %s of the %s settings that this transmitter saves.  It keeps its own there.");
const ClientText IDS_CANNOT_WRITE_FILE(L"%s could not be written.");
// The path is where the file lies now, which may be the draft's name and not the one the user
// chose.
const ClientText IDS_FILE_INCOMPLETE(L"The configuration in %s is incomplete.");
// Told when an unfinished load left its draft beside a file that was there before.
const ClientText IDS_EARLIER_FILE_KEPT(L"%s is as it was before.");
const ClientText IDS_TRANSFER_PROGRESS(L"%d of %d.");
const ClientText IDS_COMPARE_PROGRESS(L"Comparing with the file: %s of %s.");
// For a log without errors; the next text replaces it when there are some.
const ClientText IDS_COMPARE_STOPPED(L"The whole file was sent.  Comparing the transmitter with it was stopped.");
const ClientText IDS_COMPARE_STOPPED_AFTER_ERRORS(
    L"Comparing the transmitter with the file was stopped.  The error log says what went wrong before.");
const ClientText IDS_OFFER_NOTES(
    L"The file was sent.  The transmitter holds some of its settings otherwise, or has kept its own.\nDo you want to "
    L"save a list of them?");
// Lines confirmed, then lines in the file without its header: 40 of 120, say.
const ClientText IDS_PARTLY_SENT(
    L"The transmitter holds only a part of the file's settings now: %s of %s. Send the file again to complete them.");
// Put on a line of its own before the count above.
const ClientText IDS_WRITE_PROTECTED(L"The transmitter is write-protected.");
const ClientText IDS_HAS_MOVED(
    L"The transmitter has taken a new address or new port settings from the file.  Choose them when you connect the "
    L"next time.  If it does not answer any more, disconnect and connect with them now.");
const ClientText IDS_DOWNLOAD_CAPTION(63000, L"Download Device Configuration To File");
const ClientText IDS_UPLOAD_CAPTION(63001, L"Upload Device Configuration From File");
const ClientText IDS_DOWNLOAD_BUTTON(63002, L"Download Configuration");
const ClientText IDS_UPLOAD_BUTTON(63003, L"Upload Configuration");
const ClientText IDS_TRANSFER_CLOSE(63004, L"Close");
const ClientText IDS_UPLOAD_ABORTED(63006, L"Upload Aborted");
const ClientText IDS_TRANSFER_STOP(63007, L"Stop");
// The suffixes are joined to propose a log name: the transmitter's file key, then .Upload or
// .Download, then .ErrorLog.
const ClientText IDS_UPLOAD_SUFFIX(63008, L".Upload");
const ClientText IDS_DOWNLOAD_SUFFIX(63009, L".Download");
const ClientText IDS_ERROR_LOG_SUFFIX(63010, L".ErrorLog");

// Of the error log
const ClientText IDS_LOG_ITEM(L"Item %s"), IDS_LOG_LINE(L"Line %s"), IDS_LOG_COMPARISON(L"Comparison");
const ClientText IDS_STEP_FAILED(L"%s failed for %s");
const ClientText IDS_TRANSLATION(L"Translation"), IDS_READ(L"Read"), IDS_WRITE(L"Write");
const ClientText IDS_ADD_ITEM(L"Add item"), IDS_REMOVE_ITEM(L"Remove item"), IDS_ADD_GROUP(L"Group add");
const ClientText IDS_ADD_COMMAND(L"Add command"), IDS_REMOVE_COMMAND(L"Remove command");
const ClientText IDS_START_COMMAND(L"Start command"), IDS_PARAMETER_SETUP(L"Parameter setup");
// The line counts as dealt with, and the send goes on behind it.
const ClientText IDS_BAD_LINE(L"Incorrect format, write skipped");
// First the unit's register, then the whole line. Logged when no other line is left that could
// still bring the unit.
const ClientText IDS_UNIT_LACKING(L"Not sent, since the transmitter lacks its [%s]: %s");
// A note that joins a log with other entries; it doesn't cause a log by itself.
const ClientText IDS_OVERWRITTEN(L"The transmitter's tag and calibration factors are those of the file now: %s");
const ClientText IDS_HELD_OTHERWISE(L"The transmitter holds %s, and not the file's %s");
const ClientText IDS_NUMBERS_MEAN_OTHERS(
    L"It was changed meanwhile, so that the file's numbers may have another meaning: please send the file again.");
// For a comparison that broke off without the user having stopped it.
const ClientText IDS_NOT_COMPARED(
    L"Not all settings could be read back. The transmitter may hold other values than the file's.");
const ClientText IDS_NO_WRITE_ID(L"HART write ID %s for [%s] not found in database");
const ClientText IDS_NO_WRITE_MAPPING(L"No HART write mapping found for [%s]");
const ClientText IDS_NO_MODBUS_ITEM(L"Modbus item [%s] not found in database");

// Description and pattern are separated by a bar, and two bars end the list, as the Windows file
// dialogs of MFC expect it.
inline constexpr wchar_t kAllFiles[] = L"All Files (*.*)|*.*||";
