// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

const ClientText IDS_LOGGER(10042, L"Plugin Data Logger");
// The leading blank parts the text from the name that goes before it, so a translation must keep
// it.
const ClientText IDS_VARIABLE_UNAVAILABLE(10381, L" is unavailable on this transmitter.");
// A translation must keep exactly one %s, as the variable's name is the only argument.
const ClientText IDS_VARIABLE_NOT_REMOVED(10382,
                                          L"Unable to remove the %s variable.  Possible transmitter connection error.");
const ClientText IDS_UNABLE_TO_OPEN_FILE(10383, L"Unable to open file.");
const ClientText IDS_FILE_EXISTS(10384, L"File already exists.  Do you want to overwite or append to the file?");
const ClientText IDS_REMOVE_FROM_FAVORITES(10385, L"Remove from Favorites");
const ClientText IDS_ADD_TO_FAVORITES(10386, L"Add to Favorites");
// A doubled ampersand appears as one in a Windows control; a single one would vanish and underline
// the letter behind it.
const ClientText IDS_CUSTODY_INSTRUCTIONS(
    10440,
    L"\nTo enable W&&M custody transfer, click the \"Enable Custody Transfer\" button.\nTo disable W&&M custody "
    L"transfer, click the \"Disable Custody Transfer\" button.");
const ClientText IDS_DISABLE_COMPLETED(10441, L"**** Disable Completed ****");
const ClientText IDS_DISABLE_FAILED(10442, L"**** Disable Failed ****");
const ClientText IDS_ENABLE_COMPLETED(10443, L"**** Enable Completed ****");
const ClientText IDS_ENABLE_FAILED(10444, L"**** Enable Failed ****");

// Names of variables are compared with the database's: a language pack must spell them as data/client does.
const ClientText IDS_INPUT_TOTAL(10539, L"Frequency Input Total");
// ModbusGroup::NameUnits compares a variable's name with this text and the one above. If the
// spelling differs from the database's, the unit keeps its part behind the slash and a total is
// labelled as a flow.
const ClientText IDS_INPUT_INVENTORY(10540, L"Frequency Input Inventory");

// Speaks of all stored data, while the next text limits the loss to the samples of one trigger.
// They aren't interchangeable.
const ClientText IDS_TRIGGER_DATA_DELETED(
    10555, L"All currently stored user-trigger data will be deleted. Do you want to continue?");
const ClientText IDS_SAMPLES_DELETED(
    L"The samples that the transmitter has captured with this trigger will be deleted. Do you want to continue?");
const ClientText IDS_CLOSING_CANCELS_START(
    L"The log that is set to start later won't start if you close this window.\nDo you want to close it?");
const ClientText IDS_CLEARING_STOPS_LOG(L"Clearing the list ends the logging.\nDo you want to end it?");
const ClientText IDS_LOGGER_TITLE(10737, L"Data Logger");
const ClientText IDS_LOG_NOT_WRITTEN(L"The log is incomplete: %s could not be written. The disk may be full.");
// Unlike the text above, this one reports no loss: the records are still held and can be written
// later.
const ClientText IDS_LOG_WAITS(L"%s takes nothing more. The records wait until it does again: the disk may be full.");
const ClientText IDS_LOG_STILL_WRITTEN(L"%s still awaits records of the last log. Please choose another file.");
// The answer decides about data: waiting keeps the last records, declining gives them up.
const ClientText IDS_LOG_UNFINISHED(
    L"%s doesn't take the last records of the log.\nDo you want to wait for it? Otherwise they are lost.");
const ClientText IDS_LOG_FINISHING(L"Waiting for the log's file...");
const ClientText IDS_LINE_IS_SLOW(L"The line is slower than the update rate: it gives new values each %s seconds.");
const ClientText IDS_FILE_NOT_WRITTEN(L"%s could not be written completely. The disk may be full.");
const ClientText IDS_NO_LOGGER_SETTINGS(L"%s holds no settings of the data logger.");
const ClientText IDS_ALARMS_MISSING(L"Not all alarms could be read");
const ClientText IDS_LOG_NOT_STARTED(L"Logging could not be started: the system has no thread to spare.");
const ClientText IDS_LOG_STOPPING(L"Logging stops when the transmitter has answered...");
// Placeholders here are numbered, unlike the %s of other texts. The two kinds need different
// formatting, so a translation must keep the kind it finds.
const ClientText IDS_FAVORITES_NOT_SAVED(
    L"The favorites could not be saved in %1. If this file is damaged, rename it and open the data logger again.");
