/*
 * Edits a configuration page as a user would and checks that the transmitter's settings change as
 * expected and no others do. NextRound and FindOpener pick the edits, ApplyAndCheck applies them
 * and compares snapshots, and TakeOwnChange strikes off the expected changes, so that what is left
 * is a failure. These share m_changed: a control with an entry is done, and the entry names the
 * settings it changed. A Boxes object has to be alive meanwhile, since it installs Answer, which
 * replies to message boxes and collects notices for ExpectNoTrouble.
 */
#include "tests/client/views/configuration/sweep/pagesweep.h"
#include "catalogue/variables.h"
#include "platform/ui/messagebox.h"
#include "shared/qortools/numbers.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <sstream>

namespace {
// What Boxes has replaced. There is one slot, so two Boxes mustn't overlap: the second would store
// Answer here.
MessageBoxFunction g_former;
std::vector<CString> g_notices;  // boxes that ask nothing
int g_questions = 0;             // before a write
bool g_declines = false;

int Answer(HWND, const CString& text, const CString&, DWORD type) {
    const DWORD buttons = type & 15;
    if (buttons == MB_OK) g_notices.push_back(text);
    // The question before a write is known by how its text begins. Any other box gets Yes or OK,
    // so that the page goes on.
    if (!text.starts_with(L"Changing configuration")) return buttons == MB_YESNO ? IDYES : IDOK;
    ++g_questions;
    return g_declines ? IDCANCEL : IDOK;
}
bool BeginsWithOneOf(const std::string& name, const std::string& beginnings) {
    std::istringstream words(beginnings);
    for (std::string word; words >> word;)
        if (name.starts_with(word)) return true;
    return false;
}
bool MayLackItsCode(const QorCodeCombo& combo) {
    const int code = combo.GetSelectedCode();
    const bool isLiquidVolume = code >= Variable::VolumeFlow && code <= Variable::VolumeInventory;
    // The sum takes -1 for a missing code, so -2 says that the box has neither gas variable. A box
    // that has one may lack the code of a liquid one.
    return isLiquidVolume && combo.FindCode(Variable::GasVolumeFlow) + combo.FindCode(Variable::GasVolumeTotal) > -2;
}
std::string SideEffectsOf(const TabFacts& facts, int control) {
    std::string settings;
    for (const SideEffect& e : facts.sideEffects)
        if (e.control == control && (!e.onlyOn || Session().GetTransmitter()->Is(*e.onlyOn)))
            settings += std::string(" ") + e.settings;
    return settings;
}
std::string WithoutIndexes(std::string names) {
    for (std::size_t at; (at = names.find('[')) != names.npos;) names.erase(at, names.find(']', at) - at + 1);
    return names;
}
}  // namespace

PageSweep::Boxes::Boxes() { g_former = InstallMessageBox(Answer); }
PageSweep::Boxes::~Boxes() {
    InstallMessageBox(g_former);
    g_notices.clear();
}

PageSweep::PageSweep(ConfigPage& page, const TabFacts& facts, Transmitter& transmitter)
    : m_page(page), m_facts(facts), m_transmitter(transmitter), m_inputs(Input::AllOf(page)) {
    // Edits keep pointers into m_inputs, so nothing may be added to it or removed after this.
    std::erase_if(m_inputs, [&](const Input& i) { return facts.untouched.count(i.id); });
}
void PageSweep::ExpectNoTrouble() const {
    // Taking the list leaves it empty, so a notice is reported once and the next step starts
    // afresh.
    for (const CString& text : std::exchange(g_notices, {}))
        if (std::none_of(m_facts.messages.begin(), m_facts.messages.end(),
                         [&](const wchar_t* part) { return text.find(part) != text.npos; }))
            ADD_FAILURE() << "the program says: " << ToUtf8(text);
}

