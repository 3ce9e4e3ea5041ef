// A simulated transmitter on a pseudo-terminal. It answers HART, Modbus RTU and Modbus ASCII, whatever is asked.
#pragma once
#include "tools/transmitter/line/misbehaviour.h"
#include "tools/transmitter/state/snapshot.h"
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct TransmitterSettings {
    int type = 36, revision = 50;  ///< device type code; software revision in tenths
    int pollingAddress = 0;        ///< HART
    int slaveAddress = 1;          ///< Modbus
    std::string tag = "FT-101";
    std::uint32_t deviceId = 0x123456;
    bool paced = false;                    ///< takes the time that its characters need at the speed of the port
    bool moving = true;                    ///< the process varies
    std::string link = {};                 ///< a symbolic link to make to the terminal, so that its name stays the same
    bool clockRuns = true;                 ///< else time passes only by `Advance`
    std::vector<std::string> orders = {};  ///< told before the first request
};

struct ReceivedRequest {
    bool hart = false;
    int command = 0;           ///< HART command or Modbus function
    int first = 0, count = 0;  ///< of Modbus; numbered as in the registers' names: 40195, coil 5
    bool writes = false;       ///< or acts
    std::vector<std::uint8_t> data = {};
    std::chrono::steady_clock::time_point begun = std::chrono::steady_clock::now();
    int characters = 0;      ///< on the line, with its answer's
    bool isRefused = false;  ///< nothing of it was done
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
    /// As if write-protected: HART code 7, Modbus exception 4. Index registers are still taken.
    void RefuseWrites(bool refuse = true);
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
    double Value(int variable) const;
    /// An order to one of its behaviours, such as "alarm 3" (`transmitter --help` lists them). Throws
    /// std::invalid_argument if none knows it.
    void Tell(std::string_view order);
    void Advance(std::chrono::milliseconds);  ///< pushes its clock

    Snapshot snapshot() const;
    SettingChanges ChangesSince(const Snapshot& before) const { return Difference(before, snapshot()); }
    /// Gives every setting another valid value, but for its identity, its options and what the line depends on.
    void Scramble();

    std::vector<ReceivedRequest> requests() const;  ///< those meant for it, answered or not
    std::vector<ReceivedRequest> writes() const;    ///< those of them that write or act
    void ForgetRequests();
    /// Of HART requests whose value is in another unit than the present one: "byStaticTempUnitsCode 33, not 32".
    std::vector<std::string> strangeUnits() const;
    struct Traffic {
        int requests = 0, received = 0, sent = 0;  ///< the last two in characters, preambles too
        int heard = 0;                             ///< on a paced line: requests, also garbled ones
    };
    Traffic traffic() const;  ///< since the start

private:
    class Impl;
    std::unique_ptr<Impl> m_impl;
};
