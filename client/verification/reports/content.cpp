/*
 * Turns the record of a verification into a TestReport, the texts of a report without their
 * layout. Each MakeReport overload sets up a Writer over the record, takes from it the sections
 * that both kinds of test share, and adds the rows, signatures and notes of its own kind. The HTML
 * side finds a text by its key, while the grid places entries by their order within a band, so
 * both key and position matter. The medium is settled while the texts are made, so a report made
 * for one medium should be shown only in that one.
 */
#include "client/verification/reports/content.h"
#include "client/verification/evaluation/density.h"
#include "client/verification/reports/templates.h"
#include "client/verification/texts.h"
#include "platform/base/time.h"
#include "shared/qortools/numbers.h"
#include <cmath>

namespace {
using Entry = TestReport::Entry;
using Section = TestReport::Section;

TestReport::Text Label(const char* key, DWORD text) { return {key, LoadString(text)}; }
Entry Row(const char* key, DWORD label, const CString& value) { return {Label(key, label), value}; }
// The flag at the end marks a verdict, which the grid prints in its bold label font; the HTML
// values take no notice of it.
Entry Result(const char* key, DWORD label, DWORD verdict) { return {Label(key, label), LoadString(verdict), true}; }
CString YesNo(bool yes) { return LoadString(yes ? IDS_REPORT_YES : IDS_REPORT_NO); }
// Both arguments are evaluated before the choice, so a value is formatted even when the meter
// lacks it, and is then dropped.
CString If(bool available, const CString& value) {
    return available ? value : LoadString(IDS_VERIFICATION_NOT_AVAILABLE);
}
// NaN is caught here, so the rows built through With, Measured or Limit show a text for it rather
// than digits.
CString Number(float value, int decimals = 5) {
    return std::isnan(value) ? LoadString(IDS_VERIFICATION_NAN) : QorUtility::FormatDouble(value, decimals, true);
}

/// The sections that both methods have.
struct Writer {
    const TestRecord& t;
    MeterKind meter;
    bool html;

    CString With(float value, const CString& unit) const { return Number(value) + (html ? L" " : L"  ") + unit; }
    CString With(float value, DWORD unit) const { return With(value, LoadString(unit)); }
    // In HTML a NaN reading stands without a unit, while the grid still puts the unit after the
    // text.
    CString Measured(const Reading& r, std::initializer_list<const wchar_t*> tables) const {
        return html && std::isnan(r.value) ? Number(r.value) : With(r.value, UnitName(r, tables));
    }
    // HTML ignores gridDecimals and uses two decimals with the sign attached. Limit(1) therefore
    // asks for one decimal in the grid only.
    CString Limit(int gridDecimals) const {
        return html ? Number(t.dfpUncertaintyLimit, 2) + L"%" : Number(t.dfpUncertaintyLimit, gridDecimals) + L"  %";
    }

    /// Of a row that not every model has: the templates have no colon for it.
    TestReport::Text Optional(const char* key, DWORD label) const {
        // The grid adds a colon to each label itself, so one from here would be doubled. The
        // template rows for these keys have no colon of their own, so a row that is left out
        // leaves no lone colon on the page.
        return {key, LoadString(label) + (html ? L":" : L"")};
    }

