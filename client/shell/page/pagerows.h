// What a page's file needs: its base, its group's kind, and the cells that its rows are made of.
#pragma once
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/groupbase.h"
#include "client/shell/page/configpage.h"
#include "client/shell/screen/screens.h"
#include "client/texts/clienttexts.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoredit.h"

constexpr Control edit(int id, unsigned style = 0) { return Ctl<QorEdit>(id, L"", style); }
constexpr Control check(int id, const wchar_t* text, unsigned style = 0) { return Ctl<QorButton>(id, text, style); }
/// Fills itself from a code table, or from several with commas between.
constexpr Control codes(int id, const wchar_t* table, unsigned style = 0) {
    return Ctl<QorCodeCombo>(id, table, style);
}
constexpr Control button(int id, const wchar_t* text, unsigned style = 0) { return Ctl<CButton>(id, text, style); }

inline constexpr Line kPageButtons =
    Buttons(button(IDOK, L"OK"), button(IDCANCEL, L"Cancel"), button(ConfigPage::ApplyButton, L"Apply", Default));
