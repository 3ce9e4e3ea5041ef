// Over Modbus a logged variable is a register.
#include "catalogue/units.h"
#include "client/device/displays/displays.h"
#include "client/logging/texts.h"
#include "client/logging/variables/protocolgroup.h"

namespace {
// Leaves attaching, refreshing and statistics to the base class and only says which registers hold
// a variable and its unit, and how a unit's code becomes text.
class ModbusGroup : public ProtocolGroup {
public:
    ModbusGroup(QorGroup& group, CDataLoggerDB& database) : ProtocolGroup(group, database) {}

private:
    CString GetItemId(const CString& name) const override { return m_database.GetModbusRegName(name); }
    CString GetUnitsItemId(const VarBase& variable) const override { return variable.unitsRegister; }
    std::optional<CString> NameUnits(const VarBase& variable, int code) override {
        // The code says only that the unit is special, so its name must be read from the
        // transmitter. If that fails, nullopt makes UpdateUnits try again.
        if (code == kSpecialUnit) return ReadText(m_database.GetModbusSpecialUnitsRegName(variable.unitsRegister));
        const CString units = UnitsTextFromCode(variable.unitsRegister, code);
        const bool counts =
            variable.name == LoadString(IDS_INPUT_TOTAL) || variable.name == LoadString(IDS_INPUT_INVENTORY);
        // "kg/s" becomes "kg". Without a slash, find gives npos and substr returns the whole text.
        return counts ? units.substr(0, units.find(L'/')) : units;  // the register may name their flow's unit
    }
};
}  // namespace

std::unique_ptr<ProtocolGroup> CreateModbusGroup(QorGroup& group, CDataLoggerDB& database) {
    return std::make_unique<ModbusGroup>(group, database);
}
