// The tab "Printer": the ticket printer, the tickets' numbers, header and footer. HART reaches only the first two.
#include "client/views/configuration/applications/printer.h"
#include "client/device/kinds/portcodes.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/applications/approval.h"
#include "client/views/configuration/tools/rawvalue.h"
#include "shared/qortools/messagebox.h"
#include <cstdint>
#include <utility>

namespace {
using namespace PrinterDialog;
const ClientText IDS_CONFIG_PRINTER(10064, L"Configuration - Printer");
const ClientText IDS_CLEARS_TRANSFER_LOG(
    10554, L"If the Transfer Start (BOL) number is changed, the transfer log will be cleared.  Click OK to proceed.");

// Both dialogs take in these rows through Use, so a change here reaches the Modbus page and the
// HART page alike.
constexpr Line kPrinter[] = {
    Row({-1, L"Printer Type:"}, codes(PrinterType, L"PrinterTypeCode")),
    Row({-1, L"Data Bits:"}, codes(DataBits, L"PrinterDataBits")),
    Row({-1, L"Chars/Sec:"}, edit(CharsPerSecond)),
    Row({-1, L"Buffer Size:"}, edit(BufferSize)),
    Row({-1, L"Lines/Page:"}, edit(LinesPerPage)),
    Row(check(NoPaperCheck, L"Disable Paper Out Detection")),
};
constexpr Control font(int id) { return codes(id, L"PrinterFontSizeCode", Narrow); }
constexpr Line kLines[] = {
    Use(kPrinter),
    Row({-1, L"Batch Start Number (BOL):"}, edit(StartNumber)),
    Row({-1, L"No. of Batch Tickets:"}, edit(Tickets)),
    Column(),
    Row({1102, L"Transfer Start (BOL):"}, edit(TransferStart)),
    Row({1101, L"No. of Transfer Tickets:"}, edit(TransferTickets)),
    Row({1935, L"Transfer Type:"}, codes(TransferType, L"WMPrintTransferType")),
    Same({}, codes(TransferTypeWithoutPrinter, L"WMPrintTransferType_NoPrinter", Hidden)),
    Row({1970, L"Transfer Format:"}, codes(TransferFormat, L"WMPrintTransferFormat")),
    Row(check(AlarmOnTicket, L"Alarm Occurrence on Transfer Ticket")),
    Row(check(FormFeed, L"Use Form Feed")),
    Row(check(PrintWithFlow, L"Print with Non-Zero Flow")),
    Column(),
    Box(1924, L"Print Request Configuration - Triggered by Discrete Input"),
    Row(check(ProcessMonitor, L"Process Monitor (All Screens)"), check(Screen1, L"Monitor Screen 1")),
    Row(check(BatchTicket, L"Batch Ticket"), check(Screen2, L"Monitor Screen 2")),
    Row(check(AllConfiguration, L"All Configuration Data"), check(Screen3, L"Monitor Screen 3")),
    Row(check(AlarmHistory, L"Alarm History"), check(Screen4, L"Monitor Screen 4")),
    Row(check(ActiveAlarms, L"Active Alarm Log"), check(Screen5, L"Monitor Screen 5")),
    Row(check(AuditTrail, L"Audit Trail Event Log"), check(PrinterTest, L"Printer Test ")),
    Row(check(AlarmEvents, L"Alarm Event Log "), edit(Requests, Hidden)),
    Row(check(Statistics, L"Process Monitor with Statistics (All Screens)")),
    EndBox(),
    Below(),
    Row({-1, L"Line #1:"}, edit(Line1), {-1, L"Line Feeds #1:"}, edit(Feeds1, Narrow), {-1, L"Font Size #1:"},
        font(Font1)),
    Row({-1, L"Line #2:"}, edit(Line2), {-1, L"Line Feeds #2:"}, edit(Feeds2, Narrow), {-1, L"Font Size #2:"},
        font(Font2)),
    Row({1915, L"Line #3:"}, edit(Line3), {1092, L"Line Feeds #3:"}, edit(Feeds3, Narrow), {1917, L"Font Size #3:"},
        font(Font3)),
    Row({1919, L"Line #4:"}, edit(Line4), {1093, L"Line Feeds #4:"}, edit(Feeds4, Narrow), {1920, L"Font Size #4:"},
        font(Font4)),
    Row({-1, L"Footer Line:"}, edit(Footer), {-1, L"Footer Line Feeds:"}, edit(FooterFeeds, Narrow),
        {-1, L"Footer Font Size:"}, font(FooterFont)),
    Column(),
    Row({1931, L"Pre Header:"}, edit(PreHeader)),
    Row({1933, L"Post Footer:"}, edit(PostFooter)),
    kPageButtons,
};
// The transmitter's start number arrives in two halves over HART. The hidden edits StartHigh and
// StartLow hold them, while the user sees and types one number in StartNumber.
constexpr Line kHartLines[] = {
    Use(kPrinter),
    Row({-1, L"Start Number (BOL):"}, edit(StartNumber)),
    Row({-1, L"Number of Tickets:"}, edit(Tickets)),
    Row(edit(StartHigh, Hidden), edit(StartLow, Hidden)),
    kPageButtons,
};
constexpr DialogTemplate kDialog{282, L"Printer", kLines}, kHartDialog{291, L"Printer", kHartLines};

/// -1 for a text that is no number of 32 bits.
std::int64_t ParseStartNumber(const CString& text) {
    const std::int64_t number = ParseWholeNumber(text).value_or(-1);
    // Accepts 0 to 4294967295; 4294967296 or a negative number becomes -1. The 64-bit result is
    // what keeps -1 apart from the largest valid number, which would have the same bits in 32.
    return std::in_range<std::uint32_t>(number) ? number : -1;
}
}  // namespace

