// A simulated transmitter on a pseudo-terminal. It answers HART, Modbus RTU and Modbus ASCII, whatever is asked.
#pragma once
#include "tools/transmitter/line/misbehaviour.h"
#include <memory>
#include <string>
#include <string_view>

struct TransmitterSettings {
    int type = 36, revision = 50;  ///< device type code; software revision in tenths
    int pollingAddress = 0;        ///< HART
    int slaveAddress = 1;          ///< Modbus
    std::string tag = "FT-101";
    std::uint32_t deviceId = 0x123456;
    bool paced = false;     ///< takes the time that its characters need at the speed of the port
    bool moving = true;     ///< the process varies
    std::string link = {};  ///< a symbolic link to make to the terminal, so that its name stays the same
};

class Transmitter {
public:
    explicit Transmitter(TransmitterSettings = {});  ///< answers when it returns; throws std::system_error
    Transmitter(const Transmitter&) = delete;
    ~Transmitter();
    const std::string& port() const;  ///< the device file to open: the link if there is one

    /// Until told otherwise, or as often as it says.
    void Misbehave(Misbehaviour);
    void Behave() { Misbehave({}); }
    void Unplug();  ///< as if the adapter were pulled out
    void Plug();    ///< on a new terminal; use a link

    /// What it remembers, by register ("sfp40195_MassFlowCutoffForDigitalOutputs") or by field of a HART command
    /// ("sfpPVDampingValue"; for one of several "byCutoffTypeCode=1 sfpLowFlowCutoff"). Texts likewise.
    double Number(std::string_view name) const;
    std::string Text(std::string_view name) const;
    void Set(std::string_view name, double);
    void Set(std::string_view name, std::string_view text);
    /// Holds a process variable (by its code: 0 mass flow, 1 temperature, 3 density) at a value, in its present unit.
    void Hold(int variable, double value);

    struct Traffic {
        int requests = 0, received = 0, sent = 0;  ///< the last two in characters, preambles too
    };
    Traffic traffic() const;  ///< since the start

private:
    class Impl;
    std::unique_ptr<Impl> m_impl;
};
