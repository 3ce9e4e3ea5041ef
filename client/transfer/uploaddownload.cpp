// The dialog that saves a transmitter's configuration to a file, or sends one to it.
#include "client/transfer/uploaddownload.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/kinds/groupbase.h"
#include "client/shell/app/app.h"
#include "client/shell/app/commands.h"
#include "client/shell/app/mainframe.h"
#include "client/shell/app/pictures.h"
#include "client/shell/screen/scansrest.h"
#include "client/transfer/texts.h"
#include "client/transfer/transfer.h"
#include "platform/ui/dialog.h"
#include "platform/ui/filedialog.h"
#include "shared/qorstore/clientdatabase.h"
#include <algorithm>
#include <optional>

namespace {
using namespace TransferDialog;

constexpr Line kLines[] = {
    Box(-1, L"File Location"),
    Row(Ctl<CButton>(Browse, L"Browse..."), Ctl<CEdit>(FileLocation, L"", ReadOnly | Wide | Note)),
    EndBox(),
    Box(-1, L"Options"),
    Row(Ctl<CCheckBox>(IncludeAddress, L"Include Device Address Settings")),
    Row(Ctl<CCheckBox>(IncludeTrim, L"Include mA Output Trim")),
    Row(Ctl<CCheckBox>(IncludeZeroOffset, L"Include Zero Offset")),
    EndBox(),
    Box(-1, L"Items Processed"),
    Row(Ctl<CProgressCtrl>(Progress, L"", Note)),
    Row({ItemCount, L"0"}),
    EndBox(),
    Buttons(Ctl<CButton>(IDOK, L"OK", Default), Ctl<CButton>(IDCANCEL, L"Close")),
};
constexpr DialogTemplate kDialog{262, L"Configuration File", kLines};

// The first goes to the worker thread and carries the transfer and the window. The second comes
// back to that window when the run is over.
const UINT TM_RUN_TRANSFER = NewMessage(), WM_TRANSFER_END = NewMessage();

/// Over both protocols. It holds the items of one setting at a time.
struct QorGroupUploadDownload : QorGroup {
    QorGroupUploadDownload() : QorGroup(GroupKind{L"UPLOAD/DOWNLOAD"}) {}
};

// Keeps the slow work off the user-interface thread. Run hands over a transfer by message, OnRun
// works through it on this thread, and the window hears of the end by WM_TRANSFER_END.
class TransferThread : public CWinThread {
public:
    // Posts and returns at once. The worker gets a bare pointer, so the caller has to keep the
    // transfer alive until WM_TRANSFER_END arrives.
    void Run(Transfer& transfer, HWND window) {
        PostThreadMessage(TM_RUN_TRANSFER, WPARAM(&transfer), LPARAM(window.id));
    }
    bool OnMessage(MSG& m) override { return bool(On(m, this).Message(TM_RUN_TRANSFER, &TransferThread::OnRun)); }

private:
    void OnRun(WPARAM transfer, LPARAM window) {
        {
            // The inner braces destroy the group before the end is posted. By the time the dialog
            // handles WM_TRANSFER_END and deletes the transfer, no group is left from this run.
            QorGroupUploadDownload group;
            group.Start({}, false);  // if this fails, every setting does, and the log says so
            reinterpret_cast<Transfer*>(transfer)->Run(group);
        }
        PostMessage({std::uint64_t(window)}, WM_TRANSFER_END);
    }
};

// Tells which options make sense for this transmitter and protocol. Under HART the address needs a
// Pike, or a Veyra that isn't a Cobalt with software revision 40 or later: 39 gives false, 40
// gives true. Trim is for Modbus alone.
TransferOptions ApplicableOptions(const QorTransmitter& t) {
    const bool modbus = !IsHartProtocol();
    CString id;
    // What counts is whether the look-up succeeds, that is, whether the database knows the item by
    // this name. The id it fetches isn't used.
    const bool hasZeroOffset = Session().GetClientDatabase()->GetFieldValue(
        L"ModbusUploadDownloadDataItems", L"ID", id, {{L"Name", L"sfp40233_FlowSignalOffsetAtZeroFlow"}});
    return {.address = modbus || t.Is("Pike") || (t.IsVeyra() && !t.Is("Cobalt") && t.GetSoftwareRevision() >= 40),
            .trim = modbus,
            .zeroOffset = hasZeroOffset};
}
// Ties each check box to its option, so that one loop can set, enable or read them all. A new
// option needs its pair here.
constexpr std::pair<int, bool TransferOptions::*> kBoxes[] = {{IncludeAddress, &TransferOptions::address},
                                                              {IncludeTrim, &TransferOptions::trim},
                                                              {IncludeZeroOffset, &TransferOptions::zeroOffset}};

// Runs one transfer at a time. OnOK prepares it and hands it to the thread, step messages move the
// progress bar, and EndTransfer reports and clears it. A set m_transfer is the mark of a running
// transfer, and the controls follow from it.
class UploadDownload : public CDialog {
public:
    explicit UploadDownload(Direction direction) : CDialog(kDialog), m_direction(direction) { m_thread.Start(); }
    ~UploadDownload() override {
        // The flag is set before the thread is stopped, so that a running transfer gives up after
        // the setting in work instead of going through the rest.
        if (m_transfer) m_transfer->Stop();
        m_thread.Stop();
    }
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(Browse, &UploadDownload::ChooseFile)
                   .Message(WM_TRANSFER_STEP, &UploadDownload::OnTransferStep)
                   .Message(WM_COMPARE_STEP, &UploadDownload::OnCompareStep)
                   .Message(WM_TRANSFER_END, &UploadDownload::EndTransfer) ||
               CDialog::OnMessage(m);
    }
    bool PreTranslateMessage(MSG& m) override {  // a stray Escape doesn't stop halfway
        return (m_transfer && m.message == WM_KEYDOWN && m.wParam == VK_ESCAPE) || CDialog::PreTranslateMessage(m);
    }

private:
    bool OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    void ChooseFile();
    void ShowProgress(DWORD text, int done, int all);
    // Counts messages, whatever became of the setting. m_transfer is still there, because
    // EndTransfer clears it and its message is posted after the run.
    void OnTransferStep() { ShowProgress(IDS_TRANSFER_PROGRESS, ++m_steps, m_transfer->GetTotal()); }
    void OnCompareStep(WPARAM done, LPARAM all) { ShowProgress(IDS_COMPARE_PROGRESS, int(done), int(all)); }
    void EndTransfer();
    void UpdateControls();
    bool IsLoad() const { return m_direction == Direction::Load; }