// The page with the full set of controls. Its edits go straight to the group's items, apart from
// the request check boxes, which are gathered in one word.
class ConfigPrinter : public PageOf<ConfigPrinterGroup> {
public:
    ConfigPrinter() : PageOf(kDialog, IDS_CONFIG_PRINTER) {}

protected:
    void UpdateControls() override;
    Applied Apply() override;
};

void ConfigPrinter::UpdateControls() {
    // Pairs each check box with its bit in the hidden word Requests. With BatchTicket and Screen1
    // checked, the word is 2 + 128 = 130. Bits 12 to 14 have no box here, and Statistics is not
    // part of the word.
    static constexpr Bit kRequests[] = {
        {ProcessMonitor, 1 << 0}, {BatchTicket, 1 << 1}, {AllConfiguration, 1 << 2}, {AlarmHistory, 1 << 3},
        {ActiveAlarms, 1 << 4},   {AuditTrail, 1 << 5},  {PrinterTest, 1 << 6},      {Screen1, 1 << 7},
        {Screen2, 1 << 8},        {Screen3, 1 << 9},     {Screen4, 1 << 10},         {Screen5, 1 << 11},
        {AlarmEvents, 1 << 15},
    };
    Bits(Requests, kRequests);

    const QorTransmitter& t = Connected();
    const bool isRecent = t.GetSoftwareRevision() >= kTransferRevision, isLater = t.IsLaterGeneration();
    const bool hasCustody = t.Has(Option::CustodyTransfer);
    // A generic printer needs its speed and buffer size spelled out. The data bits are open for
    // every type but Terminal.
    EnableIf(CodeOf(PrinterType) == PrinterKind::Generic, {CharsPerSecond, BufferSize});
    EnableIf(CodeOf(PrinterType) != PrinterKind::Terminal, {DataBits});
    // The two extra texts and the third and fourth header lines exclude each other: the former
    // need a transmitter without custody transfer, the latter one with it.
    EnableIf(isRecent && !hasCustody, RowsOf({PreHeader, PostFooter}));
    EnableIf(hasCustody, RowsOf({Line3, Line4}));
    EnableIf(hasCustody, {AuditTrail});
    EnableIf(isRecent, {Screen1, Screen2, Screen3, Screen4, Screen5});
    EnableIf(isLater, {PrinterTest, AlarmEvents});
    EnableIf(t.GetAttachedCoreDeviceType() == DeviceType::Cobalt, {Statistics});

    EnableIf(AllowsTransfers(t, group()), RowsOf({AlarmOnTicket, FormFeed, PrintWithFlow, TransferTickets, TransferType,
                                                  TransferTypeWithoutPrinter, TransferFormat}));
    // The transfer start number has a stricter condition than the other transfer settings: a later
    // generation and an approval in force.
    EnableIf(isLater && IsApproved(t, group()), RowsOf({TransferStart}));
    ShowIf(!isLater, RowsOf({TransferFormat}));
    // Two lists share one place, and the protocol of the RS-485 port decides which is seen. The
    // port is set elsewhere, so its value comes from the group and not from a control.
    const bool hasPrinter = group().ValueOf("wnc41132_RS485ProtocolSetting") == PortProtocol::Printer;
    ShowIf(hasPrinter, {TransferType});
    ShowIf(!hasPrinter, {TransferTypeWithoutPrinter});
    // Withdraws a choice in the list that is now hidden. Otherwise Apply would still write it,
    // unseen, beside the one on display.
    DropEdits({hasPrinter ? TransferTypeWithoutPrinter : TransferType});
}
// Tidies and confirms the pending edits first and writes them last, so nothing has been sent while
// the question about the transfer log is open.
Applied ConfigPrinter::Apply() {
    // For a changed text, "1B 40" becomes "1B40". std::erase returns how many blanks it took out,
    // so a text without blanks is not proposed again.
    for (const int id : {PreHeader, PostFooter})  // control codes, typed as "1B 40"
        if (CString text = GetDlgItemText(id); IsHot({id}) && std::erase(text, L' ')) Propose(id, text);
    // Cancel withdraws this one edit. The others are still applied below.
    if (IsHot({TransferStart}) &&
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_CLEARS_TRANSFER_LOG, {}, MB_OKCANCEL) != IDOK)
        DropEdits({TransferStart});
    return ApplyChanges();
}

