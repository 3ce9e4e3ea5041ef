// The texts of meter verification.
#pragma once
#include "client/texts/clienttexts.h"

// Names the subject in error reports and is handed to the window of the stiffness test. Constants
// at namespace scope have internal linkage, so several source files can include these definitions
// without a clash at link time.
const ClientText IDS_VERIFICATION_CONTEXT(10090, L"Meter Verification");
const ClientText IDS_VERIFICATION_TITLE(10771, L"Meter Verification -");
// Stands in place of the number when the zero of a stored test isn't a number; the first page
// checks that before it formats the value.
const ClientText IDS_VERIFICATION_NAN(10333, L"NAN");
const ClientText IDS_VERIFICATION_NOT_AVAILABLE(10526, L"Not Available");
// Caption of the message boxes that StiffnessRun opens. It reads like IDS_VERIFICATION_CONTEXT but
// is a text of its own, so a new wording has to be made in both.
const ClientText IDS_METER_VERIFICATION(64022, L"Meter Verification");

// What went wrong
const ClientText IDS_CUTOFF_NOT_CLEARED(
    L"The low-density cutoff could not be set to 0. Densities below it may be reported as 0.");
// The %s takes the value that the user has to set by hand, so this text is of use only with the
// cutoff from before the verification.
const ClientText IDS_CUTOFF_NOT_RESTORED(
    L"The transmitter's low-density cutoff could not be restored and may still be 0.\nSet it back to %s on the "
    L"density configuration page.");
// The first %s is the value now in force, the second the one from before. A rewording has to keep
// this order, or the user is told the wrong value.
const ClientText IDS_CUTOFF_SET_ELSEWHERE(
    L"Somebody else has set the transmitter's low-density cutoff to %s during the verification. It stays so; before, "
    L"it was %s.");
const ClientText IDS_RESTORING_CUTOFF(L"The transmitter's low-density cutoff is being restored.");
const ClientText IDS_BAD_SAMPLE(
    L"The transmitter gave no valid density or temperature, or a unit has changed. Data collection has been stopped.");
const ClientText IDS_TEST_NOT_STORED(L"The test could not be saved in the database. Earlier results are unchanged.");
// The %s takes set numbers counted from 0 and joined by commas. If sets 2 and 3 are lacking, the
// message ends in "2, 3".
const ClientText IDS_DATA_SETS_NOT_READ(L"These data sets could not be read from the transmitter and stay empty: %s");
const ClientText IDS_METER_NOT_READ(L"The transmitter's data could not be read. Check the connection and try again.");
const ClientText IDS_NOT_PRINTED(L"Unable to print the report.");
const ClientText IDS_NO_EXPECTED_DENSITY(L"Enter the test fluid and its expected density.");
// The two %s stand for two fluids: the one for which the samples were taken, and the one the user
// is asked about. Exchanging them would turn the question round.
const ClientText IDS_ASK_SAMPLED_FLUID(
    L"The samples were taken for the test fluid \"%s\".  Did the sensor hold \"%s\" then?\n\n"
    L"After a No they have to be taken again.");
// A notice, not a refusal: the report page stores the test after showing it.
const ClientText IDS_FRF_NOT_READ(
    L"The frequency-response values could not be read from the transmitter and stay empty.");
// Handed to Restore as the first text for an abort, together with IDS_MAY_BE_RUNNING as the
// warning.
const ClientText IDS_ABORTING(L"The meter verification is being aborted.");
// Shown after a start whose answer stayed unclear and after a failed abort of a run under way. In
// both cases nobody knows the transmitter's state, so the text must keep its "may".
const ClientText IDS_MAY_BE_RUNNING(
    L"Meter verification may be running. Until it ends, after approximately 4 minutes, the transmitter does not "
    L"measure and its outputs are held or at their fault settings.");
// Shown when progress was seen but the idle transmitter knows of no test, or after a silence still
// has the counter from before the start.
const ClientText IDS_NO_VERDICT(L"The test ended without a result. The transmitter may have restarted.");
const ClientText IDS_REPORTS_NOT_SAVED(64191, L"Unable to save the reports.");

// The transmitter's stiffness test
const ClientText IDS_CHOOSE_OUTPUT_SETTING(
    64020,
    L"Choose output setting to apply during meter verification. Process variables will be unavailable for "
    L"approximately 4 minutes.");
