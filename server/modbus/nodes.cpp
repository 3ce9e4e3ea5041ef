#include "server/modbus/nodes.h"
#include "catalogue/registernumbers.h"
#include "platform/com/opctypes.h"
#include "platform/opc/tableloader.h"
#include "server/core/settings.h"
#include <algorithm>
#include <utility>

namespace {
using A = CDeviceParameters;

BlockLimits Limits(const CDeviceParameters& parameters, int place, WORD most, WORD gap) {
    const auto& a = parameters.GetParameterBlockA();
    return {std::min(WORD(a[place]), most), gap, WORD(a[A::PageSize])};
}
void CollectRegisters(const COPCMemoryBranch& branch, std::map<RegisterClass, std::set<DWORD>>& listed) {
    for (const auto& child : branch.GetChildren())
        if (const auto* folder = dynamic_cast<const COPCMemoryBranch*>(child.get()))
            CollectRegisters(*folder, listed);
        else if (const auto* item = dynamic_cast<const CBusgateDataItem*>(child.get()))
            for (DWORD i = 0; i < item->GetTotalRegisterCount(); ++i)
                listed[item->GetRegisterClass()].insert(item->GetRegisterNumber() + i);
}
}  // namespace

std::vector<CBusgateDevice*> CBusgatePort::GetSlaves() const {
    std::vector<CBusgateDevice*> slaves;
    for (const auto& child : GetChildren())
        if (auto* device = dynamic_cast<CBusgateDevice*>(child.get()); device && !device->IsServerItemSet())
            slaves.push_back(device);
    return slaves;
}

void CBusgateDevice::Forget() {
    m_identityCode = 0;
    std::lock_guard held(m_guard);
    m_borders.clear();
    m_avoidsUnlisted = false;
}

void CBusgateDevice::AddBorders(RegisterClass c, std::initializer_list<DWORD> registers) {
    std::lock_guard held(m_guard);
    m_borders[c].insert(registers);
}

void CBusgateDevice::AvoidUnlistedRegisters() {
    std::lock_guard held(m_guard);
    if (std::exchange(m_avoidsUnlisted, true)) return;
    std::map<RegisterClass, std::set<DWORD>> listed;
    CollectRegisters(*this, listed);
    for (const auto& [c, registers] : listed)
        for (const DWORD reg : registers)
            if (!registers.contains(reg + 1)) m_borders[c].insert(reg + 1);
}

HRESULT CBusgateDevice::GetReadBlockLimits(RegisterClass c, BlockLimits& limits) const {
    static const std::map<RegisterClass, int> kPlaces{{RegisterClass::Coil, A::ReadCoils},
                                                      {RegisterClass::DiscreteInput, A::ReadInputs},
                                                      {RegisterClass::InputRegister, A::ReadInputRegisters},
                                                      {RegisterClass::HoldingRegister, A::ReadHoldingRegisters}};
    const auto place = kPlaces.find(c);
    if (place == kPlaces.end()) return E_INVALIDARG;
    limits = HoldsBits(c) ? Limits(m_parameters, place->second, kMostBitsRead, m_maxMergeBits)
                          : Limits(m_parameters, place->second, kMostWordsRead, m_maxMergeWords);
    std::lock_guard held(m_guard);
    if (const auto borders = m_borders.find(c); borders != m_borders.end()) limits.borders = borders->second;
    return S_OK;
}

HRESULT CBusgateDevice::GetWriteBlockLimits(RegisterClass c, BlockLimits& limits) const {
    if (c == RegisterClass::Coil)
        limits = Limits(m_parameters, A::WriteCoils, kMostBitsWritten, 0);
    else if (c == RegisterClass::HoldingRegister)
        limits = Limits(m_parameters, A::WriteRegisters, kMostWordsWritten, 0);
    else
        return E_INVALIDARG;
    return S_OK;
}

bool CBusgateDataItem::HasNumber(const CString& name) {
    const OpenRegister* open = FindOpenRegister(ToUtf8(name));
    return !open || EnteredFacts(*open).number;
}

void CBusgateDataItem::LoadRecord(COPCRecord& row, COPCConfiguration& configuration) {
    LoadItemColumns(row, configuration);
    LONG table, dataType;
    row.Read(table, m_number, m_format.bitField, m_format.bitOffset, m_format.bitCount, dataType,
             m_format.stringLength);
    const OpenRegister* open = FindOpenRegister(ToUtf8(GetName()));
    if (open) {
        const EnteredRegister entered = EnteredFacts(*open);
        table = entered.table;
        m_number = WORD(entered.number);
        if (entered.bit) m_format = {.bitField = true, .bitOffset = BYTE(*entered.bit), .bitCount = 1};
        if (entered.number >= kFirstSimulatedNumber) RefuseRealPorts();
    }
    m_class = RegisterClass(table);
    DWORD rights = 0;
    switch (m_class) {
        case RegisterClass::Coil:
            rights = OPC_READABLE | OPC_WRITEABLE;
            break;
        case RegisterClass::DiscreteInput:
        case RegisterClass::InputRegister:
            rights = OPC_READABLE;
            break;
        case RegisterClass::HoldingRegister:
            rights = m_format.bitField ? OPC_READABLE : OPC_READABLE | OPC_WRITEABLE;
    }
    SetAccessRights(open && open->use != OpenRegister::Writes ? DWORD(OPC_READABLE) : rights);
    SetDataType(DWORD(dataType));  // an item of an unknown type exists all the same
}

HRESULT CBusgateDataItem::SetDataType(DWORD code) {
    m_format.type = ModbusType(code);
    m_elementCount = m_totalCount = 0;
    const VARTYPE type = TypeOfValue(m_format.type, IsArray());
    if (type == VT_EMPTY) return E_FAIL;
    if (const HRESULT h = SetRawDataType(IsArray() ? VT_ARRAY | type : type); FAILED(h)) return h;
    return ComputeRegisterCount();
}

HRESULT CBusgateDataItem::ComputeRegisterCount() {
    switch (m_class) {
        case RegisterClass::Coil:
        case RegisterClass::DiscreteInput:
            if (m_format.type != ModbusType::Bool) return E_FAIL;
            m_elementCount = 1;
            break;
        case RegisterClass::InputRegister:
        case RegisterClass::HoldingRegister:
            m_elementCount = m_format.RegisterCount();
            break;
        default:
            return E_FAIL;
    }
    const std::int64_t total = IsArray() ? std::int64_t(m_elementCount) * GetArrayElementCount() : m_elementCount;
    if (total < 1 || total > 0xFFFF) return E_FAIL;
    m_totalCount = WORD(total);
    return S_OK;
}
