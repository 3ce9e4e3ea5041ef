#include "client/shell/screen/modelessmessage.h"
#include "platform/ui/readout.h"

namespace {
enum : int { Text = 1419 };
constexpr Line kLines[] = {Row(Ctl<CNotice>(Text))};
constexpr DialogTemplate kDialog{190, L"Information Message", kLines};
}  // namespace

CWinModelessMessage::CWinModelessMessage(const CString& text, CWnd* parent) : CDialog(kDialog) {
    if (!Create(parent)) return;
    SetDlgItemText(Text, text);
    CenterWindow();
    ShowWindow(SW_SHOW);
    UpdateWindow();  // its maker goes on working without a look at the queue
}