const ClientText IDS_READING_SAMPLES(L"Reading the transmitter's samples");
// %1 is the number of samples read in full and %2 the number expected. The numbers let a
// translation swap their order.
const ClientText IDS_SAMPLES_MISSING(L"The file is incomplete: only %1 of %2 samples were read in full.");
// %1 is the file that holds the new samples, %2 the one left untouched. Swapping the numbers would
// send the user to the wrong file.
const ClientText IDS_SAMPLES_ASIDE(L"They are in %1. %2 is as it was before.");
// %1 names the missing entry and %2 the settings that lack it. The section's name is part of the
// settings, so it stays untranslated.
const ClientText IDS_CUSTODY_CODE_MISSING(
    L"Nothing was written: the settings lack \"%1\" in the section \"CustodyTransfer\" of %2.");
const ClientText IDS_READING_SLOTS(L"Reading the trigger's variables...");
const ClientText IDS_WRITING_SLOTS(L"Writing the trigger's variables...");
const ClientText IDS_OTHER_TRIGGER(L"Nothing was written: the transmitter has gone to another trigger.");
// Saving again helps here, because the samples changed only during the reading. In the next case
// the samples themselves differ in their units, so that text doesn't advise it.
const ClientText IDS_CAPTURE_CHANGED(
    L"The file is not reliable: the capture changed while it was read. Save it again.");
const ClientText IDS_CAPTURE_MIXES_UNITS(
    L"The file is not reliable: a unit was changed while the transmitter took these samples. The headings name the "
    L"units of the first ones.");
// Runs from the shortest unit to the longest. Code that picks an entry by its position depends on
// this order.
const ClientText IDS_PERIOD_UNITS[] = {
    ClientText(L"MILLISECONDS"),
    ClientText(L"SECONDS"),
    ClientText(L"MINUTES"),
    ClientText(L"HOURS"),
};
// The captions of the tabs resemble table names, but CDataLoggerDB spells its tables "AllVars" and
// "Favorites" itself. Translating a caption doesn't change a lookup there.
const ClientText IDS_TAB_PROCESS_VARS(65000, L"ProcessVars");
const ClientText IDS_TAB_DIAGNOSTICS(65001, L"Diagnostics");
const ClientText IDS_TAB_OUTPUT_VARS(65002, L"OutputVars");
const ClientText IDS_TAB_FAVORITES(65003, L"Favorites");
const ClientText IDS_TAB_ALL_VARS(65004, L"AllVars");
// Each entry pairs an id with its English text. A new column needs an id of its own, and entries
// picked by position move when one is inserted.
const ClientText IDS_COLUMNS[] = {
    {65005, L"Parameter"}, {65006, L"Units"}, {65007, L"Last Value"},
    {65008, L"Average"},   {65009, L"Min"},   {65010, L"Max"},
};
const ClientText IDS_TEXT_FILE(65011, L"Text file");
const ClientText IDS_CSV_FILE(65012, L"Comma Separated Value file");
const ClientText IDS_DIF_FILE(65013, L"Data Interchange Format file");
const ClientText IDS_DELIMITER(65014, L"Delimiter");
const ClientText IDS_LOG_DATE(65015, L"Date");
const ClientText IDS_LOG_TIME(65016, L"Time");
// The heading states the unit, so the values below it must be in seconds.
const ClientText IDS_LOG_ELAPSED(65017, L"Elapsed Time (sec)");
const ClientText IDS_LOG_STATUS(65018, L"Status Reports");
const ClientText IDS_LOG_NOTES(65019, L"Notes");

// Names of variables, too
const ClientText IDS_NAME_MASS_FLOW(65020, L"Mass Flow Rate");
const ClientText IDS_NAME_FLOW(65021, L"Flow Rate");
// The second such pair. These four must stay distinct within a language, or DatabaseName would
// turn a name into the wrong variable.
const ClientText IDS_NAME_MASS_TOTAL(65022, L"Mass Total");
const ClientText IDS_NAME_TOTAL(65023, L"Flow Total");
