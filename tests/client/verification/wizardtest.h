// Drives a verification wizard from the menu.
#pragma once
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/verification/records/database.h"
#include "client/verification/wizard/meter.h"
#include "client/verification/wizard/pages.h"
#include "platform/base/locale.h"
#include "platform/base/time.h"
#include "platform/ui/grid/grid.h"
#include "platform/ui/lights.h"
#include "platform/ui/sheet.h"
#include "tests/client/views/technician.h"
#include <gmock/gmock.h>
#include <stdexcept>

// Run keeps a pointer to the open sheet, and Sheet, Page, PageNumber and the helpers built on them
// go through it. Call them only from inside the script given to Run, while that sheet exists.
class WizardTest : public Technician {
protected:
    WizardTest() {
        SetPauseScale(0);
        setenv("PATH", "/nowhere", 1);  // without a printer
    }
    // A test may change the locale or the computer clock, so both are put back here before the
    // next test starts.
    ~WizardTest() override {
        SetUserLocale(Locale::English());
        SetComputerClock(0);
    }

    /// The script has to end the wizard.
    void Run(int command, const std::function<void()>& script) {
        // The handler is registered before Choose, because the script runs while the command still
        // has its dialog open.
        ExpectDialog([&](CWnd& sheet) {
            m_sheet = static_cast<CPropertySheet*>(&sheet);
            EXPECT_GT(sheet.GetWindowRect().Height(), 200) << "it opens as large as its first page";
            script();
        });
        Choose(command);
    }
    Screen Sheet() { return {*m_sheet}; }
    Screen Page() { return {*m_sheet->GetActivePage()}; }
    int PageNumber() { return m_sheet->GetActiveIndex() + 1; }
    // Page numbers start at 1, so from page 2 the click must lead to index 2, which is page 3. A
    // page that stays throws instead of only recording a failure, as the rest of the script would
    // otherwise work on the wrong page.
    void Next() {
        const int page = PageNumber();
        EXPECT_TRUE(Wait([&] { return CrowdedIds(Page().w).empty(); }, 3)) << "page " << page;  // the sheet may grow
        Sheet().click(ID_WIZNEXT);
        if (PageNumber() != page + 1) throw std::runtime_error("page " + std::to_string(page) + " stays");
    }
    int Light(int control) { return Page().w.Item<CPicture>(control)->GetPicture(); }
    const Chart& Graph(int control) { return Page().w.Item<CChartCtrl>(control)->GetChart().value(); }
    CString Cell(int column, int row) {
        return Page().w.Item<CGridCtrl>(ReportDialog::Sheet)->GetGrid().value().Text(column, row);
    }

    /// All messages since the last call, once there is one.
    CString Told() {
        CString all;
        // Two messages A and B come back as "A|B|". If none arrives before Wait gives up, the
        // result is empty and the caller's comparison fails.
        Wait([&] {
            for (const CString& message : TakeMessages()) all += message + L"|";
            return !all.empty();
        });
        return all;
    }
    /// Prints and saves the report, where pictures are kept if they are, and gives its HTML.
    std::string PrintAndSave(const std::string& name) {
        const char* shots = std::getenv("CORVANE_SHOTS");
        const auto folder = (shots ? shots : registry.folder()) / name;
        ExpectFile(FromUtf8(folder.string() + ".pdf"));
        AdvanceClock(500);  // the user looks at the page
        Page().doubleClick(ReportDialog::Print);
        // The page tree of a PDF holds its number of pages, so this expects a report of two.
        EXPECT_THAT(Content(folder.string() + ".pdf"), testing::HasSubstr("/Count 2\n"));
        ExpectFile(FromUtf8(folder.string()));
        Page().click(ReportDialog::Save);
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 4);
        return Content(folder / "Report.html");
    }
    // Reads in binary mode, so line ends stay as they were written. A file that cannot be opened
    // gives an empty string.
    static std::string Content(const std::filesystem::path& path) {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    static CFcfvDBIF Database() {
        CFcfvDBIF database;
        EXPECT_EQ(database.Open(1033), 0u);
        return database;
    }
    static inline const CString kSensor = L"1409731";

private:
    CPropertySheet* m_sheet = nullptr;
};