    // The empty headings have no key and so get no value in the HTML map, and PutSection takes an
    // empty heading as the sign to print the labels in bold.
    TestReport::Band Customer() const {
        return {5,
                {{},
                 {Row("InstrumentOwner", IDS_INSTRUMENT_OWNER, t.txtInstrOwner),
                  Row("Company", IDS_COMPANY, t.txtCompany)}},
                {{}, {Row("ContactName", IDS_CONTACT, t.txtContact), Row("Telephone", IDS_TELEPHONE, t.txtPhone)}}};
    }
    Section Transmitter() const {
        return {Label("TransmitterIdentification", IDS_TRANSMITTER_IDENTIFICATION),
                {Row("TransTag", IDS_TRANSMITTER_TAG, t.txtTransTag),
                 Row("TransModel", IDS_TRANSMITTER_MODEL, t.txtTransModel),
                 Row("TranSerialNum", IDS_TRANSMITTER_SERIAL, If(meter.HasIdentity(), t.txtTransSerial))}};
    }
    Section Sensor() const {
        return {Label("SensorIdentification", IDS_SENSOR_IDENTIFICATION),
                {Row("SensorModel", IDS_SENSOR_MODEL, If(meter.HasIdentity(), t.txtSensorModel)),
                 Row("SensorSerialNum", IDS_SENSOR_SERIAL, t.txtSensorSerial)}};
    }
    // A flow-only meter keeps all five rows and shows the not-available text in the last three, so
    // the density rows beside them stay level.
    Section FlowConfiguration() const {
        const bool all = !meter.IsFlowOnly();
        Section flow{Label("FlowConfiguration", IDS_FLOW_CONFIGURATION),
                     {Row("FlowDamping", IDS_FLOW_DAMPING, With(t.dfpMassFlowDamping, IDS_SEC)),
                      Row("FlowCaliFactor", IDS_FLOW_CAL_FACTOR, t.txtFlowCal),
                      Row("MassFactor", IDS_MASS_FACTOR, If(all, Number(t.dfpMassFactor))),
                      Row("DensityFactor", IDS_DENSITY_FACTOR, If(all, Number(t.dfpDensityFactor))),
                      Row("VolumeFactor", IDS_VOLUME_FACTOR, If(all, Number(t.dfpVolFactor)))}};
        // This row comes last because the grid counts rows by position: where it is absent, no
        // other entry shifts. In the HTML its two placeholders are then filled with nothing.
        if (meter.hasFactoryZero)
            flow.entries.push_back({Optional("FactoryZero", IDS_FACTORY_ZERO),
                                    Number(t.dfpFactoryZero) + L"  " + LoadString(IDS_MICROSEC)});
        return flow;
    }
    // K1 and K2 are given for every meter, but the damping, D1 and D2 only for one that isn't
    // flow-only. The five rows stand beside the first five of FlowConfiguration, in the same pairs
    // as in the template.
    Section DensityConfiguration() const {
        const bool all = !meter.IsFlowOnly();
        return {Label("DensityConfiguration", IDS_DENSITY_CONFIGURATION),
                {Row("DensityDamp", IDS_DENSITY_DAMPING, If(all, With(t.dfpDensityDamping, IDS_SEC))),
                 Row("K1", IDS_K1, With(t.dfpK1, IDS_MICROSEC)), Row("K2", IDS_K2, With(t.dfpK2, IDS_MICROSEC)),
                 Row("D1", IDS_D1, If(all, With(t.dfpD1, IDS_G_PER_CM3))),
                 Row("D2", IDS_D2, If(all, With(t.dfpD2, IDS_G_PER_CM3)))}};
    }
    Section Definition(std::initializer_list<Entry> more) const {
        Section definition{
            Label("TestDefinition", IDS_TEST_DEFINITION),
            {Row("TestName", IDS_TEST_NAME, t.txtTestName), Row("ProcessFluid", IDS_PROCESS_FLUID, t.txtOpProcFluid),
             Row("Note", IDS_TEST_NOTE, t.txtTestNote)}};
        // The elements of the list live only as long as the caller's expression, so they are
        // copied into the section. They follow the three common rows, which puts the first added
        // one on the fourth row of the band.
        definition.entries.insert(definition.entries.end(), more);
        return definition;
    }
    // The empty Entry holds the place of the volume flow for a flow-only meter. In a band at grid
    // row 23, mass flow is on row 24, row 25 stays blank and density is still on row 26.
    // CurrentZero gives way to the not-available text only in HTML, and only for a meter without a
    // zero; the grid prints the stored number in either case.
    Section OperatingConditions() const {
        const bool all = !meter.IsFlowOnly();
        return {
            Label("SensorOperatingConditions", IDS_OPERATING_CONDITIONS),
            {Row("MassFlow", meter.FlowLabel(),
                 all ? Measured(t.massFlow, {L"MassFlowUnit"})
                     : Measured(t.massFlow, {L"MassFlowUnit", L"VolFlowUnit"})),
             all ? Entry{Optional("VolumeFlow", IDS_TEST_VOLUME_FLOW), Measured(t.volumeFlow, {L"VolFlowUnit"})}
                 : Entry(),
             Row("Density", IDS_TEST_DENSITY, Measured(t.density, {L"DensityUnit"})),
             Row("Temperature", IDS_TEST_TEMPERATURE, Measured(t.temperature, {L"TemperatureUnit"})),
             Row("ExternalPressure", meter.PressureLabel(), If(all, Measured(t.pressure, {L"PressureUnit"}))),
             Row("CurrentZero", IDS_CURRENT_ZERO, If(meter.HasZero() || !html, With(t.dfpCurrentZero, IDS_MICROSEC)))}};
    }
    Entry ConfigurationChanged() const {
        return Row("ConfigurationChanged", IDS_CONFIGURATION_CHANGED, YesNo(t.bConfigChanged));
    }
    // Unlike CurrentZero, this is withheld in both media when the meter has no zero.
    Entry ZeroChanged() const {
        return Row("ZeroChanged", IDS_ZERO_CHANGED, If(meter.HasZero(), YesNo(t.bZeroChanged)));
    }
};

/// The three notes of a report, by the numbers of their paragraphs.
std::vector<TestReport::Note> Notes(std::array<std::initializer_list<DWORD>, 3> paragraphs) {
    // The size of this vector is the index into the paragraphs and, plus one, the number in the
    // keys: while it is empty, paragraphs[0] goes under Notes1Title, Notes1Para1 and so on. A note
    // is therefore added only at the end of its pass. The titles in the loop must not outnumber
    // the three lists.
    std::vector<TestReport::Note> notes;
    for (DWORD title : {IDS_METHODOLOGY, IDS_PROCEDURAL_KEYS, IDS_OUTCOME}) {
        const std::string key = "Notes" + std::to_string(notes.size() + 1);
        TestReport::Note note{{key + "Title", LoadString(title)}, {}};
        for (DWORD text : paragraphs[notes.size()])
            note.paragraphs.push_back({key + "Para" + std::to_string(note.paragraphs.size() + 1), LoadString(text)});
        notes.push_back(note);
    }
    return notes;
}

COleDateTime ToDate(const TIMESTAMP& t) {
    COleDateTime date(t.year, t.month, t.day, t.hour, t.minute, t.second);
    // A TIMESTAMP equal to a default one stands for no date, so the result is marked as null and
    // not taken for a date made of its fields.
    if (t == TIMESTAMP()) date.SetStatus(COleDateTime::null);
    return date;
}
}  // namespace

