// A view that is nothing but its tabs. Each page has a group of its own.
#pragma once
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "shared/qorwidgets/qorpropertysheet.h"

class SheetView : public WinFormView {
public:
    QorPropertySheet& GetSheet() { return m_sheet; }
    static void CloseViewOf(const CPropertyPage&);
    static void ColorTabOf(const CPropertyPage&, bool red);

protected:
    SheetView(DWORD contextId, DWORD titleId, bool waitForFirstData);
    /// The connected transmitter's page of that name. For constructors: throws the error when it has none.
    template <class Page>
    Page& AddPage(const wchar_t* name) {
        std::unique_ptr<Page> page;
        ThrowIfFailed(CreateScreenObject(name, page));
        m_sheet.AddPage(*page);
        return static_cast<Page&>(*m_pages.emplace_back(std::shared_ptr<Page>(std::move(page))));
    }
    void OnInitialUpdate() override;
    bool OnMessage(MSG&) override;

private:
    void ThrowIfFailed(DWORD result) const;
    std::vector<std::shared_ptr<CPropertyPage>> m_pages;
    QorPropertySheet m_sheet;
};
