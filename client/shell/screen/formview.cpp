/*
 * The base view gets only what the help command leaves unhandled.
 */
#include "client/shell/screen/winformview.h"

bool CCorvaneFormView::OnMessage(MSG& m) {
    return On(m, this).Clicked(ID_HELP, &CCorvaneFormView::OnHelp) || CFormView::OnMessage(m);
}
