/*
 * Runs a simulated device behind a terminal on a thread of its own, while the public methods look
 * into the same device from the caller's thread. The thread sleeps until characters arrive,
 * something is due or m_wake is signalled, and lets the conversation go on under the device's
 * lock. The public methods reach the device through that same lock. Plug starts the thread and
 * Unplug ends it; the constructor and destructor of Impl call them, so a new transmitter is
 * already plugged in.
 */
#include "tools/transmitter/transmitter.h"
#include "tools/transmitter/conversation.h"
#include <filesystem>
#include <mutex>
#include <poll.h>
#include <sys/eventfd.h>
#include <thread>
#include <unistd.h>

class Transmitter::Impl {
public:
    explicit Impl(const TransmitterSettings& s) : settings(s), device(s), m_wake(eventfd(0, EFD_CLOEXEC)) { Plug(); }
    ~Impl() {
        // The thread polls m_wake, so it has to be joined before the descriptor is closed.
        Unplug();
        close(m_wake);
    }
    void Plug();
    void Unplug();
    /// The device, locked until the end of the statement.
    struct Locked {
        std::unique_lock<std::mutex> lock;
        simulated::Device& device;
        simulated::Device* operator->() { return &device; }
    };
    Locked Lock() {
        // Whoever waits for the device holds m_turn meanwhile, so a thread that has just let go,
        // as Advance does between batches, queues behind it. On return m_turn is free again and
        // only the device stays locked. Neither mutex is recursive: a thread must not call Lock
        // while it still has a Locked.
        const std::lock_guard next(m_turn);
        return {std::unique_lock(mutex), device};
    }

    const TransmitterSettings settings;
    std::mutex mutex;  // of the device
    simulated::Device device;
    std::string port;

private:
    void Run();
    std::mutex m_turn;  // who gives the device up and takes it again comes after one who waits
    std::unique_ptr<simulated::Conversation> m_line;
    int m_wake;
    std::thread m_thread;
};

void Transmitter::Impl::Plug() {
    if (m_line) return;
    m_line = std::make_unique<simulated::Conversation>(device);
    port = m_line->terminal().name();
    if (!settings.link.empty()) {
        // create_symlink fails on a name that is taken, so an old link goes first. An ordinary
        // file of that name is left alone and makes the next line throw.
        if (is_symlink(std::filesystem::path(settings.link))) std::filesystem::remove(settings.link);
        std::filesystem::create_symlink(port, settings.link);
        port = settings.link;
    }
    // Comes last, as Run uses m_line from its first pass.
    m_thread = std::thread([this] { Run(); });
}
void Transmitter::Impl::Unplug() {
    if (!m_line) return;
    eventfd_write(m_wake, 1);
    m_thread.join();
    eventfd_t ignored;
    // Sets the counter back to 0; otherwise the thread of the next Plug would find m_wake ready
    // and end at once.
    eventfd_read(m_wake, &ignored);
    std::error_code gone;  // or another transmitter's by now
    // An empty link can't be read and gives an empty path, which doesn't match the terminal. The
    // name is needed here, so m_line is reset only afterwards.
    if (std::filesystem::read_symlink(settings.link, gone) == m_line->terminal().name())
        std::filesystem::remove(settings.link, gone);
    m_line.reset();
}

void Transmitter::Impl::Run() {
    using Clock = std::chrono::steady_clock;
    for (;;) {
        pollfd ready[] = {{m_line->terminal().descriptor(), POLLIN, 0}, {m_wake, POLLIN, 0}};
        // A moment already past would give a negative wait, which ppoll rejects. The whole wait
        // goes into the nanoseconds, so NextDue must be less than a second ahead.
        const std::chrono::nanoseconds wait = std::max(m_line->NextDue() - Clock::now(), Clock::duration(0));
        const timespec timeout{0, long(wait.count())};
        ppoll(ready, 2, &timeout, nullptr);
        if (ready[1].revents) return;
        const Bytes heard = m_line->Listen();
        // Taken before the wait for the device, so that a long hold by another thread doesn't make
        // the characters seem to arrive later.
        const auto now = Clock::now();
        const Locked locked = Lock();
        m_line->GoOn(heard, now);
    }
}

Transmitter::Transmitter(TransmitterSettings s) : m_impl(std::make_unique<Impl>(s)) {}
// Defined here because unique_ptr needs the complete Impl to delete it.
Transmitter::~Transmitter() = default;
const std::string& Transmitter::port() const { return m_impl->port; }
void Transmitter::Plug() { m_impl->Plug(); }
void Transmitter::Unplug() { m_impl->Unplug(); }

void Transmitter::Misbehave(Misbehaviour m) { m_impl->Lock()->misbehaviour = m; }
void Transmitter::RefuseWrites(bool refuse) { m_impl->Lock()->refusesWrites = refuse; }
void Transmitter::Tell(std::string_view order) { m_impl->Lock()->Tell(order); }
/// In one go, unless that takes so long that a request would time out.
void Transmitter::Advance(std::chrono::milliseconds by) {
    using simulated::Device;
    const int steps = Device::StepsFor(by);
    for (int done = 0; done < steps;) {
        auto device = m_impl->Lock();
        device->Now();
        const auto until = std::chrono::steady_clock::now() + std::chrono::milliseconds(100);
        // Each batch makes at least one step and ends after about 100 ms; the lock then falls with
        // the end of the pass. The step's length doesn't depend on the batches: 10 s in 20 steps
        // are 0.5 s each.
        do device->Step(Device::Seconds(by) / steps);
        while (++done < steps && std::chrono::steady_clock::now() < until);
    }
}
void Transmitter::Hold(int variable, double value) { m_impl->Lock()->Now().variables.Hold(variable, value); }
double Transmitter::Value(int variable) const { return m_impl->Lock()->Now().variables.Value(variable); }
double Transmitter::Number(std::string_view name) const { return m_impl->Lock()->Now().memory.Number(name); }
std::string Transmitter::Text(std::string_view name) const { return m_impl->Lock()->Now().memory.Text(name); }
void Transmitter::Set(std::string_view name, std::string_view text) { m_impl->Lock()->Now().memory.Set(name, text); }
void Transmitter::Set(std::string_view name, double value) {
    auto device = m_impl->Lock();
    simulated::Memory& memory = device->Now().memory;
    // Both calls are under one lock, so no request is handled between them.
    memory.Force(name);
    memory.Set(name, value);
}
Snapshot Transmitter::snapshot() const {
    auto device = m_impl->Lock();
    const simulated::State& state = device->Now();
    Snapshot all = state.memory.TakeSnapshot();
    // Still under the lock, so the units belong to the same moment as the settings.
    for (const auto& [name, unit] : state.units) all.units[name] = unit();
    return all;
}
void Transmitter::Scramble() { m_impl->Lock()->Now().memory.Scramble(); }

std::vector<ReceivedRequest> Transmitter::requests() const {
    auto device = m_impl->Lock();
    return {device->received.begin(), device->received.end()};
}
std::vector<ReceivedRequest> Transmitter::writes() const {
    // requests locks by itself and returns a copy, so the filtering needs no lock, and taking one
    // here first would block for good.
    std::vector<ReceivedRequest> all = requests();
    std::erase_if(all, [](const ReceivedRequest& r) { return !r.writes; });
    return all;
}
std::vector<std::string> Transmitter::strangeUnits() const { return m_impl->Lock()->Now().strangeUnits; }
void Transmitter::ForgetRequests() { m_impl->Lock()->received.clear(); }
Transmitter::Traffic Transmitter::traffic() const { return m_impl->Lock()->traffic; }