CString TestReport::Date() const { return ToDate(testDate).Format(DATE_LONGDATE); }
CString TestReport::Time() const { return ToDate(testDate).Format(L"%H:%M:%S"); }

// The evaluation is done before this call, and only its outcome is put into words here. Too few
// tests for process control goes ahead of errors.spc: the row then says not applicable, whatever
// errors.spc holds.
TestReport MakeReport(const KnownDensityTest& t, const DensityErrors& errors, MeterKind meter, Medium medium) {
    const Writer w{t, meter, medium == Medium::Html};
    // The expected density and its two limits are printed in the unit of the measured density, and
    // LimitsAround is given that reading's unit too, so the four figures can be compared.
    const CString unit = UnitName(t.density, {L"DensityUnit"});
    const DensityLimits limits = LimitsAround(t.dfpExpectedDensity, t.density.unit, t.dfpUncertaintyLimit);
    TestReport report{{IDS_KD_REPORT_TITLE, IDS_KD_PRINT_JOB, IDS_KD_FOLDER, KnownDensityTemplate, "KDGraph.jpg"},
                      t.dtsTestDate,
                      t.txtTransTag,
                      t.txtTransSerial};
    // The number of a band is the grid row of its headings, with the entries on the rows below, so
    // it must lie beyond the longest section of the band before. With FactoryZero the flow section
    // has six entries and fills rows 16 to 21, the definition has eight and fills 24 to 31, and
    // the last band ends on 36, above the signatures on row 40. Whoever lengthens a section has to
    // check the bands below it.
    report.bands = {
        w.Customer(),
        {10, w.Transmitter(), w.Sensor()},
        {15, w.FlowConfiguration(), w.DensityConfiguration(), true},
        {23,
         w.Definition({Row("TestFluid", IDS_TEST_FLUID, t.txtTestFluid),
                       Row("ExpectedDensity", IDS_EXPECTED_DENSITY, w.With(t.dfpExpectedDensity, unit)),
                       Row("SpecUncertLimit", IDS_UNCERTAINTY_LIMIT, w.Limit(2)),
                       Row("UpperDensityLimit", IDS_UPPER_DENSITY_LIMIT, w.With(limits.upper, unit)),
                       Row("LowerDensityLimit", IDS_LOWER_DENSITY_LIMIT, w.With(limits.lower, unit))}),
         w.OperatingConditions(), true},
        {33,
         {Label("TestCondition", IDS_TEST_CONDITION),
          {w.ConfigurationChanged(), Row("StabilityWarning", IDS_STABILITY_WARNING, YesNo(t.bStabilityWarning)),
           w.ZeroChanged()}},
         {Label("MeterVerificationTestResults", IDS_TEST_RESULTS),
          {Result("SpecLimitsTest", IDS_SPEC_LIMITS_TEST, By(errors.byLimit, IDS_PASS, IDS_FAIL, IDS_NOT_EVALUATED)),
           Result(
               "StatisProcessControlTests", IDS_SPC_TESTS,
               errors.tooFewForSpc ? IDS_NOT_APPLICABLE : By(errors.spc, IDS_PASS, IDS_CAUTION, IDS_NOT_EVALUATED))}}}};
    report.signatures = {Label("CustomerSignature", IDS_CUSTOMER_SIGNATURE),
                         Label("HalvernFactoryCertifiedFieldTechnician", IDS_TECHNICIAN_SIGNATURE)};
    report.footnote = Label("FootNote", IDS_KD_FOOTNOTE);
    report.notes = Notes({{{IDS_KD_METHOD_1, IDS_KD_METHOD_2, IDS_KD_METHOD_3},
                           {IDS_KD_PROCEDURE_1, IDS_KD_PROCEDURE_2},
                           {IDS_KD_OUTCOME}}});
    // The steps belong to the second note, which Notes must have made already. Their keys start at
    // Notes2Para2A, and the template has places for A to F; a seventh step would show in the grid
    // but not in the HTML.
    for (char letter = 'A'; const DWORD step : IDS_KD_STEPS)
        report.notes[1].steps.push_back({std::string("Notes2Para2") + letter++, LoadString(step)});
    return report;
}

