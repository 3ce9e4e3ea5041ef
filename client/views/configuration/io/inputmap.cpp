// The tab "Discrete Input Mapping": for each action of the transmitter, the input that sets it off.
#include "client/views/configuration/io/inputmap.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace InputMapDialog;
const ClientText IDS_CONFIG_INPUT_MAP(10063, L"Configuration - Discrete Input Mapping");
const ClientText IDS_DOWNLOADING(
    10412, L"Downloading data from the transmitter....This process may require up to 60 seconds before it completes.");
const ClientText IDS_PRINT_TRANSFER_SCREEN(10534, L"Print Transfer Screen");
const ClientText IDS_RESET_TRANSFER_SCREEN(10535, L"Reset Transfer Screen");

// The label's id is derived as one below the box's: StartZero is 1908, so its label becomes 1907.
// A row whose label breaks this pattern, such as the gas volume total with box 2353 and label
// 2354, has to be written out with Row.
constexpr Line Action(Id box, const wchar_t* name) { return Row({box - 1, name}, codes(box, L"DiscreteInputCode")); }
// Both dialogs take these rows in, which is why the base page can set rules for the totals by id
// without knowing which dialog it runs in.
constexpr Line kTotals[] = {
    Action(StartZero, L"Start Sensor Zero"),
    Action(ResetMass, L"Reset Mass Total"),
    Action(ResetVolume, L"Reset Volume Total"),
    Action(ResetApiVolume, L"Reset API Ref Vol Total"),
    Action(ResetEdVolume, L"Reset ED Ref Vol Total"),
    Action(ResetEdNetMass, L"Reset ED Net Mass Total"),
    Action(ResetEdNetVolume, L"Reset ED Net Vol Total"),
    Action(NextEdCurve, L"Increment Current ED Curve"),
    Action(ResetAll, L"Reset All Totals"),
    Action(StartStopTotals, L"Start/Stop All Totalization"),
    Row({2354, L"Reset Gas Std Volume Total"}, codes(ResetGasVolume, L"DiscreteInputCode")),
};
constexpr Line kPolarity1 = Row({1890, L"DI1 Polarity"}, codes(Polarity1, L"DIPolarityType"));
constexpr Line kAll[] = {
    Use(kTotals),
    kPolarity1,
    Column(),
    Action(EndBatch, L"End Discrete Batch"),
    Action(InhibitBatch, L"Inhibit Discrete Batch"),
    Action(InhibitBatchTotalizer, L"Inhibit Discrete Batch Totalizer"),
    Action(InhibitBatchFlow, L"Inhibit Discrete Batch Flow"),
    Action(ResetBatch, L"Reset Discrete Batch"),
    Action(ResumeBatch, L"Resume Discrete Batch"),
    Action(StartBatch, L"Start Discrete Batch"),
    Action(StopBatch, L"Stop Discrete Batch"),
    Action(NextPreset, L"Increment Current Batch Preset"),
    Action(PrintScreen, L"Print Screen"),
    Row({TransferLabel, L"Print Transfer Screen"}, codes(Transfer, L"DICodePrintTransfer")),
    Row({1891, L"DI2 Polarity"}, codes(Polarity2, L"DIPolarityType")),
    kPageButtons,
};
// The polarity row gets a box of its own here, so that frame and row can be hidden together when
// the transmitter has no such item.
constexpr Line kFjorda[] = {Use(kTotals), Column(), Box(PolarityBox, L"Polarity"), kPolarity1, EndBox(), kPageButtons};
constexpr DialogTemplate kDialog{281, L"Discrete Input Mapping", kAll},
    kFjordaDialog{317, L"Discrete Input Mapping", kFjorda};
}  // namespace

