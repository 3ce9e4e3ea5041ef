// What the scanners of both engines have in common: a serial line for each port, a state for each transmitter.
#pragma once
#include "platform/opc/addressspace.h"
#include "platform/opc/scanner.h"
#include "server/core/devicestate.h"
#include <map>

/// SerialIO derives from CSerialPort. What is found stays usable while it is held, also when communication stops.
template <class Port, class Device, class SerialIO>
class CSerialScanner : public COPCScanner {
public:
    /// Null when communication isn't running.
    std::shared_ptr<SerialIO> FindSerialIO(const Port& port) const { return Find(m_ports, port); }
    std::shared_ptr<CDeviceState> FindDeviceState(const Device& device) const { return Find(m_devices, device); }
    /// Who was silent so far may answer: after a change of the port's settings, or when somebody has found it. A client
    /// that can't wait until a suspension is over writes the address once more, which changes nothing else.
    void Resume(const Port& port) const {
        for (const auto& child : port.GetChildren())
            if (const auto* device = dynamic_cast<const Device*>(child.get()))
                if (const auto state = FindDeviceState(*device)) state->Resume();
    }

protected:
    HRESULT StartCommunication() override {
        for (const auto& child : GetAddressSpace()->GetRoot().GetChildren()) {
            auto* port = dynamic_cast<Port*>(child.get());
            if (!port) continue;
            Enter(m_ports, *port, CreateSerialIO(*port));
            std::shared_ptr<CDeviceState> shared;
            for (const auto& grandchild : port->GetChildren()) {
                auto* device = dynamic_cast<Device*>(grandchild.get());
                if (!device) continue;
                const bool shares = Port::hasOneTransmitter && device->GetSuspendPeriod() != 0;
                const auto state = shares && shared ? shared : CreateDeviceState(*device);
                if (shares) shared = state;
                Enter(m_devices, *device, state);
            }
        }
        return S_OK;
    }
    HRESULT StopCommunication() override {
        Map<SerialIO> ports;
        {
            std::lock_guard held(m_guard);
            ports.swap(m_ports);
        }
        HRESULT result = S_OK;
        for (auto& [node, serial] : ports) {
            serial->EndReads();
            serial->Lock();  // a write under way ends first
            if (FAILED(serial->Close())) result = S_FALSE;
            serial->Unlock();
        }
        return result;
    }

private:
    static std::shared_ptr<SerialIO> CreateSerialIO(const Port& port) {
        auto serial = std::make_shared<SerialIO>();
        serial->Connect(port, port.GetPortName());  // one that doesn't open now can be connected later
        return serial;
    }
    static std::shared_ptr<CDeviceState> CreateDeviceState(const Device& device) {
        return std::make_shared<CDeviceState>(device.GetTimeoutsToSuspend(), device.GetSuspendPeriod());
    }

    template <class T>
    using Map = std::map<const COPCMemoryNode*, std::shared_ptr<T>>;
    template <class T>
    void Enter(Map<T>& map, const COPCMemoryNode& node, std::shared_ptr<T> value) {
        std::lock_guard held(m_guard);
        map[&node] = std::move(value);
    }
    template <class T>
    std::shared_ptr<T> Find(const Map<T>& map, const COPCMemoryNode& node) const {
        std::lock_guard held(m_guard);
        const auto it = map.find(&node);
        return it != map.end() ? it->second : nullptr;
    }
    mutable std::mutex m_guard;
    Map<SerialIO> m_ports;
    Map<CDeviceState> m_devices;
};
