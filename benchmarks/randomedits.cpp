// A technician who edits at random over a line that loses, delays and garbles answers, and where now and then the
// transmitter is exchanged, which ends the connection. What the program counts as confirmed, the transmitter has to
// hold; nothing else may change, and no wrong value may look live. $EDITS_SECONDS, $EDITS_SEED, $EDITS_ECHO (1: the
// adapter hands back what it sends). Choose a line with --gtest_filter; without a display set QT_QPA_PLATFORM=offscreen
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/connect/connect.h"
#include "platform/ui/messagebox.h"
#include "platform/ui/readout.h"
#include "tests/client/views/configuration/sweep/input.h"
#include "tests/client/views/configuration/sweep/tables.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <sstream>

namespace {
using Clock = std::chrono::steady_clock;
using Ms = std::chrono::milliseconds;

std::vector<std::string> g_told;  // since the last edit, but for the question before a write
// Stands in for the message box, so that no dialog stops the run, and remembers what the user
// would have been told. Questions are answered with yes and everything else with OK.
int Hear(HWND, const CString& text, const CString&, DWORD type) {
    if (!text.starts_with(L"Changing configuration")) g_told.push_back(ToUtf8(text));
    // The low four bits hold the kind of buttons; icons and other flags lie above them and are
    // masked out.
    return (type & 15) == MB_YESNO ? IDYES : IDOK;
}
// A whole number from the environment, or the usual one if the variable isn't set. Text that is no
// number gives 0.
int Setting(const char* name, int usual) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

struct Model {
    const char* name;
    int type, revision;
    Technician::Line line;
};
// Found by GoogleTest when it prints a parameter; without it the bytes of the struct would appear.
void PrintTo(const Model& m, std::ostream* out) { *out << m.name; }

// Holds the random choices, the faults, the comparison of page and transmitter, and the counters.
// The test below calls EditOne again and again; it picks a control, calls Disturb, applies an
// edit, calls Calm and judges the result.
class RandomEdits : public ConfigTest, public testing::WithParamInterface<Model> {
protected:
    // From 0 to below - 1. The bound mustn't be 0, since it divides.
    unsigned Any(unsigned below) { return m_random() % below; }
    // Both ends are included: Number(1, 4) is 1 + Any(4), thus 1 to 4.
    std::string Number(unsigned from, unsigned to) { return std::to_string(from + Any(to - from + 1)); }

