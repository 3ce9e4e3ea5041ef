// Save, scramble, send: compared in the simulated transmitter.
#include "catalogue/transfer/translator.h"
#include "client/device/connection/proxyserver.h"
#include "client/texts/clienttexts.h"
#include "platform/base/locale.h"
#include "tests/client/transfer/transferring.h"
#include "tools/databases/tables.h"
#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>

namespace {
// One round trip: the transmitter to simulate and the protocol that both the save and the send run
// over.
struct Case {
    int type, revision;
    bool hart;
};
// GoogleTest builds the test names from this text, so it has to differ for each entry of kCases
// and hold only characters that a test name allows. Pike at revision 70 is listed for both
// protocols, and only the last part keeps those two apart.
void PrintTo(const Case& c, std::ostream* out) {
    *out << modelOf(c.type)->name << c.revision << (c.hart ? "Hart" : "Modbus");
}

class Restoring : public Transferring {
protected:
    // Reads the transmitter the program is connected to at the time of the call, so it makes sense
    // only after a connection. The scaling members stay at their defaults here; IsSent fills them
    // in.
    ItemFilter Filter(Direction direction) const {
        const QorTransmitter& t = *app.GetTransmitter();
        return {.model = *modelOf(t.GetDeviceTypeCode()),
                .revision = t.GetSoftwareRevision(),
                .direction = direction,
                .options = {.address = true, .trim = true, .zeroOffset = !t.Is("Sorn Wend")},
                .isHart = IsHartProtocol(),
                .hasApi = t.Has(Option::API),
                .coreType = t.GetAttachedCoreDeviceType(),
                .coreRevision = t.GetAttachedCoreSoftwareRevision(),
                .optionBoard = t.GetOutputOptionBoard()};
    }
    bool IsSent(const std::string& name, const Settings& file) const {
        // The scaling methods come from the file, not from the transmitter, because what is sent
        // depends on the method the file is about to set. A file that doesn't name a method counts
        // as Factors.
        const auto scalingIn = [&](const char* method) {
            return file.contains(method) ? ItemFilter::Scaling(std::stoi(file.at(method))) : ItemFilter::Factors;
        };
        ItemFilter filter = Filter(Direction::Send);
        filter.output = scalingIn("wnc41108_FrequencyOutputScalingMethod");
        filter.input = scalingIn("wnc41222_FrequencyInputScalingMethod");
        return filter.IsItemIncluded(name);
    }
    /// What the table of settings gives this transmitter; over HART, what goes with the command that carries it.
    std::set<std::string> ExpectedInFile() const {
        // Static, so the table is read once and shared by all the cases, which only read it.
        static const std::vector<TextTable> tables = ReadTables(TRANSFER_TABLE);
        const ItemFilter filter = Filter(Direction::Load);
        std::set<std::string> all;
        for (const TextTable::Row& row : tables.at(0).rows) {
            // A row can name several settings, separated by blanks, in its first field. If none of
            // its spans covers this model and revision, the stream gets an empty string and the
            // inner loop adds nothing.
            const auto covers = [&](const Span& s) { return s.Covers(filter.model, filter.revision); };
            std::istringstream names(std::ranges::any_of(row.spans, covers) ? row.fields[0] : "");
            for (std::string name; names >> name;) all.insert(name);
        }
        std::set<std::string> expected;
        // A field that takes its value from a register can be filled only if that register is in
        // the table for this transmitter too. This looks names up in the complete set, which is
        // why the set is built in a loop of its own first.
        const auto isThere = [&](const RequestField* f) {
            return !f->NeedsRegister() || all.contains(std::string(f->from));
        };
        for (const std::string& name : all) {
            const auto road = FindTranslation(name, {filter.model, filter.revision});
            // Over Modbus each setting stands alone. Over HART it needs a translation, and one
            // field without its source keeps the whole command, and so the setting, out of the
            // file.
            const bool travels = !filter.isHart || (road && std::ranges::all_of(road->fields, isThere));
            if (travels && filter.IsItemIncluded(name)) expected.insert(name);
        }
        return expected;
    }
    // Gives what stands between the first brackets: "Item 18: Translation failed for [x][T][1]"
    // gives "x". With no bracket at all, npos + 1 wraps to 0 and the whole line comes back.
    static std::string NameIn(const std::string& line) {
        const std::size_t begin = line.find('[') + 1;
        return line.substr(begin, line.find(']') - begin);
    }
    /// Without what the log tells of settings that are only saved.
    Lines SendAll(const std::string& name) {
        const Settings file = SettingsIn(name);
        Lines log = Send(name, kAllBoxes);
        // A "holds [" line is dropped only if the filter says that its setting isn't sent. The
        // same complaint about a setting that should have been sent stays in the log and fails the
        // caller's comparison.
        std::erase_if(log, [&](const std::string& line) {
            return (line.find("holds [") != line.npos && !IsSent(NameIn(line), file)) ||
                   line.starts_with("The transmitter's tag");
        });
        return log;
    }
    /// What a command sets on purpose, though no line of the file asks for it: earlier displays begin with the primary
    /// variable.
    bool IsSetOnPurpose(const std::string& name) {
        return IsHartProtocol() && !app.GetTransmitter()->IsLaterGeneration() &&
               name == "wnc41117_DisplayProcessVariable1";
    }
    /// Every setting of the file that is sent is as when it was saved, and nothing else has changed.
    void ExpectRestored(const Settings& file, const Snapshot& saved, const Snapshot& scrambled) {
        // Two comparisons with the present state. Against the saved one, a setting may still
        // differ if the file lacks it or it is only saved; against the scrambled one, whatever has
        // moved must be named in the file.
        for (const SettingChange& change : transmitter->ChangesSince(saved))
            EXPECT_FALSE(file.contains(change.name) && IsSent(change.name, file)) << change;
        for (const SettingChange& change : transmitter->ChangesSince(scrambled))
            EXPECT_TRUE(file.contains(change.name) || IsSetOnPurpose(change.name)) << change;
        // A setting that has the same value in both snapshots would look restored even if nothing
        // had been sent. So more than three quarters of the file must differ: with 10 entries, 10
        // * 3 / 4 is 7 and at least 8 are needed.
        const auto atStake = std::ranges::count_if(Difference(saved, scrambled),
                                                   [&](auto& change) { return file.contains(change.name); });
        EXPECT_GT(atStake, std::ssize(file) * 3 / 4) << "too few were scrambled to prove anything";
    }
};

class RoundTrip : public Restoring, public testing::WithParamInterface<Case> {};
TEST_P(RoundTrip, BringsEverySettingBack) {
    const Case& c = GetParam();
    // A fatal failure inside a helper ends only the helper. The macro makes it end the test as
    // well, before anything uses a transmitter that isn't connected.
    ASSERT_NO_FATAL_FAILURE(ConnectOver(c.hart, {.type = c.type, .revision = c.revision}));
    transmitter->Scramble();
    const Snapshot saved = transmitter->snapshot();
    EXPECT_EQ(Save("file"), Lines());
    // Saving may only read.
    EXPECT_TRUE(transmitter->writes().empty());
    const Settings file = SettingsIn("file");
    // Only the names are compared here; whether the values are right shows after the sending.
    std::set<std::string> inFile;
    for (const auto& [name, value] : file) inFile.insert(name);
    EXPECT_EQ(inFile, ExpectedInFile());
    EXPECT_TRUE(!inFile.contains("sfp40449_ExternalTemperatureInput") ||
                inFile.contains("b00086_EnableUseExternalTempForCalcs"))
        << "a value without the switch that makes it count";

    // Scrambled again after the save, so that the old values can come only from the file.
    transmitter->Scramble();
    const Snapshot scrambled = transmitter->snapshot();
    EXPECT_EQ(SendAll("file"), Lines());
    // Finds only neighbours in the order of arrival, and only HART requests: for a Modbus write
    // a.hart is false and nothing counts as a repeat.
    const auto isAgain = [](const ReceivedRequest& a, const ReceivedRequest& b) {
        return a.hart && a.command == b.command && a.data == b.data;
    };
    const std::vector<ReceivedRequest> writes = transmitter->writes();
    EXPECT_EQ(std::ranges::adjacent_find(writes, isAgain), writes.end()) << "sent twice";
    // The count runs over all entries of the file, including those that are saved but not sent.
    EXPECT_EQ(lastCount, Format(L"%d of %d.", file.size(), file.size()));
    ExpectRestored(file, saved, scrambled);
    // Silence is fine too; a message about anything but the new address is not.
    for (const CString& told : TakeMessages())
        EXPECT_NE(told.find(L"has taken a new address"), told.npos) << ToUtf8(told);
}
using namespace DeviceType;
constexpr bool kHart = true, kModbus = false;
// clang-format off
constexpr Case kCases[] = {
    {Wend, 20, kModbus}, {Wend, 20, kHart},
    {Tarn, 29, kModbus}, {Tarn, 29, kHart},
    {Tarn, 38, kModbus}, {Tarn, 38, kHart},
    {Sorn, 20, kModbus}, {Sorn, 20, kHart},
    {Ulme, 36, kModbus}, {Ulme, 30, kHart},
    {Kavikc, 40, kModbus}, {Kavikc, 29, kHart},
    {Kavikc, 50, kHart},
    {Brent, 45, kModbus}, {Brent, 30, kHart},
    {Kaviki, 39, kModbus}, {Kaviki, 45, kHart},
    {Larki, 45, kModbus}, {Larki, 20, kHart},
    {Larka, 29, kModbus}, {Larka, 40, kHart},
    {Kavika, 45, kModbus}, {Kavika, 44, kHart},
    {Cobalt, 22, kModbus},
    {Kavikf, 30, kModbus}, {Kavikf, 35, kHart},
    {Kavikp, 40, kModbus}, {Kavikp, 29, kHart},
    {Nickel, 30, kModbus},
    {Quilla, 20, kModbus}, {Quilla, 20, kHart},
    {Fjorda, 20, kModbus}, {Fjorda, 40, kHart},
    {Fjordf, 20, kModbus}, {Fjordf, 20, kHart},
    {Fjordd, 30, kModbus}, {Fjordd, 30, kHart},
    {Fjordp, 40, kModbus}, {Fjordp, 40, kHart},
    {FjordFilling, 40, kModbus},
    {CalderNOC, 20, kModbus},
    {Pike, 70, kModbus}, {Pike, 60, kHart},
    {Pike, 70, kHart},
};
// clang-format on
INSTANTIATE_TEST_SUITE_P(Models, RoundTrip, testing::ValuesIn(kCases), testing::PrintToStringParamName());

TEST_F(Transferring, ATextIsKeptToTheByteOrTheLogSaysWhy) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Sorn, .revision = 20}));
    constexpr char kText[] = "str40096_Description_Str16";
    // The first text has brackets and bytes above 7F in it. The second holds the two bytes that
    // UTF-8 uses for one letter, and they must come back as two bytes, not as that letter.
    for (const char* odd : {"A[\x80]\x81\x9F\xE4]", "UTF-8: \xC3\xBC"}) {
        transmitter->Set(kText, odd);
        // Saved with the German texts loaded and sent after the handle is back to null: a file
        // must not depend on the language it was saved in.
        SetResourceHandle(LoadLanguagePack(ClientTexts, L"DEU"));
        EXPECT_EQ(Save("file"), Lines());
        SetResourceHandle(nullptr);
        // Without another value in between, the last check would hold even if Send did nothing.
        transmitter->Set(kText, "other");
        EXPECT_EQ(Send("file"), Lines());
        EXPECT_EQ(transmitter->Text(kText), odd);
    }
    files.Put(
        "older",
        "ConfigFile.Sorn.MODBUS, Software v2.00, CP Version Nicht verf\xFCgbar\n[str40096_Description_Str16][B]\n");
    EXPECT_EQ(Send("older"), Lines());
    // Here the ü is typed as a letter, in the header and in the value, while "older" has it as the
    // single byte FC. The transmitter must get FC either way. The last line also ends without a
    // line break.
    files.Put("edited",
              "ConfigFile.Sorn.MODBUS, Software v2.00, CP Version Nicht verfügbar\n[str40096_Description_Str16][Kühl]");
    EXPECT_EQ(Send("edited"), Lines());
    EXPECT_EQ(transmitter->Text(kText), "K\xFChl");
    EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "all files are this transmitter's";

    // This text contains "][", the very sequence that parts name and value in a line. The brackets
    // in the texts above never meet that way.
    transmitter->Set(kText, "T][1");
    EXPECT_EQ(Save("second"), Lines{"Item 18: Translation failed for [str40096_Description_Str16][T][1]"});
    EXPECT_EQ(TakeMessages().size(), 1u) << "the file is incomplete";
}

