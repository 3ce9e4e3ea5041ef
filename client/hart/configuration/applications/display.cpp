/*
 * Binds the display settings for two kinds of page. A shared base adds the number of decimals of a
 * selected variable, on transmitters of the later generation only. One group then takes its
 * settings from a single display item, while the other creates a read command for each display
 * slot.
 */
#include "client/device/connection/transmitter.h"
#include "client/hart/configuration/indexedgroup.h"
#include "client/views/configuration/applications/display.h"
#include "shared/qortools/itemnames.h"

using namespace DisplayDialog;

template <class Kind>
class HartDisplayGroup : public IndexedGroup<Kind> {
public:
    // The index of IndexedGroup is a variable code here. If the constructor returned early, no
    // command follows the index, so Select only stores the code and returns 0.
    DWORD SelectDisplayVariable(int code) override { return this->Select(code); }

protected:
    HartDisplayGroup() {
        if (!Session().GetTransmitter()->IsLaterGeneration()) return;
        this->bind(m_precision["byProcessVariableCode"], {PrecisionVariable});
        this->bind(m_precision["byPrecision"], {Decimals}, Kind::through(m_writePrecision));
        this->follow(m_precision);
    }

private:
    C142_ReadDisplayPrecision m_precision{*this};
    C143_WriteDisplayPrecision m_writePrecision{*this};
};

class HartQorGroupConfigDisplay : public HartDisplayGroup<ConfigDisplayGroup> {
public:
    HartQorGroupConfigDisplay() {
        // Bind goes through m_setup.command, so this test must come before the first call to it.
        if (!m_setup) return;
        // Slots count from 0 but the field names from 1, with two digits: slot 0 is bound to
        // byProcVar01 and slot 1 to byProcVar02.
        for (int slot = 0; slot < kSlots; ++slot) Bind(ToUtf8(Format(L"byProcVar%02d", slot + 1)), SlotOf(slot));
        Bind("byEnableTotalizerReset", TotalizerReset);
        Bind("byEnableAutoScroll", AutoScroll);
        Bind("byEnableOfflineMenu", OfflineMenu);
        Bind("byEnableOfflinePassword", UseOfflinePassword);
        Bind("byEnableAlarmMenu", AlarmMenu);
        Bind("byEnableAckAllAlarms", AckAllAlarms);
        Bind("wOfflinePassword", OfflinePassword);
        Bind("byAutoScrollRate", ScrollRate);
        Bind("byEnableTotalizerStartStop", StartStopTotalizers);
        Bind("byBacklightControl", Backlight);
        Bind("byEnableAlarmScreenPassword", UseAlarmPassword);
        Bind("byEnableLEDBlink", LedBlinking);
        Bind("wUpdatePeriod", UpdatePeriod);
        Bind("byLanguageCode", Language);
        if (Session().GetTransmitter()->HasEnhancedCore()) Bind("byBacklightIntensity", BacklightIntensity);
    }

private:
    void Bind(std::string_view field, Id control) {
        bind(m_setup.command->GetField(field), {control}, through(Opc::DisplayWrite));
    }
    const ItemRef m_setup = item(Opc::Display);
};

/// Every slot's command also carries the language; each write takes it from a fresh read of its slot.
class HartQorGroupConfigDisplayPike : public HartDisplayGroup<ConfigDisplayPikeGroup> {
public:
    HartQorGroupConfigDisplayPike() {
        const CString name = QorUtility::GetHartCommandName(GetOpcItemId(Opc::PikeDisplay));
        for (int slot = 0; slot < kPikeSlots; ++slot) {
            std::unique_ptr<HartCommand>& read = m_slots[slot];
            // A nonzero result ends the constructor, and the remaining slots and the language stay
            // unbound. The bind after the loop relies on this, because it uses slot 0 without a
            // test.
            if (CreateHartCommand(name, read)) return;
            read->DefineItems(*this);
            bind(read->GetField("byProcessVariableCode"), {SlotOf(slot)}, through(Opc::PikeDisplayWrite));
            // Each object asks for its own slot number, so the replies of the slots stay apart.
            refresh(*read, {slot});
        }
        bind(m_slots[0]->GetField("byLanguageCode"), {Language}, through(Opc::PikeDisplayWrite));
    }

private:
    // Owned by the group. The commands are created from a name looked up at run time, hence
    // pointers to the base type.
    std::unique_ptr<HartCommand> m_slots[kPikeSlots];
};

static const OfferGroups<HartQorGroupConfigDisplay, HartQorGroupConfigDisplayPike> offered;