void PageSweep::CheckOpened(const Snapshot& before) {
    ExpectNoTrouble();
    // The snapshot has to date from before the page was opened, or a write on opening would go
    // unseen.
    EXPECT_EQ(m_transmitter.ChangesSince(before), SettingChanges()) << "merely by opening it";
    EXPECT_FALSE(m_page.IsHot());
    EXPECT_FALSE(m_page.GetGroup()->GetItems().empty()) << "it can show nothing over this line";
    EXPECT_EQ(UnknownIds(m_page), std::vector<int>());
    EXPECT_EQ(CrowdedIds(m_page), std::vector<int>());
    for (CWnd* control : m_page.Items()) {
        const int id = control->GetDlgCtrlID();
        const ClientSideItem* item = m_page.GetGroup() ? m_page.GetGroup()->FindItemByControl(id) : nullptr;
        const CString text = control->GetWindowText();
        if (!control->IsShown() || m_facts.mayBeEmpty.count(id) || control->GetNative() == Native::Picture) continue;
        if (control->GetNative() == Native::Static && control->IsWindowEnabled()) {
            EXPECT_NE(text, L"Units") << "label " << id << " has got no unit";
        }
        if (!item) continue;
        const VARIANT value = item->GetValue();
        EXPECT_TRUE(value.vt != VT_EMPTY && (value.vt == VT_BSTR || !text.empty() || m_page.Item<QorGroupBox>(id) ||
                                             m_page.Item<CDateTimeCtrl>(id)))
            << "control " << id << " is empty";
        if (const auto* combo = m_page.Item<QorCodeCombo>(id); combo && !MayLackItsCode(*combo)) {
            EXPECT_FALSE(combo->IsUnlisted(combo->GetCurSel())) << "box " << id << " lacks code " << ToUtf8(text);
        }
        if (const std::string name = ToUtf8(item->id.substr(item->id.rfind(L'.') + 1));
            name.starts_with("sfp3") && !m_page.GetGroup()->IsHart() && !item->display) {  // no edit will tell
            EXPECT_PRED2(IsSameValue, ToUtf8(QorUtility::GetWriteFormatString(text)),
                         std::to_string(m_transmitter.Number(name)));
        }
    }
}

void PageSweep::CheckDeclineAndRefusal() {
    // The first input that will do is enough. An index won't, since choosing one isn't meant to
    // make the page hot.
    const auto input = std::find_if(m_inputs.begin(), m_inputs.end(), [&](const Input& i) {
        return i.IsAvailable() && !m_facts.indexes.count(i.id) && !ValuesFor(i).empty();
    });
    if (input == m_inputs.end()) return;
    SCOPED_TRACE("control " + std::to_string(input->id));
    const Snapshot before = m_transmitter.snapshot();
    const std::string former = input->Value();
    input->Enter(ValuesFor(*input)[0]);
    if (m_facts.asks) {
        g_questions = 0;
        g_declines = true;
        Screen{m_page}.click(ConfigPage::ApplyButton);
        // Reset at once: the next Apply has to get past the question to meet the transmitter's
        // refusal.
        g_declines = false;
        EXPECT_EQ(g_questions, 1);
        EXPECT_TRUE(input->IsHot()) << "after a decline";
        ExpectNoTrouble();
    }
    // The edit is still on the page after the decline, so a second click tries to write the same
    // value.
    m_transmitter.RefuseWrites();
    Screen{m_page}.click(ConfigPage::ApplyButton);
    m_transmitter.RefuseWrites(false);
    const auto tellsWhy = [](const CString& told) {
        return told.find(IsHartProtocol() ? L"write-protected" : L"rejected") != told.npos;
    };
    EXPECT_TRUE(std::ranges::any_of(std::exchange(g_notices, {}), tellsWhy)) << "a refusal is reported";
    EXPECT_TRUE(input->IsHot()) << "after a refusal";
    EXPECT_EQ(m_transmitter.ChangesSince(before), SettingChanges()) << "after a decline and a refusal";
    m_page.RestoreEditedFields();
    EXPECT_EQ(input->Value(), former);
}

// ---- Rounds

