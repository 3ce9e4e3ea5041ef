// Slips of the hand in every screen: a turned or pressed wheel, double clicks, keys that nobody meant, and clicks while
// something comes or goes.
#include "client/shell/page/configpage.h"
#include "client/shell/screen/texts.h"
#include "shared/qorwidgets/qorcontrol.h"
#include "tests/client/views/menuwalk.h"
#include <algorithm>
#include <map>
#include <set>
#include <typeinfo>

namespace {
// One transmitter to walk through. The name becomes part of the test's name, so it must be unique
// and made of letters, digits or underscores; channels is an order passed to the transmitter as it
// stands.
struct Case {
    const char* name;
    int type, revision;
    Technician::Line line;
    const char* channels;
};
/// Between them they have every kind of screen. Each is walked over once.
const Case kCases[] = {
    {"KavikcModbus", DeviceType::Kavikc, 50, Technician::ModbusRtu, "channels 3 1"},
    {"PikeModbus", DeviceType::Pike, 36, Technician::ModbusRtu, "channels 3 1"},
    {"FjordFillingModbus", DeviceType::FjordFilling, 36, Technician::ModbusRtu, "channels 3 1"},
    {"NickelService", DeviceType::Nickel, 36, Technician::ServicePort, "channels 3 1"},
    {"LarkaModbus", DeviceType::Larka, 45, Technician::ModbusRtu, "channels 3 1"},
    {"WendHart", DeviceType::Wend, 36, Technician::HartRs485, "channels 4 5"},
    {"SornHart", DeviceType::Sorn, 36, Technician::HartRs485, "channels 4 5"},
    {"TarnHart", DeviceType::Tarn, 30, Technician::HartRs485, "channels 4 5"},
};

// The walk hands each opened screen to Look, which goes down through property sheets to the single
// pages and gives each class of screen to SlipIn once. What has been seen is shared by all cases,
// so a case run alone tests more screens than it does after the others.
class Hands : public MenuWalk, public testing::WithParamInterface<Case> {
protected:
    void Prepare() override {
        MenuWalk::Prepare();
        transmitter->Tell(GetParam().channels);
    }
    void Look(CWnd& screen) override {
        // A sheet without pages falls through and is treated as a plain screen.
        if (auto* sheet = dynamic_cast<CPropertySheet*>(&screen); sheet && sheet->GetPageCount())
            return LookAtPages(*sheet);
        for (CWnd* part : screen.Items())
            if (auto* sheet = dynamic_cast<CPropertySheet*>(part)) {
                // The screen around an embedded sheet never gets to SlipIn, so its own notices are
                // tried here.
                ExpectButtonsStay(screen);
                return LookAtPages(*sheet);
            }
        // insert reports true only for a class not seen before, and typeid gives the actual class
        // behind the reference.
        if (g_seen.insert(typeid(screen).name()).second) SlipIn(screen);
    }

private:
    // Maps each visible button's id to its left and top edge. OK and Cancel are left out, and a
    // changed size alone goes unnoticed. For a page, the buttons of its sheet count too, since a
    // notice on the page could push them.
    static std::map<int, std::pair<int, int>> PlacesOfButtons(const CWnd& screen) {
        std::map<int, std::pair<int, int>> places;
        const auto add = [&](const CWnd& window) {
            for (const CWnd* c : window.Items())
                if (const int id = c->GetDlgCtrlID();
                    c->GetNative() == Native::Button && c->IsWindowVisible() && id != IDOK && id != IDCANCEL)
                    places[id] = {c->GetWindowRect().left, c->GetWindowRect().top};
        };
        add(screen);
        if (const auto* page = dynamic_cast<const CPropertyPage*>(&screen)) add(*page->GetSheet());
        return places;
    }
    /// A notice that comes or goes puts no other button under the pointer.
    static void ExpectButtonsStay(CWnd& screen) {
        auto* frame =
            dynamic_cast<CFormView*>(&screen) ? dynamic_cast<CMDIChildWnd*>(screen.GetParentFrame()) : nullptr;
        // A form's frame is fitted to its view before pending messages run, so positions are
        // compared only after the layout has come to rest. Dialogs have no such frame.
        const auto settle = [&] {
            if (frame) frame->FitToView();
            RunPending();
        };
        settle();
        for (CWnd* notice : screen.Items()) {
            if (notice->GetNative() != Native::Banner && notice->GetNative() != Native::Notice) continue;
            const int id = notice->GetDlgCtrlID();
            const bool wasShown = notice->IsShown();
            const CString text = notice->GetWindowText();
            const auto before = PlacesOfButtons(screen);
            // Turns the notice over and back: a hidden one goes through shown, then hidden. The
            // buttons must stand as before after each step, and the notice ends as it began.
            for (const bool isShown : {!wasShown, wasShown}) {
                notice->SetWindowText(isShown ? LoadString(IDS_TAG_SILENT) : text);
                screen.ShowItems({id}, isShown);
                settle();
                EXPECT_EQ(PlacesOfButtons(screen), before) << "notice " << id;
            }
            notice->SetWindowText(text);
        }
    }
    void LookAtPages(CPropertySheet& sheet) {
        // Of a wizard only the first page is looked at.
        for (int i = 0; i < (sheet.IsWizard() ? 1 : sheet.GetPageCount()); ++i) {
            CWnd& page = *sheet.GetPage(i);
            // Only asks; the entry is made in Look. Adding it here would make Look skip the page.
            if (g_seen.contains(typeid(page).name())) continue;
            sheet.SetActivePage(i);
            RunPending();
            Look(page);
        }
    }
    void SlipIn(CWnd& screen) {
        SCOPED_TRACE(typeid(screen).name());
        ExpectButtonsStay(screen);
        if (screen.GetParentFrame()) app.GetMainFrame().ActivateFrame();  // as a desktop does when a notice has closed
        RunPending();
        // Both records are taken after pending messages have run, so that what opening the screen
        // itself does is not blamed on the slips.
        const std::vector<CString> before = EditsIn(screen);
        const Snapshot settings = transmitter->snapshot();
        // With the focus in an edit field these keys would be ordinary typing and change it
        // rightly.
        if (!IsInText(screen))
            for (const UINT key : {UINT('N'), UINT(Screen::Down), UINT(Screen::PageDown)}) StrayKey(key);
        Screen s{screen};
        for (CWnd* control : screen.Items()) {
            const int id = control->GetDlgCtrlID();
            const Native kind = control->GetNative();
            const bool isList = kind == Native::Combo || kind == Native::DateTime;
            if (!(isList || kind == Native::Edit) || !control->IsWindowVisible() || id <= 0) continue;
            // The wheel is turned before the control has been clicked, and for lists again after
            // the double click, as a list may react differently once it has the focus.
            s.wheel(id, -1);
            s.doubleClick(id);
            // The double click may have left the list open, where turning the wheel would move
            // through its entries; Escape closes it first.
            if (auto* list = dynamic_cast<CComboBox*>(control); list && list->GetDroppedState()) StrayKey(VK_ESCAPE);
            if (isList)
                s.wheel(id, -1);
            else
                s.pressWheel(id);
        }
        // Three things must be untouched: the input on the screen, the page's mark that something
        // waits for Apply, and the settings in the transmitter.
        EXPECT_EQ(EditsIn(screen), before);
        const auto* page = dynamic_cast<ConfigPage*>(&screen);
        EXPECT_FALSE(page && page->IsHot()) << "the next Apply would write it";
        EXPECT_EQ(transmitter->ChangesSince(settings), SettingChanges());
    }
    static bool IsInText(CWnd& screen) {
        return std::ranges::any_of(screen.Items(),
                                   [](const CWnd* c) { return c->GetNative() == Native::Edit && c->HasFocus(); });
    }
    /// What the user has set: edits that wait, and whatever is no value of the transmitter.
    static std::vector<CString> EditsIn(CWnd& screen) {
        std::vector<CString> edits;
        for (CWnd* control : screen.Items()) {
            if (!control->IsShown()) continue;
            const CString id = std::to_wstring(control->GetDlgCtrlID());
            const Native kind = control->GetNative();
            if (const auto* edit = dynamic_cast<const CEdit*>(control); edit && edit->IsReadOnly())
                continue;  // a clock
            COleDateTime day;
            // Bound controls are asked first and count only when edited, because their text may
            // change with the transmitter's values. Others are recorded with their content: id 12
            // holding abc gives "12=abc".
            if (const auto* bound = dynamic_cast<const QorControl*>(control)) {
                if (bound->IsHot()) edits.push_back(id + L" is edited");
            } else if (auto* date = dynamic_cast<CDateTimeCtrl*>(control); date && date->GetTime(day))
                edits.push_back(id + L"=" + day.Format(L"%Y-%m-%d %H:%M:%S"));
            else if (kind == Native::Edit || kind == Native::Combo)
                edits.push_back(id + L"=" + control->GetWindowText());
        }
        return edits;
    }
    // Lives as long as the test program, and is keyed by class: two screens of one class count as
    // one.
    static inline std::set<std::string> g_seen;
};
}  // namespace

TEST_P(Hands, SlipAndChangeNothing) {
    const Case& c = GetParam();
    // The transmitter's clock stands still, so that its running cannot show up as a change.
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = c.type, .revision = c.revision, .clockRuns = false}, c.line));
    // Guards against a walk that opens hardly anything and so would pass without having tested
    // much.
    EXPECT_GT(OpenEachScreen(), 10);
}
INSTANTIATE_TEST_SUITE_P(, Hands, testing::ValuesIn(kCases), [](const auto& p) { return std::string(p.param.name); });