class InputMapPage : public ConfigPage {
protected:
    InputMapPage(const DialogTemplate& t, ScreenGroup<> group) : ConfigPage(t, IDS_CONFIG_INPUT_MAP, std::move(group)) {
        m_areSettingsUnrelated = true;
    }
    // The choice depends on the session's speed: at 2400 baud or below the user is told to expect
    // up to 60 seconds, while at 4800 the ordinary text of ConfigPage stays.
    CString GetReadingText() const override {
        return Session().baudRate <= 2400 ? LoadString(IDS_DOWNLOADING) : ConfigPage::GetReadingText();
    }
    // Rules for the totals that both dialogs share; the derived pages call this first and then add
    // their own. GSV decides between the two volume totals: with the option the gas row's
    // condition holds, without it the plain volume row's.
    void UpdateControls() override {
        const QorTransmitter& t = Connected();
        EnableIf(t.Has(Option::API), RowsOf({ResetApiVolume}));
        EnableIf(t.Has(Option::EnhancedDensity),
                 RowsOf({ResetEdVolume, ResetEdNetMass, ResetEdNetVolume, NextEdCurve}));
        EnableIf(!t.Has(Option::GSV), RowsOf({ResetVolume}));
        EnableIf(t.Has(Option::GSV), RowsOf({ResetGasVolume}));
    }
};

struct ConfigDIMap : PageOf<ConfigDIMapGroup, InputMapPage> {
    ConfigDIMap() : PageOf(kDialog) {}
    void UpdateControls() override {
        // The area code that the transfer row requires, compared with the value of
        // wnc41470_WorldAreaCode.
        constexpr int kOiml = 1;
        const QorTransmitter& t = Connected();
        // Asked once and used twice below, so that the print row and the wording of the transfer
        // row cannot disagree.
        const bool prints = group().IsPrinterProtocolSelected();
        PageOf::UpdateControls();
        EnableIf(!t.Has(Option::FrequencyInputOnly), RowsOf({StartZero, ResetMass, ResetVolume, ResetGasVolume}));
        EnableIf(t.Has(Option::DiscreteBatcher),
                 RowsOf({EndBatch, InhibitBatch, InhibitBatchTotalizer, InhibitBatchFlow, ResetBatch, ResumeBatch,
                         StartBatch, StopBatch, NextPreset}));
        // This action has a condition besides the batcher option: its item has to exist in the
        // group, so a batcher without the item fails here.
        EnableIf(HasItem(InhibitBatchFlow), RowsOf({InhibitBatchFlow}));
        EnableIf(prints, RowsOf({PrintScreen}));
        // One row serves two actions. With a printer protocol selected the label reads as printing
        // the transfer screen, otherwise as resetting it, so the text in the template is just a
        // starting value.
        SetDlgItemText(TransferLabel, LoadString(prints ? IDS_PRINT_TRANSFER_SCREEN : IDS_RESET_TRANSFER_SCREEN));
        // All three conditions have to hold: the custody transfer option, area code 1 and an item
        // behind the box. Testing the option first spares the other two lookups when it is absent.
        EnableIf(
            t.Has(Option::CustodyTransfer) && group().ValueOf("wnc41470_WorldAreaCode") == kOiml && HasItem(Transfer),
            RowsOf({Transfer}));
    }
};

struct ConfigDIMapFjorda : PageOf<ConfigDIMapFjordaGroup, InputMapPage> {
    ConfigDIMapFjorda() : PageOf(kFjordaDialog) {}
    void UpdateControls() override {
        PageOf::UpdateControls();
        // Frame and row follow the same condition, as an empty polarity box would otherwise
        // remain.
        ShowIf(HasItem(Polarity1), RowsOf({PolarityBox, Polarity1}));
        // A polarity means something once an input is assigned to an action, so the group is asked
        // for that on each update.
        EnableIf(group().IsDiscreteInputAssigned(), RowsOf({Polarity1}));
    }
};

static const OfferScreen<ConfigDIMap> kOffer("ConfigDIMap");
static const OfferScreen<ConfigDIMapFjorda> kOfferFjorda("ConfigDIMapFjorda");