std::map<int, std::string> PageSweep::EditAll() {
    std::vector<Edit> former;
    for (const Input& i : m_inputs)
        if (m_facts.putBack.count(i.id)) former.push_back({&i, "", i.Value()});
    EditRest();
    std::map<int, std::string> changed;
    // An empty name marks a control that no round has reached yet. If another index makes it
    // available, the loop after EditOtherIndex fills the name in.
    for (const Input& i : m_inputs)
        if (!m_facts.indexes.count(i.id)) changed[i.id] = m_changed.count(i.id) ? WithoutIndexes(m_changed[i.id]) : "";
    for (const Input& i : m_inputs)
        if (m_facts.indexes.count(i.id) && i.IsAvailable()) EditOtherIndex(i);
    for (auto& [id, settings] : changed)
        if (settings.empty() && m_changed.count(id)) settings = WithoutIndexes(m_changed[id]);
    // Comes last, when the answer is already collected, because ApplyAndCheck writes the entry in
    // m_changed anew. A value that is back by itself needs no edit.
    for (Edit& e : former) {
        e.before = e.input->Value();
        if (e.before == e.value || !e.input->IsAvailable()) continue;
        e.input->Enter(e.value);
        ApplyAndCheck({e});
    }
    return changed;
}
void PageSweep::EditRest() {
    // The comma makes each turn edit what it can before it looks for an opener. The loop ends
    // because FindOpener tries a pair of control and value just once.
    for (std::vector<Edit> opener; EditAvailable(), !(opener = FindOpener()).empty();) ApplyAndCheck(opener);
}
void PageSweep::EditAvailable() {
    for (;;) {
        // Edits that take no control away come first. Only when there are none is a choice allowed
        // to do so, and that round has a single edit.
        std::vector<Edit> round = NextRound(true);
        if (round.empty()) round = NextRound(false);
        if (round.empty()) return;
        ApplyAndCheck(round);
    }
}
void PageSweep::EditWhileUnitsConvert() {
    if (std::ranges::none_of(m_inputs, &Input::IsUnit)) return;
    SCOPED_TRACE("on a transmitter that converts its settings");
    // Without an entry these controls count as not done, so EditAvailable enters them again. Edits
    // with a given value are left as they are.
    for (const Input& i : m_inputs)
        if (i.IsUnit() || (i.kind == Input::Text && !m_facts.values.count(i.id))) m_changed.erase(i.id);
    m_transmitter.Tell("units convert");
    EditAvailable();
    m_transmitter.Tell("units keep");
}
void PageSweep::EditOtherIndex(const Input& index) {
    SCOPED_TRACE("at another index of box " + std::to_string(index.id));
    const Snapshot before = m_transmitter.snapshot();
    std::map<int, std::string> shown;
    for (const Input& i : m_inputs) shown[i.id] = i.Value();
    ASSERT_FALSE(ValuesFor(index).empty());
    index.Enter(ValuesFor(index)[0]);
    EXPECT_EQ(m_transmitter.ChangesSince(before), SettingChanges()) << "merely by choosing it";
    EXPECT_FALSE(m_page.IsHot());

    // A control follows this box if its setting has an index in its name and it shows another
    // value now. Moving its entry out of m_changed has EditRest do it again at the new index.
    std::map<int, std::string> first;  // of the controls that follow this index
    for (const Input& i : m_inputs)
        if (m_changed.count(i.id) && m_changed[i.id].find('[') != std::string::npos && i.Value() != shown[i.id])
            first.insert(m_changed.extract(i.id));
    EXPECT_FALSE(first.empty()) << "no control shows anything else";
    EditRest();
    // A control that wasn't reached this time gets its former entry back. One that was must have
    // changed a setting of another name, say x[2] after x[1].
    for (const auto& [id, settings] : first)
        if (!m_changed.try_emplace(id, settings).second) {
            EXPECT_NE(m_changed[id], settings) << "control " << id;
        }
}

std::vector<std::string> PageSweep::ValuesFor(const Input& input) const {
    const auto given = m_facts.values.find(input.id);
    // A given value is the sole candidate, but if it is showing already, entering it would change
    // nothing.
    if (given == m_facts.values.end() || IsSameValue(input.Value(), given->second)) return input.OtherValues();
    if (input.kind == Input::Choice && std::ranges::count(input.OtherValues(), given->second) == 0)
        return input.OtherValues();  // this model doesn't offer it
    return {given->second};
}
bool PageSweep::GoesAlone(const Input& i) const {
    // The changes these make can't be told from others by value alone, so they share a round with
    // no other edit.
    return (i.kind != Input::Text && i.kind != Input::Choice) || !i.item() || m_facts.converted.count(i.id) ||
           !SideEffectsOf(m_facts, i.id).empty();
}
/// The controls that aren't done yet and are in that state.
std::set<int> PageSweep::Waiting(bool (Input::*state)() const) const {
    std::set<int> ids;
    for (const Input& i : m_inputs)
        if (!m_changed.count(i.id) && !m_facts.indexes.count(i.id) && (i.*state)()) ids.insert(i.id);
    return ids;
}
/// As many edits as go together, each with a value of its own. `patient`: no choice that takes a control away.
std::vector<PageSweep::Edit> PageSweep::NextRound(bool patient) {
    std::vector<Edit> round;
    for (const Input& input : m_inputs) {
        // Worked out anew for each input, as the edit before may have hidden or disabled some.
        const std::set<int> available = Waiting(&Input::IsAvailable);
        if (!available.count(input.id) || (GoesAlone(input) && !round.empty())) continue;
        std::vector<std::string> values = ValuesFor(input);
        // TakeOwnChange finds a setting by its value, so no two edits of a round may share one: if
        // the first has taken 2.250, the next goes on to 3.250.
        for (const Edit& e : round) std::erase_if(values, [&](auto& v) { return IsSameValue(v, e.value); });
        if (values.empty()) continue;
        const Edit edit{&input, input.Value(), values[0]};
        input.Enter(edit.value);
        EXPECT_TRUE(input.IsHot()) << "control " << input.id << " after " << edit.value;
        // An input that doesn't get hot is entered as done, or it would come up again in later
        // rounds. In a patient round, a choice that makes a waiting control unavailable is undone
        // and left for later, unless it showed nothing before, as that can't be entered again.
        if (!input.IsHot())
            m_changed[input.id];
        else if (patient && input.kind != Input::Text && !edit.before.empty() &&
                 !std::ranges::includes(Waiting(&Input::IsAvailable), available))
            input.Enter(edit.before);
        else {
            round.push_back(edit);
            if (GoesAlone(input) || !patient) break;
        }
    }
    std::erase_if(round, [](const Edit& e) { return !e.input->IsHot(); });  // a rule has dropped it
    return round;
}
/// Another value of a control that is done, after which one that isn't can be reached.
std::vector<PageSweep::Edit> PageSweep::FindOpener() {
    constexpr std::size_t kFewChoices = 12;
    if (std::ranges::all_of(m_inputs, [&](const Input& i) { return m_changed.count(i.id) || !i.item(); })) return {};
    for (const Input& input : m_inputs) {
        if (input.kind == Input::Text || input.kind == Input::Date || !m_changed.count(input.id)) continue;
        const std::string before = input.Value();
        const std::vector<std::string> values = input.OtherValues();
        if (values.size() > kFewChoices || before.empty() || !input.IsAvailable()) continue;
        const std::set<int> shown = Waiting(&Input::IsShown), available = Waiting(&Input::IsAvailable);
        for (const std::string& value : values) {
            if (!m_tried.emplace(input.id, value).second) continue;
            input.Enter(value);
            // An id that wasn't waiting in that state before means that the value has opened
            // something. It stays entered on return, ready for ApplyAndCheck.
            if (!std::ranges::includes(available, Waiting(&Input::IsAvailable)) ||
                !std::ranges::includes(shown, Waiting(&Input::IsShown)))
                return {{&input, before, value}};
            input.Enter(before);
        }
    }
    return {};
}