// The second question before a start, after the choice of fault outputs; IDS_CONFIRM_HELD_OUTPUTS
// is its counterpart. OK sends the start, so the text has to name the consequences.
const ClientText IDS_CONFIRM_FAULT_OUTPUTS(
    64021,
    L"Process measurement will be stopped and outputs will be\nset to the configured fault settings for "
    L"approximately\n4 minutes. Proceed with meter verification?");
// The leading blank doesn't reach the screen in the stiffness test, where the text is trimmed
// before it is shown or joined to another one.
const ClientText IDS_METER_PASSED(64023, L" Meter passed verification. Meter meets factory specifications.");
// In the message box at the end of a run IDS_ASK_RERUN follows directly on this text; the status
// row and the results page show it alone.
const ClientText IDS_METER_FAILED(64024,
                                  L" Meter failed verification. Caution, meter may not meet factory specifications.");
// Takes the place of the state's name when the table has no entry for the code, so the status row
// never shows a blank for an unlisted state.
const ClientText IDS_UNKNOWN_VERIFICATION_STATE(64026, L"Unknown Meter Verification State");
// The fallback for the abort message. The advice that follows it has no such fallback and is
// simply left out when the table lacks it.
const ClientText IDS_UNKNOWN_ABORT_CODE(64027, L"Unknown Meter Verification Algorithm Abort Code");
// Asked by MayClose before it aborts. A yes does what the text says even if the abort command
// fails, since closing goes ahead then too.
const ClientText IDS_CLOSING_ABORTS(
    64029, L"Closing window will force meter verification to abort.\nDo you want to close window?");
// Shares one button with IDS_ABORT_VERIFICATION. This one shows in the idle state alone; with a
// running test or an unreadable state the button offers to abort, which is also what a click does
// then.
const ClientText IDS_START_VERIFICATION(64033, L"Start Meter Verification");
const ClientText IDS_ABORT_VERIFICATION(64034, L"Abort Meter Verification");
const ClientText IDS_CONFIRM_HELD_OUTPUTS(
    64035,
    L"Process measurement will be stopped and outputs will\nhold last values for approximately 4 minutes.\nProceed "
    L"with meter verification?");
// Begins with two line breaks because it is appended to the verdict in the same message box;
// without them the question would run into the sentence before.
const ClientText IDS_ASK_RERUN(64037, L"\n\nDo you want to rerun?");