    /// Faults that keep the order of the answers.
    void Disturb() {
        // Repeated names are drawn more often: "turn" stands here three times among 18, so it
        // comes once in six, and the others once in 18.
        static constexpr const char* kFaults[] = {"good",    "silence", "turn",   "turn",   "busy",   "cut",
                                                  "changed", "code",    "stray",  "remark", "pieces", "restart",
                                                  "storing", "deaf",    "unplug", "turn",   "slow",   "exchange"};
        const std::string fault = kFaults[Any(std::size(kFaults))];
        std::string words = fault;
        // These faults don't go through Misbehave. They are orders told to the transmitter, or are
        // carried out by a call of their own further down.
        m_isTold =
            fault == "restart" || fault == "storing" || fault == "deaf" || fault == "unplug" || fault == "exchange";
        // Gives words like "restart 3 0.7".
        if (fault == "restart") words += " " + Number(1, 5) + " 0." + Number(0, 9);
        if (fault == "storing") words += " " + Number(1, 3) + (Any(2) ? " writes" : "");
        if (fault == "deaf") words += Any(2) ? " 20" : " 50";
        const bool isHart = IsHartProtocol();
        if (!m_isTold) {
            // Half of the delays lie between 50 and 900 and half between 900 and 5000, so short
            // ones are as frequent as long ones although their range is far smaller.
            if (fault == "turn") words += " " + (Any(2) ? Number(50, 900) : Number(900, 5000));
            if (fault == "code") words += " " + (isHart ? Number(32, 34) : Number(10, 11));  // busy, later; a gateway's
            if (fault == "remark") words += " " + (isHart ? std::to_string(Any(2) ? 8 : 14) : Number(10, 11));
            if (fault == "stray") words += " 127 strays " + Number(1, 4);
            if (fault == "slow") words += " " + Number(50, 2000);
            // From here on the fault is limited: it comes one to six times, in a third of the
            // cases after some other requests, and in a third just for writes. A full example is
            // "turn 300 times 2 after 3 writes".
            if (fault != "good") {
                if (fault != "stray") words += " times " + Number(1, 6);
                if (Any(3) == 0) words += " after " + Number(1, 4);
                if (Any(3) == 0) words += " writes";
            }
            // value() throws if the words can't be parsed; the loop of the test catches that,
            // prints it and goes on.
            transmitter->Misbehave(ParseMisbehaviour(words).value());
        } else if (fault == "unplug") {
            transmitter->Unplug();
            transmitter->Plug();
        } else if (fault == "exchange") {
            // The count of reconnections is part of the new number, so after the connection has
            // been made again, the next exchange brings yet another device.
            transmitter->Set("dw40122_CobaltHartDevID_Cobalt", 1000 + m_reconnects);
            OutlastTrust();
        } else
            transmitter->Tell(words);
        // Kept for Calm, which has to know what to undo, and for the history in the reports.
        m_fault = words;
    }
    // Ends the fault of the current edit. Behave ends what Misbehave began; storing and deafness
    // were told as orders and need their own to end. Every way out of an edit after Disturb has to
    // pass here, or the fault would reach into the next one.
    void Calm() {
        transmitter->Behave();
        if (m_fault.starts_with("storing")) transmitter->Tell("storing 0");
        if (m_fault.starts_with("deaf")) transmitter->Tell("deaf 0");
    }
    // What follows the last dot of the item's id. Without a dot it is the whole id, since npos + 1
    // is 0. The input must have an item.
    static std::string NameOf(const Input& i) { return ToUtf8(i.item()->id.substr(i.item()->id.rfind(L'.') + 1)); }
    static bool Has(const Input& i, const char* part) { return NameOf(i).find(part) != std::string::npos; }
    // Tries up to 20 times, with a second's pause before each. The views of the lost connection
    // are closed first, and the dialog is confirmed as it stands. False means that there is still
    // no transmitter, and the test then ends.
    bool Reconnect() {
        for (int i = 0; i < 20 && !app.GetTransmitter(); ++i) {
            ++m_reconnects;
            Wait([] { return false; }, 1);
            CloseAllViews();
            Choose(ID_CONNECT);
            See().click(ConnectDialog::Connect);
        }
        return bool(app.GetTransmitter());
    }
    /// What looks live on the page but is something else in the transmitter.
    std::vector<std::string> WrongOnes(ConfigPage& page, const TabFacts& facts) {
        const std::string tab = ToUtf8(facts.tab);
        std::vector<std::string> wrong;
        // One snapshot serves the whole page, so all controls are compared with the same moment.
        const Snapshot held = transmitter->snapshot();
        constexpr int kCelsius = 32;
        const bool isConverted = transmitter->Number("wnc40041_TemperatureUnitCode") != kCelsius;
        // Left out are controls without an item, of kinds after Switch, with converted values,
        // hidden ones, and hot ones, which hold an edit and not a reading.
        for (const Input& i : Input::AllOf(page)) {
            if (!i.item() || i.kind > Input::Switch || facts.converted.count(i.id) || !i.IsShown() || i.IsHot() ||
                Has(i, "ChannelBPower"))  // a milliamp output is said to be powered by the transmitter
                continue;
            if (isConverted && Has(i, "APIReferenceTemp")) continue;  // shown in its table's unit
            // Over HART the item's own name needn't be that of the setting behind it, so the
            // setting that changed on the quiet line is used if there was exactly one. With none
            // or several the item's name has to do.
            const auto learned = m_known.find({tab, i.id});
            const bool isLearned = IsHartProtocol() && learned != m_known.end() && learned->second.size() == 1;
            const auto setting = held.settings.find(isLearned ? *learned->second.begin() : NameOf(i));
            // A value marked as stale may be wrong, as the user is warned. Settings that the
            // transmitter doesn't know by this name can't be compared.
            if (setting == held.settings.end() || IsStale(*page.GetDlgItem(i.id))) continue;
            const std::string shown = i.Value();
            // Printed at the end, to show that the absence of wrong values rests on many
            // comparisons and not on none.
            ++m_compared;
            if (shown.empty() || shown == "4294967295" || IsSameValue(shown, setting->second)) continue;
            wrong.push_back(setting->first + " shows " + shown + ", is " + setting->second);
        }
        return wrong;
    }
    void EditOne(const wchar_t* tab);
    // Prints a finding with the recent faults and the messages the user got, each cut to 200
    // bytes. It is flushed at once, so that it survives if the run is broken off.
    void Report(const char* what, const std::string& how) {
        std::printf("%s %s: %s\n    [%s] told:", GetParam().name, what, how.c_str(), m_history.c_str());
        for (const std::string& text : g_told) std::printf(" \"%.200s\"", text.c_str());
        std::puts("");
        std::fflush(stdout);
    }

