#include "platform/opc/configuration.h"
#include "platform/opc/addressspace.h"
#include "platform/opc/tableloader.h"

namespace {
template <class T>
std::shared_ptr<const T> Find(const std::map<LONG, std::shared_ptr<const T>>& objects, LONG id) {
    const auto found = objects.find(id);
    return found == objects.end() ? nullptr : found->second;
}

// The factories start behind `ID` and pass over `ParentID`, `Name` and `Sequence` unless they need them.

HRESULT Create(COPCRecord& row, LONG, std::shared_ptr<const COPCConversionBase>& object) {
    LONG type = 0, clampMode = 0;
    COPCRange units, instrument, clamp;
    row.Skip(3);
    row.Read(type, units.low, units.high, instrument.low, instrument.high, clampMode, clamp.low, clamp.high);
    const auto conversion = std::make_shared<COPCConversionBase>();
    conversion->SetConversion(type, clampMode);
    HRESULT h = conversion->SetRanges(units, instrument);
    if (SUCCEEDED(h)) h = conversion->SetClampLimits(clamp);
    object = conversion;
    return h;
}

template <class Signal>
std::shared_ptr<const COPCSimulationSignal> Make(double position, double amplitude, double period, double phase,
                                                 double ratio, LONG steps) {
    const auto signal = std::make_shared<Signal>();
    if constexpr (std::derived_from<Signal, COPCLocatedSignal>) {
        signal->position = position;
        signal->amplitude = amplitude;
    }
    if constexpr (std::derived_from<Signal, COPCPeriodicSignal>) {
        signal->period = period;
        signal->phase = phase;
    }
    if constexpr (requires { signal->ratio; }) signal->ratio = ratio;
    if constexpr (requires { signal->steps; }) signal->steps = steps;
    return signal;
}

HRESULT Create(COPCRecord& row, LONG, std::shared_ptr<const COPCSimulationSignal>& object) {
    constexpr decltype(&Make<COPCRandomSignal>) byType[] = {
        Make<COPCReadCountSignal>, Make<COPCWriteCountSignal>, Make<COPCRandomSignal>,   Make<COPCRampSignal>,
        Make<COPCSineSignal>,      Make<COPCSquareSignal>,     Make<COPCTriangleSignal>, Make<COPCStepSignal>};
    DWORD type = 0;
    double position = 0, amplitude = 0, period = 0, phase = 0, ratio = 0;
    LONG steps = 0;
    row.Skip(3);
    row.Read(type, position, amplitude, period, phase, ratio, steps);
    if (type >= std::size(byType)) return E_INVALIDARG;
    object = byType[type](position, amplitude, period, phase, ratio, steps);
    return S_OK;
}

/// The later of two rows with one ID wins.
template <class T>
HRESULT LoadObjects(const CDatabase& database, const wchar_t* table, int columns,
                    std::map<LONG, std::shared_ptr<const T>>& objects) {
    return COPCTableLoader(database).Load(table, columns, [&](COPCRecord& row) {
        LONG id = 0;
        row.Read(id);
        std::shared_ptr<const T> object;
        const HRESULT h = Create(row, id, object);
        if (SUCCEEDED(h) && SUCCEEDED(row.GetStatus())) objects[id] = std::move(object);
        return h;
    });
}
}  // namespace

HRESULT COPCConfiguration::Load(const CDatabase& database) {
    const HRESULT h = DBExchange(database, false);
    if (FAILED(h)) return h;
    m_addressSpace = CreateAddressSpace();
    return m_addressSpace->DBExchange(database, false, *this);
}

HRESULT COPCConfiguration::DBExchange(const CDatabase& database, bool save) {
    if (save) return E_NOTIMPL;
    HRESULT h = LoadObjects(database, L"Conversions", 12, m_conversions);
    if (SUCCEEDED(h)) h = LoadObjects(database, L"SimulationSignals", 11, m_signals);
    return h;
}

std::shared_ptr<const COPCConversionBase> COPCConfiguration::FindConversion(LONG id) const {
    return Find(m_conversions, id);
}
std::shared_ptr<const COPCSimulationSignal> COPCConfiguration::FindSimulationSignal(LONG id) const {
    return Find(m_signals, id);
}