TestReport MakeReport(const StructuralIntegrityTest& t, MeterKind meter, Medium medium) {
    const Writer w{t, meter, medium == Medium::Html};
    // This is a copy of the common section, lengthened here to four entries, which fill grid rows
    // 11 to 14.
    Section transmitter = w.Transmitter();
    transmitter.entries.push_back(Row("TransmitterID", IDS_CORE_PROCESSOR_ID, t.txtCPHartDeviceID));
    TestReport report{
        {IDS_SI_REPORT_TITLE, IDS_SI_PRINT_JOB, IDS_SI_FOLDER, StructuralIntegrityTemplate, "SIGraph.jpg"},
        t.dtsTestDate,
        t.txtTransTag,
        t.txtTransSerial};
    // Because of the extra transmitter row, the next two bands start one row lower than in the
    // known density report, on 16 and 24. The definition has only five entries here, so the six
    // operating conditions decide where that band ends, on row 30, and the last one can start on
    // 32.
    report.bands = {w.Customer(),
                    {10, transmitter, w.Sensor()},
                    {16, w.FlowConfiguration(), w.DensityConfiguration()},
                    {24,
                     w.Definition({Row("TestFluid", IDS_SI_TEST_FLUID, t.txtTestFluid),
                                   Row("SpecUncertLimit", IDS_SI_UNCERTAINTY_LIMIT, w.Limit(1))}),
                     w.OperatingConditions()},
                    {32,
                     {Label("TestCondition", IDS_TEST_CONDITION), {w.ConfigurationChanged(), w.ZeroChanged()}},
                     {Label("MeterVerificationTestResults", IDS_TEST_RESULTS),
                      {Result("MeterVerification", IDS_VERIFICATION_VERDICT, t.bMVState ? IDS_PASS : IDS_FAIL),
                       Row("MeterVeriCounter", IDS_VERIFICATION_COUNTER, std::to_wstring(t.idMVCount))}}}};
    // The footnote is left as it is, with an empty key: ValuesOf adds nothing for it, and the grid
    // gets a cell without text.
    report.signatures = {Label("CustomerSignature", IDS_CUSTOMER_SIGNATURE)};
    report.notes = Notes({{{IDS_SI_METHOD_1, IDS_SI_METHOD_2},
                           {IDS_SI_PROCEDURE_1, IDS_SI_PROCEDURE_2, IDS_SI_PROCEDURE_3, IDS_SI_PROCEDURE_4},
                           {IDS_SI_OUTCOME_PASS, IDS_SI_OUTCOME_FAIL}}});
    return report;
}