// What is recorded
const ClientText IDS_FLOW_DAMPING(64039, L"Flow Damping");
const ClientText IDS_FLOW_CAL_FACTOR(64040, L"Flow Calibration Factor");
const ClientText IDS_MASS_FACTOR(64041, L"Mass Factor");
const ClientText IDS_VOLUME_FACTOR(64042, L"Volume Factor");
const ClientText IDS_DENSITY_FACTOR(64043, L"Density Factor");
const ClientText IDS_DENSITY_DAMPING(64044, L"Density Damping");
const ClientText IDS_K1(64045, L"K1");
const ClientText IDS_K2(64046, L"K2");
const ClientText IDS_D1(64047, L"D1");
const ClientText IDS_D2(64048, L"D2");
const ClientText IDS_CURRENT_ZERO(64049, L"Current Zero");
const ClientText IDS_FACTORY_ZERO(64050, L"Factory Zero");
const ClientText IDS_SEC(64051, L"Sec");
// The micro sign isn't an ASCII character. The file has to be saved in the encoding that the
// compiler expects, or the unit is garbled.
const ClientText IDS_MICROSEC(64052, L"µSec");
const ClientText IDS_G_PER_CM3(64053, L"g/cm3");
const ClientText IDS_TRANSMITTER_TAG(64054, L"Transmitter Tag");
const ClientText IDS_TRANSMITTER_MODEL(64055, L"Transmitter Model");
const ClientText IDS_TRANSMITTER_SERIAL(64056, L"Transmitter Serial Number");
const ClientText IDS_SENSOR_SERIAL(64057, L"Sensor Serial Number");
const ClientText IDS_SENSOR_MODEL(64058, L"Sensor Model");
const ClientText IDS_TRANSMITTER_IDENTIFICATION(64059, L"Transmitter Identification");
const ClientText IDS_SENSOR_IDENTIFICATION(64060, L"Sensor Identification");
const ClientText IDS_FLOW_CONFIGURATION(64061, L"Flow Configuration");
const ClientText IDS_DENSITY_CONFIGURATION(64062, L"Density Configuration");
const ClientText IDS_TEST_DEFINITION(64063, L"Test Definition");
const ClientText IDS_OPERATING_CONDITIONS(64064, L"Sensor Operating Conditions");
const ClientText IDS_TEST_CONDITION(64065, L"Test Condition");
const ClientText IDS_CONFIGURATION_CHANGED(64066, L"Configuration Changed");
const ClientText IDS_STABILITY_WARNING(64067, L"Stability Warning");
const ClientText IDS_TEST_RESULTS(64068, L"Meter Verification Test Results");
const ClientText IDS_SPEC_LIMITS_TEST(64069, L"Specification Limits Test");
const ClientText IDS_SPC_TESTS(64070, L"Statistical Process Control Tests");
const ClientText IDS_REPORT_YES(64071, L"Yes");
const ClientText IDS_REPORT_NO(64072, L"No");
const ClientText IDS_FAIL(64073, L"FAIL");
const ClientText IDS_PASS(64074, L"PASS");
const ClientText IDS_NOT_APPLICABLE(64075, L"NOT APPLICABLE");
const ClientText IDS_INSTRUMENT_OWNER(64076, L"Instrument Owner");
const ClientText IDS_COMPANY(64077, L"Company");
const ClientText IDS_CONTACT(64078, L"Contact Name/Tested By");
const ClientText IDS_TELEPHONE(64079, L"Telephone");
const ClientText IDS_TEST_NAME(64080, L"Test Name");
const ClientText IDS_PROCESS_FLUID(64081, L"Process Fluid");
const ClientText IDS_TEST_NOTE(64082, L"Note");
const ClientText IDS_TEST_FLUID(64083, L"Test Fluid");
const ClientText IDS_EXPECTED_DENSITY(64084, L"Expected Density");
const ClientText IDS_UNCERTAINTY_LIMIT(64085, L"Spec Uncertainty Limit");
const ClientText IDS_UPPER_DENSITY_LIMIT(64086, L"Upper Density Limit");
const ClientText IDS_LOWER_DENSITY_LIMIT(64087, L"Lower Density Limit");
const ClientText IDS_TEST_MASS_FLOW(64088, L"Mass Flow");
const ClientText IDS_TEST_VOLUME_FLOW(64089, L"Volume Flow");
const ClientText IDS_TEST_DENSITY(64090, L"Density");
const ClientText IDS_TEST_TEMPERATURE(64091, L"Temperature");
const ClientText IDS_TEST_EXTERNAL_PRESSURE(64092, L"External Pressure");
const ClientText IDS_UNNAMED_UNIT(64114, L"Units");
const ClientText IDS_ZERO_CHANGED(64153, L"Zero Changed");
const ClientText IDS_VERIFICATION_COUNTER(64164, L"Meter Verification Counter");
const ClientText IDS_VERIFICATION_VERDICT(64170, L"Meter Verification");
const ClientText IDS_CORE_PROCESSOR_ID(64186, L"Core Processor Unique ID");
const ClientText IDS_FD(64192, L"FD");
const ClientText IDS_PRESSURE_FLOW_FACTOR(64193, L"Pressure Compensation Flow Factor");
const ClientText IDS_PRESSURE_DENSITY_FACTOR(64194, L"Pressure Compensation Density Factor");
const ClientText IDS_PERCENT_PER_PSI(64196, L"% per PSI");
const ClientText IDS_G_PER_CM3_PER_PSI(64197, L"g/cm3 per PSI");
const ClientText IDS_DENSITY_TEMP_COEFFICIENT(64198, L"Density Temp Coefficient");
// Has the same wording as IDS_TEST_FLUID under another number, as IDS_SI_UNCERTAINTY_LIMIT has
// that of IDS_UNCERTAINTY_LIMIT. Changing one of a pair leaves the other as it was.
const ClientText IDS_SI_TEST_FLUID(64199, L"Test Fluid");
const ClientText IDS_SI_UNCERTAINTY_LIMIT(64200, L"Spec Uncertainty Limit");
const ClientText IDS_TEST_PRESSURE(64203, L"Pressure");
const ClientText IDS_TEST_FLOW(64204, L"Flow");

// The comparison with the previous test
const ClientText IDS_CONFIGURATION_DETAILS(64097, L"Details - Configuration Changes");
// Ends with an empty line, ready for the items to be appended. The breaks are \r\n, as a Windows
// edit control needs them, unlike the plain \n in the message-box texts.
const ClientText IDS_KD_CONFIGURATION_CHANGES(
    64108,
    L"Prior test results for a sensor and test fluid combination become invalid when the device configuration has "
    L"changed. These items differ from the previous test:\r\n\r\n");