    // The same seed draws the same numbers, but the run is bound to the clock and to the answers,
    // so its course may still differ.
    std::mt19937 m_random{unsigned(Setting("EDITS_SEED", 1))};
    std::string m_fault, m_history;
    bool m_isTold = false;
    int m_edits = 0, m_confirmed = 0, m_false = 0, m_others = 0, m_wrong = 0, m_brieflyWrong = 0, m_hotButDone = 0,
        m_silentlyHot = 0, m_reconnects = 0, m_dropped = 0, m_compared = 0;
    std::map<std::pair<std::string, int>, std::set<std::string>> m_known;  ///< what a control changes on a quiet line
};

// Edits one control of a page two to five times in a row. Its first successful edit is made on a
// quiet line and teaches which settings it changes; later ones are disturbed and judged by that
// knowledge. The end of the connection can take the page away at nearly any step, hence the many
// questions whether it is gone.
void RandomEdits::EditOne(const wchar_t* tab) {
    const TabFacts& facts = FactsOf(tab);
    ConfigPage& page = Page(tab);
    const auto isGone = [window = page.GetSafeHwnd()] { return !IsWindow(window); };  // so is the page: don't ask it
    Wait([&] { return isGone() || !page.IsAwaitingValues(); }, 30);
    if (isGone()) return;
    std::vector<Input> inputs = Input::AllOf(page);
    // Keeps controls that can be edited now and have another value to choose. Indexes and the like
    // are left out, as is write protection, which would stand in the way of later edits.
    std::erase_if(inputs, [&](const Input& i) {
        return facts.untouched.count(i.id) || facts.indexes.count(i.id) || !i.item() || i.kind > Input::Switch ||
               Has(i, "EnableWriteProtection") || Has(i, "CurveConfigurationIndex") || !i.IsAvailable() || i.IsHot() ||
               i.Value().empty() || i.OtherValues().empty();
    });
    if (inputs.empty()) return;
    const Input input = inputs[Any(unsigned(inputs.size()))];
    // A reference into the map, so what is learned stays for later calls. A control that is new
    // here gets an empty set, which marks it as not learned.
    auto& known = m_known[{ToUtf8(tab), input.id}];
    std::string former;
    for (int times = 2 + int(Any(4)), i = 0; i < times; ++i) {
        const bool isFirst = known.empty();  // learns
        const std::string shown = input.Value();
        std::vector<std::string> values = input.OtherValues();
        // If the facts name a value for this control, it replaces the control's own choices. When
        // it is already shown, nothing is left and the edits of this control end.
        if (const auto given = facts.values.find(input.id); given != facts.values.end()) values = {given->second};
        std::erase_if(values, [&](auto& v) { return IsSameValue(shown, v); });
        if (values.empty()) return;
        std::string value = values[Any(unsigned(values.size()))];
        // Mostly goes back to the value before the last edit, in three of four cases: after 2 -> 5
        // comes 5 -> 2. An answer or a reading that is late then carries a value that looks
        // plausible. If the last edit didn't take, shown equals former and the random choice
        // stands.
        if (!former.empty() && !IsSameValue(shown, former) && Any(4)) value = former;
        former = shown;
        g_told.clear();
        if (!isFirst) Disturb();
        m_history = (m_history + " | " + (isFirst ? "quiet" : m_fault));
        if (m_history.size() > 150) m_history.erase(0, m_history.size() - 150);
        // Taken after Disturb, because an exchange changes the device's number, which would
        // otherwise count as a change made by the edit.
        const Snapshot before = transmitter->snapshot();
        const std::string what = ToUtf8(tab) + " " + NameOf(input) + " " + shown + " -> " + value;
        input.Enter(value);
        // A field that isn't hot after the entry has nothing to apply. The fault is lifted before
        // leaving.
        if (isGone() || !input.IsHot()) return Calm();
        ConfigTest::ApplyAndSee(page);
        if (isGone()) return Calm();
        const bool isHot = input.IsHot();
        const std::string after = input.Value();
        // Collected while the fault still holds; what the transmitter stores after this point
        // isn't in it.
        SettingChanges changes = transmitter->ChangesSince(before);
        Calm();
        std::set<std::string> names;
        for (const SettingChange& c : changes) names.insert(c.name);
        if (isFirst) {
            // Still hot or without any change, the edit has taught nothing. The set stays empty,
            // so the next visit to this control tries again on a quiet line.
            if (isHot || names.empty()) {
                Report("not learned", what);
                page.RestoreEditedFields();
                Wait([] { return false; }, 1);  // the server leaves a silent one alone for a while
                return;
            }
            known = names;
            continue;
        }
        ++m_edits;
        // The program's view: the field has cooled and shows what was entered. Whether that is
        // true is decided below by what the transmitter holds.
        const bool isConfirmed = !isHot && IsSameValue(after, value);
        const Snapshot held =
            transmitter->snapshot();  // it may have been there already, by an edit that wasn't confirmed
        const auto hasValue = [&](const std::string& setting) {
            return held.settings.contains(setting) && IsSameValue(value, held.settings.at(setting));
        };
        // The transmitter's view: one of the settings known for this control has the value.
        // Converted values can't be compared directly, so they count as done, and a false
        // confirmation of them wouldn't be noticed here.
        const bool isDone = facts.converted.count(input.id) || std::ranges::any_of(known, hasValue);
        m_confirmed += isConfirmed;
        // The field gave the edit up by itself: it is cool, shows something else, and the
        // transmitter doesn't have the value either.
        const bool isDropped = !isHot && !isConfirmed && !isDone;
        m_dropped += isDropped;
        if (isConfirmed && !isDone) ++m_false, Report("FALSELY CONFIRMED", what);
        // Happens when the write arrived but its answer was lost. This is counted without a
        // report.
        if (isHot && isDone) ++m_hotButDone;
        // A field that stays hot means a failure, and the user should have been told of it; g_told
        // was emptied before the edit, so whatever is in it belongs to this one.
        if (isHot && g_told.empty()) ++m_silentlyHot, Report("hot without a message", what);
        if (isDropped) Report("cool with another value", what + ", shows " + after);
        // std::ranges::includes needs both ranges sorted, which sets are. Any changed setting
        // outside the known ones is a finding.
        if (!std::ranges::includes(known, names)) {
            std::ostringstream all;
            for (const SettingChange& c : changes) all << c << "; ";
            ++m_others, Report("OTHERS CHANGED", what + ": " + all.str());
            // Added to the known ones, so that the same side effect of this control is reported
            // once and not at every edit.
            known.insert(names.begin(), names.end());
        }
        // Puts the field back to the transmitter's value, so that it is cool and can be edited in
        // the next round.
        if (isHot) page.RestoreEditedFields();
        // In half of the cases the next edit follows without a look at the page. An edit that
        // failed but was done is always looked at, since there the page is most likely to show the
        // former value.
        if (Any(2) && !(isHot && isDone)) continue;  // at once, while late answers come
        std::vector<std::string> wrong = WrongOnes(page, facts);
        if (wrong.empty()) continue;
        const auto start = Clock::now();
        // Kept for the report, because the wait below replaces the list at each check.
        const std::string first = wrong[0];
        // Gives the page up to 15 s to catch up. A list that empties in that time counts as
        // briefly wrong, otherwise as wrong.
        Wait([&] { return isGone() || (wrong = WrongOnes(page, facts)).empty(); }, 15);
        if (isGone()) return;
        const auto took = std::chrono::duration_cast<Ms>(Clock::now() - start).count();
        ++(wrong.empty() ? m_brieflyWrong : m_wrong);
        Report(wrong.empty() ? "briefly wrong" : "LOOKS LIVE BUT WRONG",
               what + (isHot ? " (failed)" : "") + ": " + first + ", for " + std::to_string(took) + " ms");
    }
}

// Prepares the transmitter and the pages, then edits until the time is up and prints the counters.
// They aren't checked by assertions, so findings have to be read from the output; the test itself
// fails if it can't connect.
TEST_P(RandomEdits, OnAFaultyLine) {
    const auto [name, type, revision, line] = GetParam();
    TransmitterSettings settings{.type = type, .revision = revision, .link = registry.folder() / "line"};
    if (Setting("EDITS_ECHO", 0)) settings.orders = {"echo on"};
    ASSERT_NO_FATAL_FAILURE(Connect(settings, line));
    const MessageBoxFunction former = InstallMessageBox(Hear);
    std::vector<const wchar_t*> tabs;
    // The presets go into the transmitter before the configuration opens, so that the pages read
    // them at once and no edit counts them as a change.
    for (const wchar_t* tab : ConfigView::PageNames())
        for (const auto& [setting, value] : FactsOf(tab).presets) transmitter->Set(setting, value);
    Choose(ID_CONFIGURATION);
    // Tabs that this device has and whose facts say `asks`. EditOne draws from this list, so it
    // mustn't be empty.
    for (const wchar_t* tab : ConfigView::PageNames())
        if (Window().FindPage(tab) && FactsOf(tab).asks) tabs.push_back(tab);
    int pages = 0, thrown = 0;
    for (const auto end = Clock::now() + std::chrono::seconds(Setting("EDITS_SECONDS", 60)); Clock::now() < end;
         ++pages)
        try {
            // An exchange or another fault may have ended the connection in the edit before. After
            // reconnecting, the configuration has to be opened again, since Reconnect closes all
            // views.
            if (!app.GetTransmitter()) {
                if (!Reconnect()) break;
                Choose(ID_CONFIGURATION);
            }
            EditOne(tabs[Any(unsigned(tabs.size()))]);
        } catch (const std::exception& e) {
            // An exception may have left EditOne between Disturb and Calm, so the fault is lifted
            // here. If the connection still stands, the configuration is opened afresh, because
            // its pages may be in any state.
            Calm();
            ++thrown;
            std::printf("%s: %s [%s]\n", name, e.what(), m_history.c_str());
            Wait([] { return false; }, 2);
            if (app.GetTransmitter()) {
                CloseAllViews();
                Choose(ID_CONFIGURATION);
            }
        }
    // The loop can also end by a break, and the transmitter should behave in either case.
    Calm();
    std::printf(
        "%s seed %d: %d pages, %d edits, %d confirmed, falsely %d; others changed %d; looks live but wrong %d, briefly "
        "%d; failed but done %d, hot without message %d, cool with another value %d; reconnected %d, thrown %d; %d "
        "shown values compared\n",
        name, Setting("EDITS_SEED", 1), pages, m_edits, m_confirmed, m_false, m_others, m_wrong, m_brieflyWrong,
        m_hotButDone, m_silentlyHot, m_dropped, m_reconnects, thrown, m_compared);
    // Hear was installed for the whole process, so the former function is put back for the tests
    // that follow.
    InstallMessageBox(former);
}
// The names select the line with --gtest_filter, so they have to be unique and without special
// characters. The same device appears on several lines to set the protocols side by side.
INSTANTIATE_TEST_SUITE_P(, RandomEdits,
                         testing::Values(Model{"Kavikc", DeviceType::Kavikc, 50, Technician::ModbusRtu},
                                         Model{"Tarn", DeviceType::Tarn, 38, Technician::ModbusRtu},
                                         Model{"Fjorda", DeviceType::Fjorda, 20, Technician::ModbusRtu},
                                         Model{"KavikcAscii", DeviceType::Kavikc, 50, Technician::ModbusAscii},
                                         Model{"KavikcHart", DeviceType::Kavikc, 50, Technician::HartRs485},
                                         Model{"FjordaHart", DeviceType::Fjorda, 20, Technician::HartRs485},
                                         Model{"TarnHart", DeviceType::Tarn, 38, Technician::HartRs485},
                                         Model{"WendHart", DeviceType::Wend, 10, Technician::HartRs485},
                                         Model{"BrentHart", DeviceType::Brent, 50, Technician::HartRs485},
                                         Model{"KavikcBell", DeviceType::Kavikc, 50, Technician::Bell202}),
                         [](const auto& i) { return std::string(i.param.name); });
}  // namespace
