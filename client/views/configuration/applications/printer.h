/*
 * Numbers the controls of both printer pages, the full one and the one for HART, and names the
 * group they share. The first six numbers, the start number and the ticket count serve both
 * dialogs.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace PrinterDialog {
enum Id : int {
    PrinterType = 1897,
    DataBits = 1896,
    CharsPerSecond = 1296,
    BufferSize = 1297,
    NoPaperCheck = 1938,
    LinesPerPage = 1293,
    StartNumber = 1295,
    Tickets = 2333,
    // 1300 is also StartHigh, and 1299 below is also StartLow. This works because the two pairs
    // stand in separate dialogs; they must not meet in one.
    TransferStart = 1300,
    TransferTickets = 1299,
    TransferType = 1936,
    TransferTypeWithoutPrinter = 1951,
    TransferFormat = 1971,
    AlarmOnTicket = 1940,
    FormFeed = 1937,
    PrintWithFlow = 1950,
    PreHeader = 1932,
    PostFooter = 1934,
    Line1 = 1913,
    Feeds1 = 1285,
    Font1 = 1914,
    Line2 = 1286,
    Feeds2 = 1287,
    Font2 = 1893,
    Line3 = 1916,
    Feeds3 = 1288,
    Font3 = 1918,
    Line4 = 1289,
    Feeds4 = 1290,
    Font4 = 1894,
    Footer = 1291,
    FooterFeeds = 1292,
    FooterFont = 1895,
    Statistics = 1948,
    // The hidden word of what a discrete input prints, and its bits
    Requests = 1298,
    // The position of a bit comes from the table kRequests in the page, not from the order of
    // these numbers.
    ProcessMonitor = 1925,
    BatchTicket = 1926,
    AllConfiguration = 1927,
    AlarmHistory = 1928,
    ActiveAlarms = 1929,
    AuditTrail = 1930,
    PrinterTest = 1953,
    Screen1 = 1944,
    Screen2 = 1946,
    Screen3 = 1945,
    Screen4 = 1949,
    Screen5 = 1947,
    AlarmEvents = 1954,
    // Over HART, hidden: the halves of the start number
    StartHigh = 1300,
    StartLow = 1299,
};
}  // namespace PrinterDialog

inline constexpr KindFacts kConfigPrinterKind{L"CONFIG_PRINTER", Modbus};
using ConfigPrinterGroup =
    GroupOf<kConfigPrinterKind, INothing, class QorGroupConfigPrinter, class HartQorGroupConfigPrinter>;
