// One test for each transmitter and line, and a last one for what only all of them tell. See tables.h.
#include "client/shell/app/commands.h"
#include "client/shell/screen/availability.h"
#include "client/transfer/records.h"
#include "tests/client/views/configuration/sweep/pagesweep.h"
#include "tests/client/views/configuration/sweep/results.h"
#include <sstream>

namespace {
// One row over one line. The tabs are swept in turn on the same connection, so what an earlier one
// has written is still there for a later one; the results are saved after the last.
class Sweep : public ConfigTest {
public:
    Sweep(const SweepRow& row, Line line, std::string name) : m_row(row), m_line(line), m_name(std::move(name)) {}
    void TestBody() override {
        // Before connecting, so that after a failure there CheckTogether finds no file instead of
        // the results of a former run.
        ForgetResults(m_name);
        ASSERT_NO_FATAL_FAILURE(Connect({.type = m_row.type, .revision = m_row.revision}, m_line, m_row.presets));
        const PageSweep::Boxes boxes;
        for (const wchar_t* tab : ConfigView::PageNames()) SweepTab(tab);
        SaveResults(m_name, m_results);
    }

private:
    void SweepTab(const wchar_t* tab) {
        const std::string tabName = ToUtf8(tab), pageClass = ToUtf8(GetScreenClassName(tab));
        const TabFacts& facts = FactsOf(tab);
        if (pageClass.empty() || !IsChosen(tabName, pageClass)) return;
        SCOPED_TRACE(pageClass);
        for (const auto& [name, value] : facts.presets) transmitter->Set(name, value);
        // Taken after the presets and before the page opens: a difference from it then comes from
        // the opening and not from the presets.
        const Snapshot before = transmitter->snapshot();
        transmitter->ForgetRequests();
        if (!std::exchange(m_isOpen, true)) {
            app.GetMainFrame().MoveWindow({0, 0, 1366, 768});
            Choose(ID_CONFIGURATION);
        }
        // No failure: a row needn't offer the tab. It is CheckTogether that complains about a
        // class that no connection has reached.
        if (!Window().FindPage(tab)) return;

        PageSweep sweep(Page(tab), facts, *transmitter);
        sweep.CheckOpened(before);
        ExpectNothingWritten();
        ExpectWindowFits();
        // Many rows can show the same class, so its picture and the checks of declining and
        // refusal are made once for each protocol, by whichever test claims the name first, such
        // as ConfigDensity-hart.
        if (const std::string name = pageClass + (IsHartProtocol() ? "-hart" : ""); Claim(name)) {
            Screen{Window()}.shot(name.c_str());
            sweep.CheckDeclineAndRefusal();
        }
        // Stored even if EditAll yields nothing, or the class would count as unreached.
        m_results.push_back({tabName, pageClass, 0, ""});
        for (const auto& [control, settings] : sweep.EditAll()) {
            m_results.push_back({tabName, pageClass, control, settings});
            ExpectInFile(settings);
        }
        sweep.EditWhileUnitsConvert();
    }
    void ExpectInFile(const std::string& settings) {
        // Read at the first call and kept for the later tabs; over HART a record counts only if it
        // has an item id.
        if (m_inFile.empty())
            for (const TransferRecord& r : ReadTransferRecords(Direction::Load))
                if (!IsHartProtocol() || !r.hartItemId.empty()) m_inFile.insert(ToUtf8(r.name));
        std::istringstream names(settings);
        for (std::string name; names >> name;)
            EXPECT_TRUE(m_inFile.contains(name) || IsNeverInFile(name, *modelOf(m_row.type)))
                << "no configuration file has " << name;
    }
    void ExpectWindowFits() {
        const CRect window = Window().GetParentFrame()->GetWindowRect();
        // The first page sets the measure: from then on no tab may move or resize the frame.
        if (!m_place) m_place = window;
        EXPECT_TRUE(window.left == m_place->left && window.top == m_place->top && window.right == m_place->right &&
                    window.bottom == m_place->bottom)
            << "tabs move away under the mouse";
        const CWnd& page = *Window().GetSheet().GetActivePage();
        const CWnd* apply = page.GetDlgItem(ConfigPage::ApplyButton);
        // Without an Apply button the top of this rectangle is the window's bottom, so controls
        // may reach down to there; otherwise they have to end above the buttons, except those that
        // begin at the same height.
        const CRect buttons = apply ? apply->GetWindowRect() : CRect(0, window.bottom, 0, 0);
        for (const CWnd* control : page.Items()) {
            const CRect place = control->GetWindowRect();
            EXPECT_TRUE(!control->IsShown() || place.top == buttons.top ||
                        (place.right <= window.right && place.bottom <= buttons.top))
                << control->GetDlgCtrlID() << " is out of sight";
        }
    }

    const SweepRow& m_row;
    const Line m_line;
    const std::string m_name;
    std::vector<Swept> m_results;
    std::set<std::string> m_inFile;  // the settings that a configuration file holds
    bool m_isOpen = false;
    std::optional<CRect> m_place;
};

// Holds a connection for each registered sweep, including those that a filter leaves out: Together
// then needs their files from an earlier run.
std::vector<Connection> g_connections;
struct Together : testing::Test {
    void TestBody() override { CheckTogether(g_connections); }
};

void AddTest(const SweepRow& row, Technician::Line line, const char* suffix) {
    const std::string name = row.name + std::string(suffix);
    g_connections.push_back({row.name, name});
    // The test keeps a reference to its row, so the table of rows mustn't grow once this is
    // registered.
    testing::RegisterTest("Sweep", name.c_str(), nullptr, nullptr, __FILE__, __LINE__,
                          [=, &row] { return new Sweep(row, line, name); });
}
}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    for (const SweepRow& row : SweepRows()) {
        if (row.lines == SweepRow::ServicePort) AddTest(row, Technician::ServicePort, "");
        if (row.lines == SweepRow::Both || row.lines == SweepRow::Modbus)
            AddTest(row, Technician::ModbusRtu, "_Modbus");
        if (row.lines == SweepRow::Both || row.lines == SweepRow::Hart) AddTest(row, Technician::HartRs485, "_Hart");
    }
    testing::RegisterTest("Together", "TheyReachEverythingAndAgree", nullptr, nullptr, __FILE__, __LINE__,
                          [] { return new Together; });
    return RUN_ALL_TESTS();
}