// The smaller page for HART. It shares the group type with the page above, but must translate
// between the one start number on display and the two halves that are written.
class ConfigPrinterHart : public PageOf<ConfigPrinterGroup> {
public:
    // StartNumber is the page's own control; what reaches the transmitter are the two halves tied
    // to it here.
    ConfigPrinterHart() : PageOf(kHartDialog, IDS_CONFIG_PRINTER) { Own({StartNumber}, {StartHigh, StartLow}); }

protected:
    void UpdateControls() override {
        EnableIf(CodeOf(PrinterType) == PrinterKind::Generic, {CharsPerSecond, BufferSize});
        // Runs with every update, so the halves follow the typing and the shown number follows
        // newly read values.
        JoinStartNumber();
    }
    Applied Apply() override {
        // Only a changed start number that does not fit stops the page, and it does so before
        // anything is written. A start number left alone never blocks the other edits.
        if (!IsHot({StartNumber}) || ParseStartNumber(GetDlgItemText(StartNumber)) >= 0) return ApplyChanges();
        Edit(StartNumber).SetFocus();
        Report(QOR_E_NUMBER_DOES_NOT_FIT);
        return Applied::Failed;
    }

private:
    void JoinStartNumber();
};

// Keeps StartNumber and its halves in step in both directions. A valid new number is split into
// proposals for the halves; otherwise the halves lose their proposals and, unless an invalid text
// is waiting for correction, the box shows what the transmitter holds.
void ConfigPrinterHart::JoinStartNumber() {
    // Taken from the group's items and not from the hidden edits, which may already contain a
    // proposal.
    const int high = QorGroup::ValueOf(group().FindItemByControl(StartHigh));
    const int low = QorGroup::ValueOf(group().FindItemByControl(StartLow));
    // Halves 1 and 2 give 65536 + 2 = 65538. The high half is widened before the shift: 40000
    // becomes 2621440000, more than a 32-bit int can hold. If either half is negative, the number
    // counts as unknown.
    const std::int64_t held = high < 0 || low < 0 ? -1 : std::int64_t(high) << 16 | low;
    QorEdit& number = Edit(StartNumber);
    // -1 covers both an untouched box and a text that is no valid number; the check for IsHot
    // further down tells them apart.
    const std::int64_t typed = number.IsHot() ? ParseStartNumber(number.GetWindowText()) : -1;
    // Typing 65538 proposes 1 and 2. A number equal to the held one is no change and falls
    // through, which also takes back proposals from earlier keystrokes.
    if (typed >= 0 && typed != held) {
        Propose(StartHigh, std::to_wstring(typed >> 16));
        return Propose(StartLow, std::to_wstring(typed & 0xFFFF));
    }
    DropEdits({StartHigh, StartLow});
    // An invalid text stays as typed, for the user to correct; Apply refuses it meanwhile.
    if (number.IsHot() && typed < 0) return;
    // From here the box carries no change of its own. It shows the held number, or nothing if a
    // half is unknown, and its stored unchanged state is reset after the new text is in place.
    number.ClearHot(false);
    number.Display(held < 0 ? CString() : std::to_wstring(held));
    number.ResetCoolStateValue();
}

// Two classes for one tab: the window asks for "ConfigPrinter", and the table "Screens" names the
// class for the model.
static const OfferScreen<ConfigPrinter> kOffer("ConfigPrinter");
static const OfferScreen<ConfigPrinterHart> kOfferHart("ConfigPrinterHart");
