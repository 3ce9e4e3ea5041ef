/*
 * Builds the configuration window, a sheet whose tabs depend on the connected transmitter. The
 * constructor makes an entry for each name in ConfigPageTable, still without a page;
 * OnInitialUpdate creates the pages that fit and then the sheet's window. Afterwards a message or
 * the retry timer runs FollowOptions, which compares the options with each entry and adds or
 * removes pages. In an entry, isWanted records the decision and page owns the object, which is
 * missing when it could not be created.
 */
#include "client/views/configuration/configview.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/windowtitle.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/app.h"
#include "shared/qorfault/qorerror.h"

namespace {
const ClientText IDS_CONFIGURATION_DIALOG(10011, L"Configuration Dialog");
const ClientText IDS_CONFIGURATION(10710, L"Configuration");
const ClientText IDS_DISCRETE_OUTPUT_TAB(10773, L"Discrete Output");

constexpr Line kLines[] = {Row({1000, L"", Hidden})};
constexpr DialogTemplate kDialog{180, L"Configuration", kLines};
// The pause before FollowOptions looks again at a tab that was busy.
constexpr UINT kRetryTimer = 300, kRetryMs = 200;

// clang-format off
/// In the order of the tabs. Table "Screens" says which class shows each for a model.
constexpr const wchar_t* ConfigPageTable[] = {
    L"ConfigFlow", L"ConfigDensity", L"ConfigTemperature", L"ConfigPressure", L"ConfigSensor", L"ConfigSensorLimits",
    L"ConfigSpecialUnits", L"ConfigQuartoCfg", L"ConfigTotInvLabel", L"ConfigEvents", L"ConfigAnalogOutput",
    L"ConfigFrequency", L"ConfigFI", L"ConfigVariableMapping", L"ConfigDevice", L"ConfigComm", L"ConfigDisplay",
    L"ConfigChannel", L"ConfigDiscreteIO", L"ConfigDIMap", L"ConfigPolledVars", L"ConfigViscosity",
    L"ConfigTransmitterOptions", L"ConfigApi", L"ConfigEDTab1", L"ConfigEDTab2", L"ConfigFilling", L"ConfigBatcher",
    L"ConfigPrinter", L"ConfigSystem", L"ConfigModbus", L"ConfigCarouselSafety", L"ConfigFunctionBlocks",
    L"ConfigEventsPike", L"ConfigAlarm", L"ConfigSensorSimulation", L"ConfigStatusSimulation"};
// clang-format on

bool IsCurvePage(std::wstring_view page) { return page == L"ConfigEDTab1" || page == L"ConfigEDTab2"; }

// Decides by name whether a tab suits the transmitter's options. A name without a rule fits, so a
// new tab appears for every model unless it gets a line here.
bool FitsOptions(const QorTransmitter& t, std::wstring_view page) {
    const bool batches = t.Has(Option::DiscreteBatcher);
    if (page == L"ConfigApi") return t.Has(Option::API);
    if (IsCurvePage(page)) return t.Has(Option::EnhancedDensity);
    if (page == L"ConfigBatcher" || page == L"ConfigFilling") return batches;
    // From here the rules are for Brent alone, where the batcher option swaps tabs: with it come
    // channel and discrete I/O, without it frequency and polled variables.
    if (!t.Is("Brent")) return true;
    if (page == L"ConfigChannel" || page == L"ConfigDiscreteIO") return batches;
    if (page == L"ConfigFrequency" || page == L"ConfigPolledVars") return !batches;
    return true;
}
/// Whether the tab comes and goes while the window is open.
bool FollowsOptions(const QorTransmitter& t, std::wstring_view page) {
    // These tabs are settled before the protocol is looked at, so for them the model alone
    // decides.
    if (page == L"ConfigApi" || IsCurvePage(page)) return !t.Is("Brent Larki Larka");
    return t.Is("Pike") || !IsHartProtocol();
}
}  // namespace