// ---- What has arrived

void PageSweep::ApplyAndCheck(const std::vector<Edit>& round) {
    std::string entered;
    for (const Edit& e : round) entered += " " + std::to_string(e.input->id) + "=" + e.value;
    SCOPED_TRACE("applying" + entered);
    const Snapshot before = m_transmitter.snapshot();
    ConfigTest::ApplyAndSee(m_page);
    ExpectNoTrouble();
    // TakeOwnChange removes from this list what each edit accounts for; the rest must be empty.
    SettingChanges changes = m_transmitter.ChangesSince(before);
    for (const Edit& e : round) {
        m_changed[e.input->id] = TakeOwnChange(e, changes, round.size() == 1);
        EXPECT_PRED2(IsSameValue, e.input->Value(), e.value) << "control " << e.input->id << " afterwards";
    }
    EXPECT_EQ(changes, SettingChanges()) << "nobody asked for these";
    EXPECT_EQ(m_transmitter.strangeUnits(), std::vector<std::string>());
    EXPECT_FALSE(m_page.IsHot());
    m_page.RestoreEditedFields();
    EXPECT_EQ(CrowdedIds(m_page), std::vector<int>());
}
/// Takes the control's setting and its side effects off the list, and answers the former's name.
std::string PageSweep::TakeOwnChange(const Edit& e, SettingChanges& changes, bool isAlone) const {
    const Input& input = *e.input;
    const std::string listed = SideEffectsOf(m_facts, input.id);
    std::string effects;
    // Side effects go first, so one that happens to have the entered value isn't taken for the
    // control's own setting. For a date, settings with Date in their names count as well.
    std::erase_if(changes, [&](const SettingChange& c) {
        const bool isEffect =
            BeginsWithOneOf(c.name, listed) || (input.kind == Input::Date && c.name.find("Date") != c.name.npos);
        if (isEffect) effects += (effects.empty() ? "" : " ") + c.name;
        return isEffect;
    });
    // Relies on the order of Kind: texts, choices and switches have the value that the setting
    // gets, whereas a radio button's is its id and a date's is three numbers.
    const bool isLiteral = input.item() && input.kind <= Input::Switch && !m_facts.converted.count(input.id);
    auto own = std::ranges::find_if(changes, [&](const SettingChange& c) { return IsSameValue(e.value, c.after); });
    // Alone in its round, such a control may claim the first change left, whatever its value. A
    // second one stays on the list and fails in ApplyAndCheck.
    if (own == changes.end() && isAlone && !isLiteral) own = changes.begin();
    if (own == changes.end()) {
        EXPECT_TRUE(!isLiteral && !effects.empty()) << "no setting has got the value of control " << input.id;
        return effects;
    }
    // The setting must have held what the control showed before the edit, or the page was showing
    // something else.
    if (isLiteral && !m_facts.mayBeEmpty.count(input.id)) {
        EXPECT_PRED2(IsSameValue, e.before, own->before) << "control " << input.id << " didn't show " << own->name;
    }
    const std::string name = own->name;
    changes.erase(own);
    return name;
}
