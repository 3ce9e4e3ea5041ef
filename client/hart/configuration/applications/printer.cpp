/*
 * Binds the printer settings on the page to the fields of one read command and sends changes to
 * them through one write command.
 */
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/applications/printer.h"

class HartQorGroupConfigPrinter : public ConfigPrinterGroup {
public:
    HartQorGroupConfigPrinter() {
        using namespace PrinterDialog;
        bind(m_setup["byPrinterTypeCode"], {PrinterType}, through(m_write));
        bind(m_setup["byDataBits"], {DataBits}, through(m_write));
        bind(m_setup["byCharsPerSecond"], {CharsPerSecond}, through(m_write));
        bind(m_setup["byPrinterBufferSize"], {BufferSize}, through(m_write));
        bind(m_setup["byPaperCheckEnable"], {NoPaperCheck}, through(m_write));
        bind(m_setup["byLinesPerPage"], {LinesPerPage}, through(m_write));
        // The start number comes in two halves, each with its own box. Nothing here joins them or
        // carries from the low half into the high one.
        bind(m_setup["wStartNumber_HiWord"], {StartHigh}, through(m_write));
        bind(m_setup["wStartNumber_LoWord"], {StartLow}, through(m_write));
        bind(m_setup["byNumberOfTickets"], {Tickets}, through(m_write));
    }

private:
    C160_ReadPrinterSetup m_setup{*this};
    C161_WritePrinterSetup m_write{*this};
};

static const OfferGroups<HartQorGroupConfigPrinter> offered;
