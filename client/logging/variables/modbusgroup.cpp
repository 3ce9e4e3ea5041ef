// Over Modbus a logged variable is a register.
#include "client/device/displays/displays.h"
#include "client/logging/texts.h"
#include "client/logging/variables/protocolgroup.h"

namespace {
class ModbusGroup : public ProtocolGroup {
public:
    ModbusGroup(QorGroup& group, CDataLoggerDB& database) : ProtocolGroup(group, database) {}

private:
    CString GetItemId(const CString& name) const override { return m_database.GetModbusRegName(name); }
    std::optional<CString> ReadUnits(const VarBase& variable, const CString& unitsRegister) override {
        const std::optional<int> code = ReadCode(unitsRegister);
        if (!code) return {};
        if (code == kSpecialUnit) return ReadText(m_database.GetModbusSpecialUnitsRegName(unitsRegister));
        const CString units = UnitsTextFromCode(unitsRegister, *code);
        const bool counts =
            variable.name == LoadString(IDS_INPUT_TOTAL) || variable.name == LoadString(IDS_INPUT_INVENTORY);
        return counts ? units.substr(0, units.find(L'/')) : units;  // the register may name their flow's unit
    }
};
}  // namespace

std::unique_ptr<ProtocolGroup> CreateModbusGroup(QorGroup& group, CDataLoggerDB& database) {
    return std::make_unique<ModbusGroup>(group, database);
}
