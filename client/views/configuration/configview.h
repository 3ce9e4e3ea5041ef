// The window "Configuration": a tab for each page that the connected transmitter has.
#pragma once
#include "client/shell/app/documents.h"
#include "client/shell/page/configpage.h"
#include "client/shell/screen/winformview.h"
#include "shared/qorwidgets/qorpropertysheet.h"

/// WM_SYNC_CONFIG_PAGES makes its tabs follow the options that the session holds.
class ConfigView : public CCorvaneFormView, public HotView {
public:
    ConfigView();
    bool OnMessage(MSG&) override;
    bool IsHot() const override { return m_sheet.IsHot(); }
    QorPropertySheet& GetSheet() { return m_sheet; }
    static std::span<const wchar_t* const> PageNames();         ///< logical ones, in the order of their tabs
    ConfigPage* FindPage(std::wstring_view logicalName) const;  ///< null when it has no tab

protected:
    void OnInitialUpdate() override;

private:
    struct Tab {
        const wchar_t* name;
        bool isWanted = false;  ///< by the options; the model may have no such page all the same
        std::shared_ptr<ConfigPage> page = {};
    };
    DWORD AddPage(Tab&);
    void RemovePage(Tab&);
    void FollowOptions();

    QorPropertySheet m_sheet;
    std::vector<Tab> m_tabs;
    DWORD m_options = 0;  // as the pages know them
};
