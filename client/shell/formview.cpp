/*
 * Sends WM_HELP and the Help button to one topic, worked out from the template's number: 128 gives
 * 0x20080.
 */
#include "client/shell/help.h"
#include "client/shell/winformview.h"

bool CCorvaneFormView::OnMessage(MSG& m) {
    return On(m, this).Message(WM_HELP, &CCorvaneFormView::OnHelp).Clicked(ID_HELP, &CCorvaneFormView::OnHelp) ||
           CFormView::OnMessage(m);
}
void CCorvaneFormView::OnHelp() { ShowHelp(DialogHelpId(GetTemplate().id)); }
