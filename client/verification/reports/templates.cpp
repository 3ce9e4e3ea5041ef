/*
 * Builds the HTML templates of the two reports, with placeholders for FillTemplate. Small helpers
 * write rows of four cells, a label and a value for each half, and the constants hold what both
 * reports share. The keys must be spelt as in MakeReport, since a key without a value leaves a gap
 * on the page and raises no error. The constants are set during static initialisation, so
 * LoadHtmlTemplate must not be called before that.
 */
#include "client/verification/reports/templates.h"

namespace {
using Html = std::string;

Html Key(const Html& key) { return "{%" + key + "%}"; }
// An empty key still yields two cells, which keeps the other half in its columns. The colon is
// left out for rows that not every model has, as theirs comes with the label's text.
Html Entry(const Html& key, const Html& colon = ":") {
    if (key.empty()) return "<td></td><td></td>";
    return "<td class=\"label\">" + Key(key) + colon + "</td><td>" + Key(key + "Val") + "</td>";
}
Html Row(const Html& left, const Html& right = "") { return "<tr>" + Entry(left) + Entry(right) + "</tr>\n"; }
Html Headings(const Html& left, const Html& right, const Html& mark = "") {
    return "<tr><th colspan=\"2\">" + Key(left) + mark + "</th><th colspan=\"2\">" + Key(right) + mark + "</th></tr>\n";
}
// The number is a character because it is appended to the key: '1' leads to Notes1Title and
// Notes1Para1. The count of paragraphs has to match the list that MakeReport gives to Notes, as
// one beyond it would have no place on the page.
Html Note(char number, int paragraphs, const Html& more = "") {
    const Html key = Html("Notes") + number;
    Html html = Html("<tr><td><b>") + number + ".</b></td><td><b>" + Key(key + "Title") + "</b>\n";
    for (int i = 1; i <= paragraphs; ++i) html += "<p>" + Key(key + "Para" + std::to_string(i)) + "</p>\n";
    return html + more + "</td></tr>\n";
}

// The test table is left open after the transmitter's serial number, so that each report can go on
// with its own rows; kSecondPage closes it.
const Html kBeginning = R"(<!DOCTYPE html>
<html>
<head>
<meta charset="utf-8">
<title>{%PageTitle%}</title>
<style>
body { font: 13px Arial, sans-serif; width: 680px; margin: 1em auto; }
table { width: 100%; border-collapse: collapse; }
td { vertical-align: top; padding: 1px 4px; overflow-wrap: anywhere; }
th { padding-top: 14px; text-decoration: underline; }
.test { table-layout: fixed; margin-top: 14px; }
.label { text-align: right; width: 29%; }
.signature { border-top: 1px solid; margin: 60px 20px 20px; font-size: 11px; }
.small, .notes { font-size: 11px; }
.notes { width: 620px; }
.notes td:first-child { width: 16px; }
.notes p, .notes ol { margin: 4px 0; }
P.breakhere{ PAGE-BREAK-BEFORE: always; }
</style>
</head>
<body>
<table>
<tr>
<td width="80"><img src="{%DunmoreLogo%}" width="80" height="50" alt=""></td>
<td align="center"><big><b>{%Title%}</b></big></td>
<td width="80"><img src="{%QorLogo%}" width="80" height="50" alt=""></td>
</tr>
<tr><td colspan="3" align="center">{%Date%}</td></tr>
<tr><td colspan="3" align="center">{%Time%}</td></tr>
</table>
<table class="test">
)" + Row("InstrumentOwner", "ContactName") +
                        Row("Company", "Telephone") + Headings("TransmitterIdentification", "SensorIdentification") +
                        Row("TransTag", "SensorModel") + Row("TransModel", "SensorSerialNum") + Row("TranSerialNum");

// The mark is the asterisk that points to the footnote, so the report without a footnote passes an
// empty one.
Html ConfigurationAndDefinition(const Html& mark) {
    return Headings("FlowConfiguration", "DensityConfiguration", mark) + Row("FlowDamping", "DensityDamp") +
           Row("FlowCaliFactor", "K1") + Row("MassFactor", "K2") + Row("DensityFactor", "D1") +
           Row("VolumeFactor", "D2") + "<tr>" + Entry("FactoryZero", "") + "</tr>\n" +
           Headings("TestDefinition", "SensorOperatingConditions", mark) + Row("TestName", "MassFlow") + "<tr>" +
           Entry("ProcessFluid") + Entry("VolumeFlow", "") + "</tr>\n" + Row("Note", "Density") +
           Row("TestFluid", "Temperature");
}
Html Signature(const Html& key) { return "<td colspan=\"2\"><div class=\"signature\">" + Key(key) + "</div></td>"; }

const Html kSecondPage = R"(</table>
<p class="breakhere"><img src="{%Chart%}" width="620" alt=""></p>
<p><b><u>{%ReportNotes%}</u></b></p>
<table class="notes">
)";
const Html kEnd = "</table>\n</body>\n</html>\n";

Html KnownDensity() {
    Html steps;
    // The letters are part of the keys only; the ones on the page come from the type of the list.
    for (char step = 'A'; step <= 'F'; ++step) steps += "<li>" + Key(Html("Notes2Para2") + step) + "</li>\n";
    return kBeginning + ConfigurationAndDefinition("*") + Row("ExpectedDensity", "ExternalPressure") +
           Row("SpecUncertLimit", "CurrentZero") + Row("UpperDensityLimit") + Row("LowerDensityLimit") +
           Headings("TestCondition", "MeterVerificationTestResults") + Row("ConfigurationChanged", "SpecLimitsTest") +
           Row("StabilityWarning", "StatisProcessControlTests") + Row("ZeroChanged") + "<tr>" +
           Signature("CustomerSignature") + Signature("HalvernFactoryCertifiedFieldTechnician") + "</tr>\n" +
           "<tr><td colspan=\"4\" class=\"small\">{%FootNote%}</td></tr>\n" + kSecondPage + Note('1', 3) +
           Note('2', 2, "<ol type=\"a\">\n" + steps + "</ol>\n") + Note('3', 1) + kEnd;
}

// TransmitterID comes straight after kBeginning because it belongs under the transmitter's
// heading. The definition has one row fewer than the operating conditions, hence the empty half
// beside CurrentZero.
Html StructuralIntegrity() {
    return kBeginning + Row("TransmitterID") + ConfigurationAndDefinition("") +
           Row("SpecUncertLimit", "ExternalPressure") + Row("", "CurrentZero") +
           Headings("TestCondition", "MeterVerificationTestResults") +
           Row("ConfigurationChanged", "MeterVerification") + Row("ZeroChanged", "MeterVeriCounter") + "<tr>" +
           Signature("CustomerSignature") + "</tr>\n" + kSecondPage + Note('1', 2) + Note('2', 4) + Note('3', 2) + kEnd;
}
}  // namespace

// Any number other than KnownDensityTemplate gives the structural integrity page, so a new kind of
// report needs a case of its own here.
std::string LoadHtmlTemplate(int id) { return id == KnownDensityTemplate ? KnownDensity() : StructuralIntegrity(); }
