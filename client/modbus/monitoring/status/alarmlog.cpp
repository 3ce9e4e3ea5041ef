// The alarm log tells one alarm at a time: that whose code was written to the index register.
#include "catalogue/alarms.h"
#include "client/device/access/datacallback.h"
#include "client/device/access/groupconnection.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/messages.h"
#include "client/views/monitoring/status/status.h"
#include <algorithm>
#include <optional>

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
        Pass pass = TakeInterrupted();
        DWORD result = 0;
        for (; pass.next <= int(Last) && !result; ++pass.next) {
            if (this->IsReadSuspended()) return Interrupt(pass);
            LoggedAlarm alarm{pass.next};
            const DeviceAccess access;
            result = SelectAlarmIndex(alarm.code);
            if (result == QOR_S_VALUE_REJECTED && !Find(alarm.code) && (pass.hasAnswered || alarm.code < int(Last))) {
                result = 0;  // this model has no such alarm
                continue;
            }
            if (!result) result = ReadAlarmEntry(alarm);
            pass.hasAnswered = true;
            if (!result && Note(alarm)) PostMessage(this->GetWindow(), WM_DATA_ARRIVED, 0, this->GetNumber());
        }
        const std::lock_guard lock(m_lock);
        m_log.failure = result;
        m_log.isRead |= !result;
        return result;
    }
    LoggedAlarms GetListedAlarms() override {
        const std::lock_guard lock(m_lock);
        return m_log;
    }
    DWORD Acknowledge(int code) override {
        const DeviceAccess access;
        if (const DWORD r = SelectAlarmIndex(code)) return r;
        if (const DWORD r = this->WriteItem(m_status, VARIANT(std::int16_t(0)))) return r;
        LoggedAlarm alarm{code};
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
    std::optional<LoggedAlarm> Find(int code) {
        const std::lock_guard lock(m_lock);
        const auto row = std::ranges::find(m_log.rows, code, &LoggedAlarm::code);
        return row == m_log.rows.end() ? std::nullopt : std::optional(*row);
    }
    bool IsAsBefore(const LoggedAlarm& alarm) { return alarm == Find(alarm.code).value_or(LoggedAlarm{alarm.code}); }
    /// True: the log has changed. It lists what is active or not acknowledged.
    bool Note(const LoggedAlarm& alarm) {
        const std::lock_guard lock(m_lock);
        auto row = std::ranges::lower_bound(m_log.rows, alarm.code, {}, &LoggedAlarm::code);
        const bool wasListed = row != m_log.rows.end() && row->code == alarm.code,
                   isListed = alarm.isActive || !alarm.isAcknowledged;
        if (wasListed ? isListed && *row == alarm : !isListed) return false;
        if (wasListed) row = m_log.rows.erase(row);
        if (isListed) m_log.rows.insert(row, alarm);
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
            alarm.isActive = status == Active || status == ActiveAndNew;
            alarm.isAcknowledged = status != OverAndNew && status != ActiveAndNew;
            if (IsAsBefore(alarm)) return 0;
            if (const DWORD r = this->ReadItems({&m_index, 1})) return r;
            if (this->ValueOf(m_index) == alarm.code) return 0;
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