    const Direction m_direction;
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
    // Initialised from m_transmitter, so it has to stay declared below it.
    const TransferOptions m_applicable = ApplicableOptions(*m_transmitter);
    CString m_path;
    std::unique_ptr<Transfer> m_transfer;  // while one runs
    std::optional<LineUse> m_line;         // likewise
    int m_steps = 0;
    TransferThread m_thread;
};

bool UploadDownload::OnInitDialog() {
    CDialog::OnInitDialog();
    SetIcon(PictureProgram);
    SetWindowText(LoadString(IsLoad() ? IDS_DOWNLOAD_CAPTION : IDS_UPLOAD_CAPTION));
    SetDlgItemText(IDOK, LoadString(IsLoad() ? IDS_DOWNLOAD_BUTTON : IDS_UPLOAD_BUTTON));
    // When loading, the boxes show what applies and stay disabled. When sending, they start empty,
    // and the user ticks what should go along.
    for (auto [box, option] : kBoxes) Item<CButton>(box)->SetCheck(IsLoad() && m_applicable.*option);
    UpdateControls();
    // Asks for the file straight away. If the user cancels, the path is still empty and the dialog
    // closes again.
    ChooseFile();
    if (m_path.empty()) EndDialog(IDCANCEL);
    if (IsLoad()) GetDlgItem(IDOK)->SetFocus();  // the file dialog's Save hasn't saved yet
    return true;
}
void UploadDownload::UpdateControls() {
    const bool idle = !m_transfer;
    for (auto [box, option] : kBoxes) EnableItems({box}, idle && !IsLoad() && m_applicable.*option);
    EnableItems({IDOK, Browse}, idle);
    // OnCancel disables this button while a stop is pending, so it has to be enabled again here.
    EnableItems({IDCANCEL}, true);
    SetDlgItemText(IDCANCEL, LoadString(idle ? IDS_TRANSFER_CLOSE : IDS_TRANSFER_STOP));
}
// Loading writes the file, so it asks before overwriting one. Sending reads it, so the file must
// exist. Cancelling keeps the path chosen before.
void UploadDownload::ChooseFile() {
    const UINT flags = OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT | OFN_PATHMUSTEXIST | (IsLoad() ? 0u : OFN_FILEMUSTEXIST);
    CFileDialog dialog(!IsLoad(), {}, m_transmitter->GetConfigFileKey(), flags, kAllFiles, this);
    if (dialog.DoModal() != IDOK) return;
    SetDlgItemText(FileLocation, m_path = dialog.GetPathName());
    const int end = int(m_path.size());
    Item<CEdit>(FileLocation)->SetSel(end, end);  // the file's name stands there
}

