// "Read Discrete Input" and "Read Freq Input": what arrives at the transmitter's inputs.
#include "client/shell/screen/act.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/shell/screen/winformview.h"
#include "client/views/calibration/outputs/outputs.h"
#include "client/views/calibration/rows.h"

namespace {
using namespace InputDialog;
const ClientText IDS_READ_DISCRETE_INPUT(L"Read Discrete Input");
const ClientText IDS_READ_FREQUENCY_INPUT(L"Read Frequency Input");

constexpr Line kSwitch = Paragraph(-1, L"Switch what is wired to an input, and see that its state follows.");
// A single input has a control number of its own, Input; the dialog with two uses Input1 and
// Input2.
constexpr Line kOne[] = {kSwitch, Row({-1, L"Discrete Input 1"}, Value(Input))};
constexpr Line kTwo[] = {kSwitch, Row({-1, L"Discrete Input 1"}, Value(Input1)),
                         Row({-1, L"Discrete Input 2"}, Value(Input2))};
// The total and the inventory stand in separate rows, but the button concerns the total alone:
// OnReset reads no other row anew.
constexpr Line kFrequency[] = {
    Paragraph(-1, L"Send a known frequency to the input, and compare."),
    Row({1890, L"Measured Frequency"}, Value(Frequency), {-1, L"Hz"}),
    Measured({1891, L"Measured Flowrate"}, Flow, FlowUnit),
    Measured({1892, L"Measured Total"}, Total, TotalUnit),
    Measured({-1, L"Measured Inventory"}, Inventory, InventoryUnit),
    Buttons(button(ResetTotal, L"Reset Total")),
};
constexpr DialogTemplate kOneDialog{1925, L"", kOne}, kTwoDialog{1926, L"", kTwo},
    kFrequencyDialog{1927, L"", kFrequency};

// The title serves as the context too. There is no FixedOutput here, since these screens hold
// nothing that would have to be released on closing.
struct InputView : WinFormView {
    InputView(const DialogTemplate& t, DWORD titleId, ScreenGroup<> group)
        : WinFormView(t, titleId, titleId, true, std::move(group)) {}
};
struct ReadDI : PageOf<ReadDiGroup, InputView> {
    ReadDI() : PageOf(kOneDialog, IDS_READ_DISCRETE_INPUT) {}
};
struct ReadDIPike : PageOf<ReadDiPikeGroup, InputView> {
    ReadDIPike() : PageOf(kTwoDialog, IDS_READ_DISCRETE_INPUT) {}
};
// The one input screen that also sends something. Its group therefore has an interface with a
// command, where the discrete ones get by with INothing.
class ReadFIPike : public PageOf<ReadFiPikeGroup, InputView> {
public:
    ReadFIPike() : PageOf(kFrequencyDialog, IDS_READ_FREQUENCY_INPUT) {}
    bool OnMessage(MSG& m) override {
        return On(m, this).Clicked(ResetTotal, &ReadFIPike::OnReset) || PageOf::OnMessage(m);
    }

private:
    // The total is read anew whatever the result, because a reset that got no confirmation may
    // still have taken place. This comes before the messages, so that the old total isn't left
    // standing as current behind them. Report gets the results that TellIfUnconfirmed doesn't
    // take, so no result is told twice.
    void OnReset() {
        const DWORD result = Act(*this, [this] { return group().ResetFrequencyInputTotal(); });
        ReadAnew({Total});
        if (!TellIfUnconfirmed(GetSafeHwnd(), result)) Report(result);
    }
};

const OfferScreen<ReadDI> kOffer("ReadDI");
const OfferScreen<ReadDIPike> kOfferPike("ReadDIPike");
const OfferScreen<ReadFIPike> kOfferFrequency("ReadFIPike");
}  // namespace
