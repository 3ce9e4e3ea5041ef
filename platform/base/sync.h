// Waits that go on serving messages SENT to the waiting thread, never posted ones.
#pragma once
#include "platform/base/types.h"
#include <thread>

struct MSG;
struct Waiter;
class CSyncObject {
public:
    CSyncObject() = default;
    CSyncObject(const CSyncObject&) = delete;
    virtual ~CSyncObject() = default;
    bool Lock(DWORD ms = INFINITE);
    enum Woken { Taken, Message, TimedOut };
    /// Also ends when a posted message of the range waits; it stays in the queue.
    Woken LockOrMessage(DWORD ms, UINT first, UINT last);
    Woken LockOrMessage(DWORD ms, bool (*wanted)(const MSG&));

protected:
    virtual bool TryTake() = 0;  // runs under the queues' one lock
    void Changed();

private:
    template <class Wanted>
    Woken Wait(DWORD ms, Wanted wanted);
    Waiter* m_waiters = nullptr;
};

class CSemaphore : public CSyncObject {
public:
    explicit CSemaphore(int initial = 1, int max = 1) : m_count(initial), m_max(max) {}
    bool Unlock();  ///< from any thread; false when it was free

private:
    bool TryTake() override { return m_count > 0 && (--m_count, true); }
    int m_count, m_max;
};

class CMutex : public CSyncObject {  ///< the thread that has it may take it again
public:
    void Unlock();

private:
    bool TryTake() override;
    std::thread::id m_owner;
    int m_depth = 0;
};

class CEvent : public CSyncObject {
public:
    explicit CEvent(bool manualReset = false) : m_manual(manualReset) {}
    void SetEvent();
    void ResetEvent();

private:
    bool TryTake() override {
        const bool was = m_set;
        if (!m_manual) m_set = false;
        return was;
    }
    bool m_manual, m_set = false;
};

/// Holds anything with Lock and Unlock to the end of its scope.
template <class T>
class CSingleLock {
public:
    explicit CSingleLock(T& object) : m_object(object) { m_object.Lock(); }
    CSingleLock(const CSingleLock&) = delete;
    ~CSingleLock() { m_object.Unlock(); }

private:
    T& m_object;
};
