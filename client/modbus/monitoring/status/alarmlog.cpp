// The alarm log tells one alarm at a time: that whose code was written to the index register.
#include "catalogue/alarms.h"
#include "client/device/access/busy.h"
#include "client/device/access/groupconnection.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/messages.h"
#include "client/views/monitoring/status/status.h"
#include <algorithm>
#include <chrono>

namespace {
template <class Kind, Alarm First, Alarm Last>
class AlarmLog : public Kind {
public:
    AlarmLog() {
        for (ClientSideItem* item : {m_index, m_status})
            if (item) item->isActive = false;
    }
    bool NeedsRefresh() const override { return !this->IsHart(); }
    /// Each alarm is shown as soon as it is found.
    DWORD ReadSpecialData() override {
        using namespace std::chrono;
        Pass pass = TakeInterrupted();
        for (; pass.next <= int(Last); ++pass.next) {
            if (this->IsReadSuspended()) return Interrupt(pass);
            const DeviceAccess access;
            const auto begun = steady_clock::now();
            LoggedAlarm alarm = Find(pass.next);
            DWORD result = SelectAlarmIndex(alarm.code);
            if (result == QOR_S_VALUE_REJECTED && !alarm.IsListed() && (pass.hasAnswered || alarm.code < int(Last)))
                continue;  // this model has no such alarm
            if (!result) result = ReadAlarmEntry(alarm);
            // Asked so that it is forgotten: a pause behind each busy alarm would keep the failure from the user.
            if (result == QOR_E_ALREADY_BUSY) TakeBusyNote();
            pass.hasAnswered |= !result;
            if (result) pass.failure = result;
            alarm.isOld = result != 0;
            const bool hasWaited = result && steady_clock::now() > begun + 1s;  // the next may wait as long
            if (Note(alarm) || hasWaited) PostMessage(this->GetWindow(), WM_DATA_ARRIVED, 0, this->GetNumber());
        }
        const std::lock_guard lock(m_lock);
        m_log.hasFailed = pass.failure != 0;
        m_log.isRead = true;
        return pass.failure;
    }
    LoggedAlarms GetListedAlarms() override {
        const std::lock_guard lock(m_lock);
        return m_log;
    }
    DWORD Acknowledge(int code) override {
        const DeviceAccess access;
        if (const DWORD r = SelectAlarmIndex(code)) return r;
        if (const DWORD r = this->WriteItem(m_status, VARIANT(std::int16_t(0)))) return r;
        LoggedAlarm alarm = Find(code);
        if (const DWORD r = ReadAlarmEntry(alarm)) return r == QOR_E_UNIT_CHANGED ? r : 0;  // the next pass tells
        const std::lock_guard lock(m_lock);
        for (LoggedAlarm& row : m_log.rows)
            if (row.code == code) row = alarm;
        return alarm.isAcknowledged ? 0 : QOR_E_UNIT_CHANGED;
    }

private:
    /// From the first alarm to the last.
    struct Pass {
        int next = int(First);
        bool hasAnswered = false;
        DWORD failure = 0;
    };
    /// A read that gives way goes on there: beside a screen that reads all the time it would never come to its end.
    Pass TakeInterrupted() {
        const std::lock_guard lock(m_lock);
        const Pass pass = std::exchange(m_interrupted, {});
        return LineUse::GivesWay() ? pass : Pass();
    }
    DWORD Interrupt(const Pass& pass) {
        const std::lock_guard lock(m_lock);
        m_interrupted = pass;
        return QOR_S_READ_SUSPENDED;
    }
    LoggedAlarm Find(int code) {
        const std::lock_guard lock(m_lock);
        const auto row = std::ranges::find(m_log.rows, code, &LoggedAlarm::code);
        return row == m_log.rows.end() ? LoggedAlarm{code} : *row;
    }
    /// True: the log has changed.
    bool Note(const LoggedAlarm& alarm) {
        const std::lock_guard lock(m_lock);
        auto row = std::ranges::lower_bound(m_log.rows, alarm.code, {}, &LoggedAlarm::code);
        const bool wasListed = row != m_log.rows.end() && row->code == alarm.code;
        if (wasListed ? alarm.IsListed() && *row == alarm : !alarm.IsListed()) return false;
        if (wasListed) row = m_log.rows.erase(row);
        if (alarm.IsListed()) m_log.rows.insert(row, alarm);
        return true;
    }
    DWORD SelectAlarmIndex(int code) { return this->WriteItem(m_index, VARIANT(BYTE(code))); }
    /// Of the alarm that has been selected. Another master that reads the log moves the index, which makes false news.
    DWORD ReadAlarmEntry(LoggedAlarm& alarm) {
        constexpr int kTries = 3;
        for (int tries = 0; tries < kTries; ++tries) {
            if (const DWORD r = this->ReadItems({&m_status, 1})) return r;
            enum Status { Over, Active, OverAndNew, ActiveAndNew };  // of "AlarmStatusCode"; new: not acknowledged
            const int status = this->ValueOf(m_status);
            const LoggedAlarm now{alarm.code, status == Active || status == ActiveAndNew,
                                  status != OverAndNew && status != ActiveAndNew};
            if (now == alarm) return 0;
            if (const DWORD r = this->ReadItems({&m_index, 1})) return r;
            if (this->ValueOf(m_index) == alarm.code) return alarm = now, 0;
            if (const DWORD r = SelectAlarmIndex(alarm.code)) return r;
        }
        return QOR_E_UNIT_CHANGED;
    }

    ClientSideItem* const m_index = this->bind("wnc41237_AlarmIndexCode");
    ClientSideItem* const m_status = this->bind("wnc41239_AlarmStatusCode");
    std::mutex m_lock;  // the helper thread reads the log
    LoggedAlarms m_log;
    Pass m_interrupted;
};
}  // namespace

class QorGroupAlarmLogHigh : public AlarmLog<AlarmLogHighGroup, Alarm::A001, Alarm::A033> {};
class QorGroupAlarmLogLow : public AlarmLog<AlarmLogLowGroup, Alarm::A100, Alarm::A135> {};

static const OfferGroups<QorGroupAlarmLogHigh, QorGroupAlarmLogLow> offered;
