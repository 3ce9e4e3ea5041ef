/*
 * Binds the printer page: port behaviour, ticket numbering, transfer tickets, and the text of four
 * header lines and a footer. It consists of bindings alone, and the group has no methods of its
 * own beyond the constructor. Two further registers are bound without controls at the end.
 */
#include "client/device/displays/numberdisplays.h"
#include "client/views/configuration/applications/printer.h"

class QorGroupConfigPrinter : public ConfigPrinterGroup {
public:
    QorGroupConfigPrinter() {
        using namespace PrinterDialog;
        bind("wnc41441_PrinterTypeCode", {PrinterType});
        bind("w41438_NumberOfDataBits", {DataBits});
        bind("w41445_PrinterCharsPerSecond", {CharsPerSecond});
        bind("w41446_PrinterBufferSize", {BufferSize});
        bind("wnc41444_DisablePaperOutDetection", {NoPaperCheck});
        bind("w41436_LinesPerPage", {LinesPerPage});
        // A 32-bit number lies in two 16-bit registers with its words exchanged. For example,
        // swapping the halves of 0x86A00001 gives 0x000186A0, which is 100000.
        bind("dw41439_StartNumberBOL", {StartNumber}, ShowWordSwappedLong{});
        bind("w41437_NumberOfTickets", {Tickets});
        bind("dw41513_WM_BOL_StartNumber", {TransferStart}, ShowWordSwappedLong{});
        bind("w41468_WMNumberOfTransferTickets", {TransferTickets});
        // One item serves two controls, so both present the same flags and neither has a register
        // to itself.
        bind("wbf41443_WMDIPrintRequestConfigFlags", {TransferType, TransferTypeWithoutPrinter});
        bind("wnc41469_WMTransferTotalDisplayFormat", {TransferFormat});
        bind("b00239_PrintAlarmOccurred", {AlarmOnTicket});
        bind("b00238_EnablePrinterFormFeed", {FormFeed});
        bind("wnc41467_WMPrintConditionCode", {PrintWithFlow});
        // Sixteen characters fill eight registers, 41521 to 41528, so the footer string follows
        // directly at 41529.
        bind("str41521_PrinterPreHeaderCtrlString_Str16", {PreHeader});
        bind("str41529_PrinterPostFooterCtrlString_Str16", {PostFooter});
        bind("str41371_HeaderLine1_Str22", {Line1});
        bind("w41382_HeaderLine1LineFeeds", {Feeds1});
        bind("wnc41383_HeaderLine1FontSizeCode", {Font1});
        bind("str41384_HeaderLine2_Str22", {Line2});
        bind("w41395_HeaderLine2LineFeeds", {Feeds2});
        bind("wnc41396_HeaderLine2FontSizeCode", {Font2});
        bind("str41397_HeaderLine3_Str22", {Line3});
        bind("w41408_HeaderLine3LineFeeds", {Feeds3});
        bind("wnc41409_HeaderLine3FontSizeCode", {Font3});
        bind("str41410_HeaderLine4_Str22", {Line4});
        bind("w41421_HeaderLine4LineFeeds", {Feeds4});
        bind("wnc41422_HeaderLine4FontSizeCode", {Font4});
        bind("str41423_Footer_Str22", {Footer});
        bind("w41434_FooterLineFeeds", {FooterFeeds});
        bind("wnc41435_FooterFontSizeCode", {FooterFont});
        bind("wbf41442_DIPrintRequestConfigFlags", {Requests});
        bind("wnc41520_ProcessMonitorFormatCode", {Statistics});
        bind("wnc41470_WorldAreaCode");
        // QorGroupConfigComm does the reverse: it gives this register a control and binds the
        // printer type without one.
        bind("wnc41132_RS485ProtocolSetting");
    }
};

static const OfferGroups<QorGroupConfigPrinter> offered;
