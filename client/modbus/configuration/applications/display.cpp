/*
 * Binds two variants of the display page over a common template. DisplayGroup takes the number of
 * variable slots, binds them, and adds precision and language where the transmitter is of a later
 * generation. The concrete classes then bind what is particular to them, reusing the generation
 * flag that the template has already fetched.
 */
#include "client/device/access/busy.h"
#include "client/device/connection/transmitter.h"
#include "client/modbus/monitoring/displayvariables.h"
#include "client/views/configuration/applications/display.h"

using namespace DisplayDialog;

// Members inherited from the template parameter Kind must be reached through this->, or the
// compiler does not look for them there. The concrete classes below have a fixed base and can call
// bind plainly.
template <class Kind>
class DisplayGroup : public Kind {
public:
    DWORD SelectDisplayVariable(int code) override {
        // Selecting a variable means writing its code to the index register, which the constructor
        // binds to PrecisionVariable on later generations.
        return this->WriteItem(this->FindItemByControl(PrecisionVariable), VARIANT(code));
    }

protected:
    explicit DisplayGroup(int slots) {
        // Slot n pairs entry n of kDisplayVariables with control SlotOf(n), so the table needs at
        // least as many entries as the largest count passed in.
        for (int slot = 0; slot < slots; ++slot) this->bind(kDisplayVariables[slot], {SlotOf(slot)});
        if (!m_isLater) return;
        this->bind("wnc41367_ProcessVariableCodeIndex", {PrecisionVariable});
        this->bind("w41368_ProcessVariableDigitsForIndex", {Decimals});
        this->bind("wnc41359_PPILanguageSelectCode", {Language});
    }
    // Declared below the constructor but initialized before its body runs, so the early return
    // above and the derived constructors can both read it. It needs a session with a transmitter
    // when the group is built.
    const bool m_isLater = Session().GetTransmitter()->IsLaterGeneration();
};

class QorGroupConfigDisplay : public DisplayGroup<ConfigDisplayGroup> {
public:
    QorGroupConfigDisplay() : DisplayGroup(kSlots) {
        bind("b00091_EnableDisplayTotalizerStartStop", {StartStopTotalizers});
        bind("b00094_EnableDisplayTotalizerReset", {TotalizerReset});
        bind("b00095_EnableDisplayAutoScroll", {AutoScroll});
        bind("b00096_EnableDisplayOfflineMenu", {OfflineMenu});
        bind("b00097_EnableDisplayOfflinePassword", {UseOfflinePassword});
        bind("b00098_EnableDisplayAlarmMenu", {AlarmMenu});
        bind("b00099_EnableDisplayAckAllAlarms", {AckAllAlarms});
        bind("b00050_DisplayBacklightControl", {Backlight});
        bind("b00235_EnableLDOStatusLEDBlinking", {LedBlinking});
        bind("b00236_EnableLDOAlarmScreenPassword", {UseAlarmPassword});
        bind("w41115_DisplayOfflinePassword", {OfflinePassword});
        bind("w41116_DisplayAutoScrollRate", {ScrollRate});
        bind("w42622_BacklightIntensity", {BacklightIntensity});
        if (m_isLater) bind("w42621_DisplayUpdatePeriod", {UpdatePeriod});
    }
    // Any nonzero argument is written as true. A nonzero write result is returned at once;
    // otherwise the same item is read again and the outcome of that read, passed through
    // AsReadBack, becomes the result.
    DWORD SetBacklight(int on) override {
        ClientSideItem* item = FindItemByControl(Backlight);
        const DWORD result = WriteItem(item, VARIANT(on != 0));
        return result ? result : AsReadBack(ReadItems({&item, 1}));
    }
};

class QorGroupConfigDisplayPike : public DisplayGroup<ConfigDisplayPikeGroup> {
public:
    QorGroupConfigDisplayPike() : DisplayGroup(kPikeSlots) {
        bind("wnc41470_WorldAreaCode");
        // The two generations get different registers and different controls here, so exactly one
        // of Approved and TransferFormat is bound by this constructor.
        if (m_isLater)
            bind("w41369_ProcessVariableIndexCTApproved", {Approved});
        else
            bind("wnc41469_WMTransferTotalDisplayFormat", {TransferFormat});
    }
};

static const OfferGroups<QorGroupConfigDisplay, QorGroupConfigDisplayPike> offered;