const ClientText IDS_ZERO_DETAILS(64154, L"Details - Current Zero Changes");
// Takes five values in this order: name, current number, its unit, previous number, its unit. The
// %f prints six decimals in standard formatting, so 0.8 appears as 0.800000. Each line brings its
// own break and can be appended as it is.
const ClientText IDS_NUMBER_DIFFERS(64155, L"-%s  (Current test value is: %f %s, Previous test value is: %f %s)\r\n");
// The counterpart for values that are texts, with the same order but %s throughout. Passing a
// number here, or a text to IDS_NUMBER_DIFFERS, would not match the placeholders.
const ClientText IDS_TEXT_DIFFERS(64156, L"-%s  (Current test value is: %s %s, Previous test value is: %s %s)\r\n");
const ClientText IDS_PREVIOUS_ZERO(64157, L"Previous test Current Zero");
// Takes the name, the number and the unit, in this order, and ends its own line so that several
// can follow one another.
const ClientText IDS_ZERO_IS(64158, L"- %s is: %f %s\r\n");
// The two methods differ here: for known density a changed configuration makes earlier results
// invalid, while IDS_SI_COMPARISON_NOTE says that it has no effect. The notes must not be
// exchanged.
const ClientText IDS_KD_COMPARISON_NOTE(
    64160,
    L"NOTE:  If the Configuration Changed flag is set, prior test results for this fluid and sensor will be invalid. "
    L"You can purge them when you finish this test.");
// Given to RunPage by the page that runs the stiffness test, as the note that goes with its
// comparison.
const ClientText IDS_SI_COMPARISON_NOTE(
    64161,
    L"NOTE:  Device configuration changes have no impact on test results obtained using the Structural Integrity "
    L"method of meter verification.  These indicators appear here and are recorded in the database to verify the "
    L"transmitter setup.");
const ClientText IDS_SI_CONFIGURATION_CHANGES(
    64172, L"The following list of configuration items show differences as compared to previous test:\r\n\r\n");
const ClientText IDS_CONFIGURATION_UNCHANGED(64201, L"Configuration Unchanged");
const ClientText IDS_ZERO_UNCHANGED(64202, L"Zero Unchanged");
// Claims neither a change nor its absence, unlike the two texts above, which both presuppose a
// comparison.
const ClientText IDS_NOT_COMPARED(L"Not compared with an earlier test");

// Known density: collection and results
const ClientText IDS_START_COLLECTION(64095, L"Start");
const ClientText IDS_STOP_COLLECTION(64096, L"Stop");
const ClientText IDS_STABILITY_DETAILS(64098, L"Details - Process Variables Stability Warning");
const ClientText IDS_SPEC_PASS(64100, L"PASS - All test values are within the specification limit");
const ClientText IDS_SPEC_FAIL(64101, L"FAIL - All test values are not within the specification limit");
const ClientText IDS_SPEC_UNKNOWN(64102, L"UNKNOWN - Unable to evaluate the specification limit");
const ClientText IDS_CAUTION(64104, L"CAUTION");
// Not for known density alone: the results page of the stiffness test shows it too, when it has no
// test or no verdict.
const ClientText IDS_NOT_EVALUATED(64105, L"UNKNOWN");
// Quotes the caption of the wizard's button, so the two have to be changed together.
const ClientText IDS_COLLECTION_COMPLETE(64106, L"Data collection is complete, click 'Next >' to view results.");
const ClientText IDS_COLLECTION_CAPTION(64107, L"Known Density Meter Verification - Data Collection");
const ClientText IDS_UNSTABLE_VARIABLES(
    64125,
    L"Process variables should be as stable as possible during data collection. Consider repeating the test once "
    L"these have settled:\r\n\r\n");
const ClientText IDS_PURGE_CAPTION(64146, L"Database Maintenance Recommended");
const ClientText IDS_ASK_PURGE(
    64147,
    L"Prior test results for this sensor and test fluid combination\nmay be invalid because the device configuration "
    L"has changed\nsince the last test.\n\nDo you want to purge older test results from the database?");

