/*
 * Lays out the About box as a constant template and puts the program's picture on both the window
 * and the picture control.
 */
#include "client/shell/app/aboutdlg.h"
#include "client/shell/app/pictures.h"

namespace {
// Starts above IDHELP, which keeps clear of IDOK.
enum : int { Icon = 1 + IDHELP };
constexpr Line kLines[] = {
    Row(Ctl<CPicture>(Icon),
        {Icon + 1, L"Corvane II\nVersion 2.6\n\nConnects to Coriolis flow and density transmitters.", Note}),
    Buttons(Ctl<CButton>(IDOK, L"OK", Default)),
};
constexpr DialogTemplate kDialog{100, L"About Corvane", kLines};
}  // namespace

CAboutDlg::CAboutDlg() : CDialog(kDialog) {}
bool CAboutDlg::OnInitDialog() {
    SetIcon(PictureProgram);
    Item<CPicture>(Icon)->SetPicture(PictureProgram);
    return CDialog::OnInitDialog();
}