void UploadDownload::OnOK() {
    if (m_transfer) return;
    // The options and the file were chosen for the transmitter that was there when the dialog
    // opened. If another has taken its place, they no longer apply.
    if (Session().GetTransmitter() != m_transmitter) return EndDialog(IDCANCEL);
    TransferOptions options;
    // Disabled boxes are read too: a load gets its applicable options this way, and a send gets
    // false for those that don't apply.
    for (auto [box, option] : kBoxes) options.*option = Item<CButton>(box)->GetCheck();
    auto transfer = std::make_unique<Transfer>(m_direction, options, m_path, GetSafeHwnd());
    // The window may be gone when Prepare returns, so its handle is checked again. Until then the
    // transfer is a local, and a failure leaves the dialog idle.
    if (!transfer->Prepare() || !GetSafeHwnd()) return;
    m_transfer = std::move(transfer);
    // Held from here until EndTransfer resets it.
    m_line.emplace(Need::Transfer);
    App().GetMainFrame().SendMessageToDescendants(WM_SCANS_REST);
    m_steps = 0;
    ShowProgress(IDS_TRANSFER_PROGRESS, 0, m_transfer->GetTotal());
    UpdateControls();
    // Comes last: from here on the worker uses the transfer, and the controls already show it as
    // running.
    m_thread.Run(*m_transfer, GetSafeHwnd());
}
// During a transfer the button only asks for a stop. The dialog stays open until WM_TRANSFER_END,
// because the setting in work is still being finished.
void UploadDownload::OnCancel() {
    if (!m_transfer) return CDialog::OnCancel();
    m_transfer->Stop();
    EnableItems({IDCANCEL}, false);
}
void UploadDownload::ShowProgress(DWORD text, int done, int all) {
    // A total of 0 would give an empty range, so the upper end is at least 1.
    Item<CProgressCtrl>(Progress)->SetRange(0, std::max(1, all));
    Item<CProgressCtrl>(Progress)->SetPos(done);
    SetDlgItemText(ItemCount, FillText(LoadString(text), {std::to_wstring(done), std::to_wstring(all)}));
}
void UploadDownload::EndTransfer() {
    m_line.reset();
    // The comparison may have put its own numbers on show, so the count of the steps is put back:
    // after 12 of 80 steps it reads 12 and 80 again.
    ShowProgress(IDS_TRANSFER_PROGRESS, m_steps, m_transfer->GetTotal());
    // The transfer makes its own report, so it can be deleted only afterwards. UpdateControls then
    // finds the dialog idle.
    m_transfer->ReportEnd();
    m_transfer.reset();
    UpdateControls();
    if (IsAnotherTransmitter()) EndDialog(IDCANCEL);  // the program's request to close only stopped the transfer
}

const OfferCommand kOfferLoad(ID_LOAD_CONFIGURATION, [] { UploadDownload(Direction::Load).DoModal(); });
const OfferCommand kOfferSend(ID_SEND_CONFIGURATION, [] { UploadDownload(Direction::Send).DoModal(); });
}  // namespace