// Fills the entries in the order of the table. They refer to its constant strings, which outlive
// the window.
ConfigView::ConfigView() : CCorvaneFormView(kDialog) {
    for (const wchar_t* name : ConfigPageTable) m_tabs.push_back({name});
}
std::span<const wchar_t* const> ConfigView::PageNames() { return ConfigPageTable; }
bool ConfigView::OnMessage(MSG& m) {
    return On(m, this)
               .Message(WM_SYNC_CONFIG_PAGES, &ConfigView::FollowOptions)
               .Timer(kRetryTimer, &ConfigView::FollowOptions) ||
           CCorvaneFormView::OnMessage(m);
}
// Without a transmitter the sheet is created with no tabs. A page that cannot be created is left
// out here without a message, unlike in FollowOptions.
void ConfigView::OnInitialUpdate() {
    const CWaitCursor wait;
    if (GetDocument()) GetDocument()->SetTitle(LoadWindowTitle(IDS_CONFIGURATION));
    if (const auto t = Session().GetTransmitter()) {
        // Noted now, so that the first FollowOptions tells the active page of a change just when
        // the options really differ from these.
        m_options = t->GetOptions();
        for (Tab& tab : m_tabs) {
            tab.isWanted = FitsOptions(*t, tab.name);
            if (tab.isWanted) AddPage(tab);
        }
    }
    const HWND view = GetSafeHwnd();
    // Posted and not sent, so the window closes after this function has returned.
    if (!m_sheet.Create(*this)) PostMessage(view, WM_CLOSE);
}
// Gives null for an unknown name and also for a tab that has no page at present. The entry keeps
// ownership, so the pointer is good until the page is removed.
ConfigPage* ConfigView::FindPage(std::wstring_view name) const {
    for (const Tab& tab : m_tabs)
        if (tab.name == name) return tab.page.get();
    return nullptr;
}

// Returns 0 or the error of creating the page. The entry receives the page just on success, and
// the title is set before the sheet takes the page in.
DWORD ConfigView::AddPage(Tab& tab) {
    std::unique_ptr<ConfigPage> page;
    if (const DWORD result = CreateScreenObject(tab.name, page)) return result;
    if (std::wstring_view(tab.name) == L"ConfigDiscreteIO" && Session().GetSoftwareRevision() >= 45)
        page->SetTitle(LoadString(IDS_DISCRETE_OUTPUT_TAB));  // its input has a page of its own there
    tab.page = std::move(page);
    m_sheet.AddPage(*tab.page);
    return 0;
}
void ConfigView::RemovePage(Tab& tab) {
    // The exchange empties the entry first, so FindPage no longer returns the page, while the
    // local pointer keeps it alive until the sheet has let go of it. An entry without a page needs
    // nothing.
    if (const auto page = std::exchange(tab.page, nullptr)) m_sheet.RemovePage(*page);
}
// Brings the tabs in line with the options. It can run at any time and repeatedly, because an
// entry that already matches is skipped.
void ConfigView::FollowOptions() {
    // A window timer repeats until it is killed. Ending it here makes it fire once, and a busy
    // page below starts it anew.
    KillTimer(kRetryTimer);
    const auto t = Session().GetTransmitter();
    if (!t) return;
    DWORD failure = 0;
    for (Tab& tab : m_tabs) {
        if (!FollowsOptions(*t, tab.name) || FitsOptions(*t, tab.name) == tab.isWanted) continue;
        // isWanted stays as it was, so the next run finds the same difference and tries again. The
        // other tabs are handled meanwhile.
        if (tab.page && tab.page->IsBusy()) {  // it asks a question or shows its progress: it may finish first
            SetTimer(kRetryTimer, kRetryMs);
            continue;
        }
        // The decision is noted before the page is made, so a page that fails is not tried again
        // at each run. A name for which no screen is found is no error, as a model need not have
        // every tab.
        tab.isWanted = !tab.isWanted;
        if (!tab.isWanted)
            RemovePage(tab);
        else if (const DWORD result = AddPage(tab); result && result != QOR_E_SCREEN_NAME_NOT_FOUND)
            failure = result;
    }
    // Runs after the tabs are settled, so the message goes to the page that is active now. The
    // exchange stores the new options in any case, even if no page is active to be told.
    if (const DWORD options = t->GetOptions(); std::exchange(m_options, options) != options && m_sheet.GetActivePage())
        PostMessage(m_sheet.GetActivePage()->GetSafeHwnd(), WM_SYNC_CONFIG_PAGES);
    // Several tabs can fail in one run, but the user gets one message, with the cause of the last
    // failure.
    if (!failure) return;
    const auto error = CreateQorError(QOR_E_ADD_CONFIG_TAB_FAILED, IDS_CONFIGURATION_DIALOG);
    error->AddTo(failure, IDS_CONFIGURATION_DIALOG);
    error->ReportError();
}

static const OfferScreen<ConfigView> kOffer("ConfigView");
