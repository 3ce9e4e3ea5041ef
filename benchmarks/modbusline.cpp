// A request of 20 registers by our master and by libmodbus's, taking turns on one pseudo-terminal with one slave.
#include "server/modbus/serialio.h"
#include "tests/server/modbus/libmodbus.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

namespace {
// Each master sends 20 * 250 = 5000 requests, in alternating blocks, so that a slow spell of the
// machine falls on both.
constexpr int kRounds = 20, kRequests = 250;
constexpr WORD kRegisters = 20;

// Appends the microseconds of 250 requests. A failed one is reported, but its time stays in the
// list.
template <class F>
void Time(std::vector<double>& times, F request) {
    for (int i = 0; i < kRequests; ++i) {
        const auto start = std::chrono::steady_clock::now();
        if (!request()) std::puts("a request failed");
        times.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
    }
}
// Sorts just as far as needed and leaves the vector reordered. Of 5000 times it returns the 2501st
// smallest. The vector mustn't be empty.
double Median(std::vector<double>& times) {
    std::nth_element(times.begin(), times.begin() + long(times.size() / 2), times.end());
    return times[times.size() / 2];
}
}  // namespace

int main() {
    LibmodbusSlave slave(L"COM1");
    std::vector<double> ours, theirs;
    for (int round = 0; round < kRounds; ++round) {
        {
            // The block around it destroys our port before libmodbus opens the same terminal.
            CBusgateSerialIO serial;
            serial.Open(L"COM1");
            ExchangeTimes times = ExchangeTimes::Of(38400, 500, 500);
            times.pause = 0;
            CBusgateRangeQuery query({false, RegisterClass::HoldingRegister, 1, kRegisters});
            // Packing the request and unpacking the words are timed too. Success takes both a good
            // return value and an answered exchange.
            Time(ours, [&] {
                query.PackRead(1);
                CBusgateRangeResponse response(query, {});
                serial.Transact(query, times, response);
                WORD words[kRegisters];
                return response.GetRegisters(1, words, false) == S_OK && response.GetResultCode() == kAnswered;
            });
        }
        // A new context in each round, made and connected outside the timed part, as our port is.
        modbus_t* master = modbus_new_rtu(slave.file.c_str(), 38400, 'N', 8, 1);
        modbus_set_slave(master, 1);
        modbus_connect(master);
        std::uint16_t words[kRegisters];
        Time(theirs, [&] { return modbus_read_registers(master, 0, kRegisters, words) == kRegisters; });
        modbus_close(master);
        // Freeing a context doesn't close its connection, so modbus_close has to come first.
        modbus_free(master);
    }
    // A ratio below 1 means that our master is the faster one.
    const double a = Median(ours), b = Median(theirs);
    std::printf("median of a request: ours %.1f us, libmodbus %.1f us, ratio %.2f\n", a, b, a / b);
}
