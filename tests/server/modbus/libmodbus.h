// A slave that this project didn't write.
#pragma once
#include "server/core/serialport.h"
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <modbus/modbus.h>
#include <string>
#include <thread>
#include <unistd.h>

class LibmodbusSlave {
public:
    // Each of the four tables has this many entries, so addresses from 2000 on are refused.
    static constexpr int kRegisters = 2000;

    explicit LibmodbusSlave(const CString& port) {
        m_line = posix_openpt(O_RDWR | O_NOCTTY);
        grantpt(m_line);
        unlockpt(m_line);
        file = ptsname(m_line);
        // The slave end is held open here because reads from the master end fail while nobody has
        // the other end open. That lets the port under test close and open again while Serve()
        // runs.
        m_keepOpen = open(file.c_str(), O_RDWR | O_NOCTTY);
        SetPortFile(port, file);
        registers = modbus_mapping_new(kRegisters, kRegisters, kRegisters, kRegisters);
        m_context = modbus_new_rtu(file.c_str(), 38400, 'N', 8, 1);
        modbus_set_slave(m_context, 1);
        // The context isn't connected by modbus_connect(); libmodbus reads and writes the master
        // end through the descriptor given here.
        modbus_set_socket(m_context, m_line);
        // Ends modbus_receive() after 20 ms without a request, so that Serve() looks at m_stop
        // again and the join in the destructor can return.
        modbus_set_indication_timeout(m_context, 0, 20000);
        m_thread = std::thread([this] { Serve(); });
    }
    ~LibmodbusSlave() {
        m_stop = true;
        // The thread uses the context, the registers and the descriptors, so they are released
        // only after it has ended.
        m_thread.join();
        modbus_free(m_context);
        modbus_mapping_free(registers);
        close(m_keepOpen);
        close(m_line);
    }
    std::string file;
    modbus_mapping_t* registers;

private:
    void Serve() {
        std::uint8_t query[MODBUS_RTU_MAX_ADU_LENGTH];
        while (!m_stop)
            if (const int n = modbus_receive(m_context, query); n > 0) modbus_reply(m_context, query, n, registers);
    }
    int m_line, m_keepOpen;
    modbus_t* m_context;
    std::atomic<bool> m_stop = false;
    std::thread m_thread;
};
