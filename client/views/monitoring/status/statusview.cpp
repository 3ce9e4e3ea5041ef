// The transmitter's status: a tab for each severity.
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/status/status.h"
#include "client/views/monitoring/status/statuspage.h"

namespace {
const ClientText IDS_STATUS_TITLE(10706, L"Transmitter Status - ");
const ClientText IDS_NO_STATUS(L"The status of this transmitter can't be read over this connection.");
}  // namespace

// Adds the three severities, then drops the tabs that turn out to have nothing to show. If none is
// left, a notice takes their place.
class StatusView : public SheetView {
public:
    // The last argument makes the view wait for first data, which a page announces from its
    // OnNews.
    StatusView() : SheetView(IDS_STATUS_DIALOG, IDS_STATUS_TITLE, true) {
        for (const wchar_t* name : {L"StatusPageCritical", L"StatusPageInformational", L"StatusPageOperational"})
            m_pages.push_back(&AddPage<StatusPage>(name));
    }

protected:
    void OnInitialUpdate() override {
        SheetView::OnInitialUpdate();
        QorPropertySheet& sheet = GetSheet();
        // The tabs stand as critical, informational, operational; critical is activated last and
        // so ends up in front.
        for (const int tab : {1, 2, 0}) sheet.SetActivePage(tab);  // a page starts its group with its window
        // IsClosed is known only after the loop above has given each page its window. Removing
        // pages earlier would also shift the tab numbers used there.
        for (StatusPage* page : m_pages)
            if (page->IsClosed()) sheet.RemovePage(*page);
        if (sheet.GetPageCount()) return;
        SetDlgItemText(StatusDialog::Notice, LoadString(IDS_NO_STATUS));
        ShowItems({StatusDialog::Notice}, true);
        OnNews();  // nothing to wait for
    }

private:
    // These pointers own nothing: SheetView keeps the pages alive, even those removed from the
    // sheet.
    std::vector<StatusPage*> m_pages;
};

static const OfferScreen<StatusView> kOffer("StatusView");