// Charts
const ClientText IDS_DENSITY_CHART(64109, L"Meter Verification Density Errors - Complete Test Sequence");
// Three placeholders, in the order test fluid, sensor model, sensor serial number.
const ClientText IDS_KD_CHART_SUBTITLE(64110, L"Test Fluid: %s,  Sensor Model: %s,  Sensor Serial: %s");
const ClientText IDS_CHART_TIME(64111, L"Time");
const ClientText IDS_TEST_NUMBER(64112, L"Test Number");
const ClientText IDS_NORMALIZED_ERROR(64113, L"Normalized Density Error, %s");
const ClientText IDS_PLUS_SPEC_LIMIT(64115, L"+Spec Limit");
const ClientText IDS_PLUS_3_STDDEV(64116, L"+3 StdDev");
const ClientText IDS_PLUS_2_STDDEV(64117, L"+2 StdDev");
const ClientText IDS_PLUS_1_STDDEV(64118, L"+1 StdDev");
const ClientText IDS_ERROR_AVERAGE(64119, L"Error Avg");
const ClientText IDS_MINUS_1_STDDEV(64120, L"-1 StdDev");
const ClientText IDS_MINUS_2_STDDEV(64121, L"-2 StdDev");
const ClientText IDS_MINUS_3_STDDEV(64122, L"-3 StdDev");
const ClientText IDS_MINUS_SPEC_LIMIT(64123, L"-Spec Limit");
const ClientText IDS_SPC_REFERENCE_POINT(64124, L"SPC Ref Point");
const ClientText IDS_VARIABLES_CHART(64149, L"Meter Verification - Known Density: Process Variables Graph");
const ClientText IDS_MASS_FLOW_AVERAGE(64150, L"Mass Flow Avg");
const ClientText IDS_DENSITY_AVERAGE(64151, L"Density Avg");
const ClientText IDS_TEMPERATURE_AVERAGE(64152, L"Temperature Avg");
const ClientText IDS_STIFFNESS_CHART(64162, L"Structural Integrity Normalized Stiffness");
// Four placeholders, in the order of the labels. For a stored test the results page replaces both
// models and the transmitter's serial number with those of the present meter; the sensor's serial
// number needs no such step, as the tests were searched by it.
const ClientText IDS_SI_CHART_SUBTITLE(
    64163, L"Transmitter Model: %s, Transmitter Serial No.: %s,  Sensor Model: %s,  Sensor Serial No.: %s");
const ClientText IDS_UNCERTAINTY_AXIS(64165, L"Uncertainty ( %)");
const ClientText IDS_UPPER_SPEC_LIMIT(64166, L"Upper Spec Limit");
const ClientText IDS_LOWER_SPEC_LIMIT(64167, L"Lower Spec Limit");
// Two series names in one text, each closed by a tab. A rewording has to keep both tabs and the
// order, inlet before outlet, or the names no longer match their curves.
const ClientText IDS_STIFFNESS_SERIES(64168, L" Inlet Stiffness\tOutlet Stiffness\t");

// Reports
const ClientText IDS_KD_REPORT_TITLE(64126, L"Meter Verification\nKnown Density Method");
const ClientText IDS_KD_FOOTNOTE(
    64127,
    L"* Requires same media and process conditions as recorded on Start-up or identical conditions of last test(s). A "
    L"laboratory check of the density of the process medium can take their place. An actual flow test requires a "
    L"Halvern factory certified field technician.");
const ClientText IDS_CUSTOMER_SIGNATURE(64128, L"Customer Signature");
const ClientText IDS_TECHNICIAN_SIGNATURE(64129, L"Halvern Factory Certified Field Technician");
const ClientText IDS_REPORT_NOTES(64130, L"NOTES");
const ClientText IDS_METHODOLOGY(64131, L"Methodology");
const ClientText IDS_KD_METHOD_1(
    64132,
    L"The calibrations for mass flow and for density both rest on the stiffness and the mass of the sensor's tubes. "
    L"Corrosion or erosion that shifts the one also shifts the other. A meter that still reads a known density "
    L"correctly has therefore most likely kept its mass flow calibration.");
const ClientText IDS_KD_METHOD_2(
    64133,
    L"Tubes that have become thinner are less stiff. Both the indicated density and the indicated mass flow shift.");
// Completes the argument of the two paragraphs before: wear shifts density and mass flow together,
// a coating as a rule the density alone. Cleaning therefore tells them apart, because it removes
// just the second cause.
const ClientText IDS_KD_METHOD_3(
    64134,
    L"A coating adds mass to the tubes. It shifts the indicated density, but as a rule leaves the mass flow "
    L"calibration alone. Clean the tubes and repeat the test to tell the two causes apart.");
