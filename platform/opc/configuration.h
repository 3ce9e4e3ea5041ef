// The configuration database's objects that items refer to, and the address space.
#pragma once
#include "platform/opc/conversion.h"
#include "platform/opc/simulation.h"
#include <map>
#include <memory>

class CDatabase;
class COPCMemoryAS;

class COPCConfiguration {
public:
    COPCConfiguration() = default;
    COPCConfiguration(const COPCConfiguration&) = delete;
    virtual ~COPCConfiguration() = default;

    /// The shared tables first, then the address space.
    HRESULT Load(const CDatabase&);
    const std::shared_ptr<COPCMemoryAS>& GetAddressSpace() const { return m_addressSpace; }

    // By the row's ID; null when there is none.
    std::shared_ptr<const COPCConversionBase> FindConversion(LONG id) const;
    std::shared_ptr<const COPCSimulationSignal> FindSimulationSignal(LONG id) const;

protected:
    /// Saving isn't known: E_NOTIMPL.
    virtual HRESULT DBExchange(const CDatabase&, bool save);
    virtual std::shared_ptr<COPCMemoryAS> CreateAddressSpace() = 0;

private:
    std::map<LONG, std::shared_ptr<const COPCConversionBase>> m_conversions;
    std::map<LONG, std::shared_ptr<const COPCSimulationSignal>> m_signals;
    std::shared_ptr<COPCMemoryAS> m_addressSpace;
};
