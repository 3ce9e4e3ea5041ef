// What travels from thread to thread during a run, and the queue that it travels in.
#pragma once
#include "platform/base/text.h"
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <optional>
#include <variant>
#include <vector>

/// Numbers as the user writes them; empty where there is none.
struct LogVeriableData {
    CString name, units, lastValue = {}, average = {}, minimum = {}, maximum = {};
};
struct LogStamp {
    CString date, time;
    double elapsed;  ///< seconds since the start
};

struct CHeaderMessage {
    std::vector<LogVeriableData> values;
};
struct CProcessVarMessage {
    LogStamp stamp;
    std::int64_t number;  ///< from 1
    std::vector<LogVeriableData> values;
    CString status;
};
struct CNotesMessage {
    LogStamp stamp;
    CString note;
    std::size_t variableCount;
};
using CLogMessage = std::variant<CHeaderMessage, CProcessVarMessage, CNotesMessage>;

/// First in, first out, for one consumer.
template <class Message>
class LogMessageQueue {
public:
    void Push(Message message) {
        const std::lock_guard lock(m_lock);
        if (!m_isClosed) m_waiting.push_back(std::move(message));
        m_changed.notify_one();
    }
    /// Waits. Nothing once the queue is closed and empty.
    std::optional<Message> Pop() {
        std::unique_lock lock(m_lock);
        m_changed.wait(lock, [&] { return m_isClosed || !m_waiting.empty(); });
        if (m_waiting.empty()) return {};
        std::optional<Message> first = std::move(m_waiting.front());
        m_waiting.pop_front();
        return first;
    }
    void Close() {
        const std::lock_guard lock(m_lock);
        m_isClosed = true;
        m_changed.notify_one();
    }

private:
    std::mutex m_lock;
    std::condition_variable m_changed;
    std::deque<Message> m_waiting;
    bool m_isClosed = false;
};
