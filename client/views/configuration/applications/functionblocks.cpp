// The tab "Function Blocks" of a fieldbus transmitter: its analog input blocks, one at a time, and its integrator.
#include "client/views/configuration/applications/functionblocks.h"
#include "client/shell/page/indexpage.h"
#include "client/shell/page/pagerows.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace FunctionBlocksDialog;
const ClientText IDS_CONFIG_FUNCTION_BLOCKS(10085, L"Configuration - Function Blocks");
const ClientText IDS_ONLY_DIRECT(10419, L"Only Direct can written to the transmitter");

constexpr Line kLines[] = {
    Box(2209, L" Analog Input Funtion Blocks"),
    Row({-1, L"AI Block"}, codes(Block, L"AIBlocks")),
    Row({-1, L"Target Mode"}, codes(TargetMode, L"AIMode")),
    Row({-1, L"Actual Mode"}, codes(ActualMode, L"AIMode", Disabled)),
    Row({2228, L"Channel"}, codes(Channel, L"AIChannels")),
    Row({-1, L"XD Scale Units"}, codes(ScaleUnits, L"MassFlowUnit")),
    Row({-1, L"L Type"}, codes(LType, L"AILTypes")),
    EndBox(),
    Box(2210, L"Integrator Function Block"),
    Row({-1, L"Integrator Type"}, codes(IntegratorType, L"FBIntBlkTypes")),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{308, L"Function Blocks", kLines};

constexpr int kDirect = 1;  // of "AILTypes"
// Looks up the channel in "AIChannels" and compares the units table named there with the one asked
// for. A channel that the table does not know gives false for both questions below, so it counts
// neither as unitless nor as fixed.
bool HasUnitsOf(const wchar_t* table, int channel) {
    CString units;
    return Session().Find(L"AIChannels", L"UnitsTableName", channel, units) && units == table;
}
bool HasNoUnit(int channel) { return HasUnitsOf(L"", channel); }
/// Its unit has the channel's own code.
bool HasFixedUnit(int channel) { return HasUnitsOf(L"AIChFixedUnits", channel); }
}  // namespace

class ConfigFunctionBlocks : public PageOf<ConfigFunctionBlocksGroup, IndexPage> {
public:
    // Block is the index: the five controls listed after it show the values of the chosen block.
    // IntegratorType is left out of the list, as it belongs to the integrator and not to an analog
    // input block.
    ConfigFunctionBlocks()
        : PageOf(kDialog, IDS_CONFIG_FUNCTION_BLOCKS, Block, Ids{TargetMode, ActualMode, Channel, ScaleUnits, LType}) {}

protected:
    bool OnPageMessage(MSG& m) override {
        return On(m, this).Selected(LType, &ConfigFunctionBlocks::OnLType) || IndexPage::OnPageMessage(m);
    }
    void UpdateControls() override {
        IndexPage::UpdateControls();
        Lock({Channel}, {ScaleUnits});
        // The unit can be chosen just for a channel that offers a choice. For a fixed unit the box
        // is disabled and Apply writes the code itself.
        EnableIf(!HasNoUnit(CodeOf(Channel)) && !HasFixedUnit(CodeOf(Channel)), {ScaleUnits});
    }
    Applied Apply() override;

private:
    void OnLType() {
        // IsHot limits this to a choice the user has made and not yet applied. Another type read
        // from the transmitter stays on display without a message.
        if (!IsHot({LType}) || CodeOf(LType) == kDirect) return;
        // The choice is withdrawn before the message opens, so it is no longer pending while the
        // box waits for an answer.
        DropEdits({LType});
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_ONLY_DIRECT, {}, MB_ICONEXCLAMATION);
    }
};

// Works in two steps. IndexPage writes the edits; then, if the channel was among them and has a
// fixed unit, that unit is written separately, because its disabled box contributes no edit.
Applied ConfigFunctionBlocks::Apply() {
    // Both are noted before IndexPage::Apply, which can change what is pending and what is shown.
    // -1 stands for a channel that the user left alone.
    const int channel = IsHot({Channel}) ? CodeOf(Channel) : -1, block = CodeOf(Block);
    const Applied applied = IndexPage::Apply();
    // If another block is on display by now, the unit would go to that block instead of the one
    // whose channel was written.
    if (applied != Applied::Written || !HasFixedUnit(channel) || CodeOf(Block) != block) return applied;
    DWORD result = 0;
    {
        // The braces end the token's life before the values are read again and the result is
        // reported.
        const ProcessingToken token = TakeToken(this);
        result = group().WriteItem(group().FindItemByControl(ScaleUnits), VARIANT(channel));
    }
    // Zero is success. Then the values are read again, so that the page shows the unit just
    // written.
    if (result) {
        Combo(Channel).SetHot(true);  // the unit's box is disabled: only the channel can be applied again
        OnControlChanged();
    } else
        result = ReadValues();
    Report(result);
    // A failure in the second step counts for the whole, although the channel itself has been
    // written by then.
    return result ? Applied::Failed : applied;
}

static const OfferScreen<ConfigFunctionBlocks> kOffer("ConfigFunctionBlocks");