struct Crossing {
    int type, revision;
    bool savedOverHart;
    int byteOrder;
};
// Revision and direction aren't part of the name, so two crossings of one model need different
// byte orders.
void PrintTo(const Crossing& c, std::ostream* out) { *out << modelOf(c.type)->name << "Order" << c.byteOrder; }

class AcrossProtocols : public Restoring, public testing::WithParamInterface<Crossing> {
    // German numbers have a decimal comma, yet the files must keep the point, as the check for
    // "0.000004" shows. The locale outlasts a test, so TearDown sets it back.
    void SetUp() override { SetUserLocale(Locale::German()); }
    void TearDown() override { Restoring::TearDown(), SetUserLocale(Locale::English()); }
};
TEST_P(AcrossProtocols, BothFilesAgreeAndEitherRestores) {
    const Crossing& c = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectOver(c.savedOverHart, {.type = c.type, .revision = c.revision}));
    // Set behind the program's back, so the program has to read the order again before it handles
    // any floats.
    transmitter->Set("wnc40521_FloatingPointByteOrderCode", c.byteOrder);
    app.GetTransmitter()->ReadFloatByteOrder();
    // Awkward values for both roads: an empty text, no number at all, and a number that five
    // decimals would turn into zero. They are set before the snapshot, so they are part of what
    // must return.
    transmitter->Set("str40096_Description_Str16", "");
    transmitter->Set("sfp40201_LowDensityLimit", NAN);
    transmitter->Set("sfp40199_HighDensityLimit", 0.000004);
    const Snapshot saved = transmitter->snapshot();
    EXPECT_EQ(Save("first"), Lines());
    ASSERT_NO_FATAL_FAILURE(ChangeOverTo(!c.savedOverHart));
    EXPECT_EQ(Save("second"), Lines());

    const Settings modbus = SettingsIn(c.savedOverHart ? "second" : "first");
    // The HART file serves as the list of what both files hold; the Modbus file may have more. A
    // name missing here is added empty by the operator and fails the check, and one missing from
    // the Modbus file makes at() throw.
    Settings both = SettingsIn(c.savedOverHart ? "first" : "second");
    EXPECT_EQ(both["sfp40201_LowDensityLimit"], "NAN");
    EXPECT_EQ(both["sfp40199_HighDensityLimit"], "0.000004");
    EXPECT_EQ(both["dw40127_SensorSerialNumber"], "1409731");
    // Tarn has this setting over HART only, so the Modbus file has nothing to compare it with.
    if (c.type == Tarn) both.erase("wnc40015_QuaternaryVariableCodeHART");
    for (const auto& [name, value] : both)
        if (c.type == Wend && name.starts_with("sfp") && value != "NAN")  // its density text has other digits
            EXPECT_EQ(std::stof(modbus.at(name)), std::stof(value)) << name;
        else
            EXPECT_EQ(modbus.at(name), value) << name;

    transmitter->Scramble();
    const Snapshot scrambled = transmitter->snapshot();
    // "first" now goes out over the protocol it wasn't saved with. Complaints are accepted only
    // about settings that the two files don't share.
    for (const std::string& line : SendAll("first")) {
        EXPECT_TRUE(line.find("No HART write mapping") != line.npos || c.type == Tarn) << line;
        EXPECT_FALSE(both.contains(NameIn(line))) << line;
    }
    const std::vector<CString> told = TakeMessages();  // perhaps of a new speed, too
    EXPECT_TRUE(!told.empty() && told[0].find(L"communications protocol") != CString::npos);
    // Judged by the shared settings, not by all of "first", since the rest may have no way over
    // the present protocol.
    ExpectRestored(both, saved, scrambled);
}
constexpr Crossing kCrossings[] = {{Pike, 70, kHart, 0},
                                   {Fjorda, 50, kModbus, 2},
                                   {Kavikc, 50, kHart, 3},
                                   {Tarn, 36, kModbus, 1},
                                   {Wend, 20, kHart, 1}};
INSTANTIATE_TEST_SUITE_P(Models, AcrossProtocols, testing::ValuesIn(kCrossings), testing::PrintToStringParamName());
}  // namespace
