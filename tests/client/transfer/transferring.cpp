/*
 * Plays a transfer from the menu command to the error log. Saving and sending both end in Run,
 * which deletes the old log, replaces the message box function, queues the file and the dialog
 * script, and only then chooses the command. AnswerUsualQuestions replies to the known questions
 * and hands others to the recorder that was installed before. It is a plain function, so the
 * wanted answers reach it through globals; the methods that change them set them back.
 */
#include "tests/client/transfer/transferring.h"
#include "client/device/connection/identity.h"
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/transfer/configfile.h"
#include "client/transfer/text/filestream.h"
#include "client/transfer/texts.h"
#include "client/transfer/uploaddownload.h"
#include "client/views/connect/connect.h"
#include "shared/qortools/messagebox.h"

namespace {
QorUtility::MessageBoxFunction g_recorder;
CString g_logPath, g_question;
bool g_mayWrite = true, g_wantsNotes = true;
/// Whether a log is asked for isn't known beforehand.
int AnswerUsualQuestions(HWND owner, const CString& text, const CString& caption, DWORD type) {
    // The question is kept whichever answer follows, as SendAndDecline returns it.
    if (text.ends_with(L"Do you want to send them?")) return g_question = text, g_mayWrite ? IDYES : IDNO;
    const bool isOffered = g_wantsNotes && text == LoadString(IDS_OFFER_NOTES);
    if (isOffered) return ExpectFile(g_logPath), IDYES;
    if (text != LoadString(IDS_GENERATING_ERROR_LOG)) return g_recorder(owner, text, caption, type);
    // The first file dialog gets no path, as if cancelled, and the second gets the log's: after a
    // cancelled choice the user has to be asked again.
    ExpectFile({});  // Cancel doesn't count
    ExpectFile(g_logPath);
    return IDOK;
}
}  // namespace

Transferring::Transferring() {
    // The pause scale outlives this object, so the destructor sets it back to 1.
    SetPauseScale(0);
    g_logPath = files.Path("log");
}
Transferring::~Transferring() { SetPauseScale(1); }

void Transferring::ConnectOver(bool hart, TransmitterSettings settings) {
    ConnectTo(std::move(settings), hart ? HartRs485 : ModbusRtu);
}
void Transferring::ChangeOverTo(bool hart) {
    Choose(ID_DISCONNECT);
    Choose(ID_CONNECT);
    See().click(hart ? ConnectDialog::HartRs485Button : ConnectDialog::ModbusRtuButton);
    See().type(ConnectDialog::Address, hart ? L"0" : L"1");
    See().click(ConnectDialog::Connect);
    // A failed ASSERT_TRUE leaves only this method; a caller that can't go on unconnected has to
    // check for the failure itself.
    ASSERT_TRUE(app.GetTransmitter());
}

Transferring::Lines Transferring::Run(int command, const std::string& name, TransferOptions boxes, During during) {
    using namespace TransferDialog;
    // A log left by an earlier run would be taken for this one's if no new log is written.
    std::filesystem::remove(ToUtf8(g_logPath));
    g_recorder = QorUtility::SetMessageBoxFunction(AnswerUsualQuestions);
    ExpectFile(files.Path(name));
    // The script is only queued here and runs while Choose shows the dialog, so lastRun and
    // lastCount are filled by the time Choose returns.
    ExpectDialog([&](CWnd& dialog) {
        Screen screen{dialog};
        // A wanted box that is disabled is passed over without a failure.
        for (auto [box, tick] : {std::pair(IncludeAddress, boxes.address), std::pair(IncludeTrim, boxes.trim),
                                 std::pair(IncludeZeroOffset, boxes.zeroOffset)})
            if (tick && screen.enabled(box)) screen.click(box);
        const auto start = std::chrono::steady_clock::now();
        const Transmitter::Traffic before = transmitter->traffic();
        SendMessage(dialog.GetSafeHwnd(), WM_COMMAND, IDOK);  // a click would wait for a lull in the progress
        if (during) during(screen);
        EXPECT_TRUE(Wait([&] { return screen.enabled(IDOK); }, 200));
        // The counters run on from one transfer to the next, hence the difference: 130 requests
        // after and 120 before make 10.
        const Transmitter::Traffic after = transmitter->traffic();
        lastRun = {std::chrono::steady_clock::now() - start, after.requests - before.requests,
                   after.received + after.sent - before.received - before.sent};
        if (IsAnotherTransmitter()) return;  // it has to close by itself
        lastCount = screen.text(ItemCount);
        screen.click(IDCANCEL);
    });
    Choose(command);
    QorUtility::SetMessageBoxFunction(g_recorder);
    Lines log;
    // A missing log isn't a failure; the answer is then empty.
    CFileStream file;
    if (file.Open(g_logPath, CFile::modeRead))
        for (CString line; file.ReadString(line);) log.push_back(ToUtf8(line));
    return log;
}
Transferring::Lines Transferring::Save(const std::string& name, During during) {
    return Run(ID_LOAD_CONFIGURATION, name, {}, during);
}
Transferring::Lines Transferring::Send(const std::string& name, TransferOptions boxes, During during) {
    return Run(ID_SEND_CONFIGURATION, name, boxes, during);
}
Transferring::Lines Transferring::SendWithoutNotes(const std::string& name) {
    g_wantsNotes = false;
    const Lines log = Send(name);
    g_wantsNotes = true;
    return log;
}
CString Transferring::SendAndDecline(const std::string& name) {
    g_mayWrite = false;
    Send(name);
    g_mayWrite = true;
    return g_question;
}
Transferring::Lines Transferring::SendLines(const std::string& lines, TransferOptions boxes) {
    files.Put("lines", ToUtf8(BuildDeviceHeader(*app.GetTransmitter())) + "\n" + lines);
    return Send("lines", boxes);
}

Transferring::Settings Transferring::SettingsIn(const std::string& name) const {
    ConfigFile file;
    EXPECT_TRUE(file.Read(files.Path(name)));
    Settings settings;
    // Lines that can't be split into name and value are passed over, and of two lines with one
    // name the later wins.
    for (const CString& line : file.GetLines())
        if (const auto item = SplitItemLine(line)) settings[ToUtf8(item->name)] = ToUtf8(item->value);
    return settings;
}