const ClientText IDS_PROCEDURAL_KEYS(64135, L"Procedural Keys");
const ClientText IDS_KD_PROCEDURE_1(
    64136, L"The sensor must be full of a fluid whose density is well known: the process fluid, air or water.");
// Ends with a colon because the steps in IDS_KD_STEPS continue it.
const ClientText IDS_KD_PROCEDURE_2(64137,
                                    L"Trend the difference between the indicated and the expected density over time:");
// The order is part of the meaning. The last entry speaks of steps b and c, but the texts carry no
// letters, so these are the second and third entries: recording the density and charting the
// difference. An entry inserted before them would make that reference wrong.
const ClientText IDS_KD_STEPS[] = {
    {64138, L"Perform an initial density check of the meter. Use a fluid of known density."},
    {64139, L"Record the indicated meter density."},
    {64140, L"Control-chart the difference between indicated meter density and expected fluid density."},
    {64141,
     L"Calculate the specification limits based on desired uncertainty of mass flow calibration factor verification."},
    {64142, L"Act on out-of-control density data points."},
    {64143, L"Repeat steps b and c periodically according to accepted intervals."},
};
const ClientText IDS_OUTCOME(64144, L"Outcome");
// Words the result as a changed assumption and not as a broken meter, because a different fluid or
// process condition shifts the density as well.
const ClientText IDS_KD_OUTCOME(
    64145,
    L"This procedure is a qualitative check. A density outside the limits means that one of its assumptions no longer "
    L"holds: the fluid, the process conditions or the tubes have changed. Further analysis may follow, such as an "
    L"inspection of the tubes or a mass flow calibration.");
const ClientText IDS_KD_PRINT_JOB(64148, L"Meter Verification - Known Density");
const ClientText IDS_SI_REPORT_TITLE(64169, L"Meter Verification\nStructural Integrity Method");
const ClientText IDS_SI_PRINT_JOB(64171, L"Meter Verification - Structural Integrity");
const ClientText IDS_SI_METHOD_1(
    64178,
    L"A Coriolis meter has no moving parts that wear. Corrosion, erosion or other mechanical damage can nevertheless "
    L"change the structural stiffness of its tubes, and with the stiffness the calibration of the meter changes.");
const ClientText IDS_SI_METHOD_2(
    64179,
    L"The Structural Integrity method measures the mechanical characteristics of the tubes very accurately, and "
    L"decides from them whether the meter still meets factory specifications.");
// The comparison is with factory values, not with the previous test, which is why changes of the
// configuration are recorded but don't make earlier results invalid.
const ClientText IDS_SI_PROCEDURE_1(
    64180,
    L"The method compares the stiffness with the values found at the factory. It is independent of the process "
    L"fluid.");
const ClientText IDS_SI_PROCEDURE_2(
    64181,
    L"During commissioning, perform several verifications over the range of process conditions to establish a "
    L"baseline.");
// The text speaks of percent, while the transmitter holds a fraction: 4.0 % is a setpoint of 0.04.
// By the advice given here, a baseline that varies by 1.5 % suggests a limit of about 3 %. The
// plus-minus sign depends on the file's encoding, like the micro sign above.
const ClientText IDS_SI_PROCEDURE_3(
    64182,
    L"View the trend chart. The default stiffness specification limits are ±4.0 %. They are best set at about twice "
    L"the variation that the baseline shows.");
const ClientText IDS_SI_PROCEDURE_4(
    64183, L"Repeat Structural Integrity meter verification periodically according to accepted intervals.");
// The pass is tied to a condition, since the stiffness says nothing about the zero or the
// configuration. The comparison on the run page covers these two.
const ClientText IDS_SI_OUTCOME_PASS(
    64184,
    L"Pass: The stiffness is within the limits. The sensor meets factory specifications, provided that its zero and "
    L"its configuration match the factory's values.");
// Recommends the immediate rerun that the message box after a failed run also offers, and draws
// conclusions about the tubes from a second failure alone.
const ClientText IDS_SI_OUTCOME_FAIL(
    64185,
    L"Fail: The stiffness is not within the limits. Re-run the test immediately. A second failure may indicate "
    L"damaged tubes: inspect them, and perform at least a flow validation and a density calibration.");
const ClientText IDS_REPORTS_FOLDER(64187, L"Reports");
const ClientText IDS_REPORT_FILE(64188, L"Report");
const ClientText IDS_SI_FOLDER(64189, L"SI");
const ClientText IDS_KD_FOLDER(64190, L"KD");
