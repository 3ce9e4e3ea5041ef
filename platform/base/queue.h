// The message core's inside, for thread.cpp and the window layer.
#pragma once
#include "platform/base/message.h"
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>

struct Sent {
    MSG msg;
    ThreadQueue* from;
    bool done = false;
};
struct ThreadQueue {
    std::deque<MSG> posted;
    std::deque<Sent*> sent;
    std::condition_variable cv;
    void (*wake)() = nullptr;          ///< the user-interface thread's: makes its own loop call RunOne
    void (*whileWaiting)() = nullptr;  ///< called some times a second during the thread's waits
    std::chrono::steady_clock::time_point nextWhileWaiting;
    bool wakePending = false;
    void (*dispatch)(MSG&) = nullptr;
    ~ThreadQueue();
};
ThreadQueue& MyQueue();
HWND RegisterWindow();        ///< owned by the calling thread
void UnregisterWindow(HWND);  ///< drops its messages and gives their cargo back
bool RunOne();                ///< serves sent messages, then one posted message

using QueueLock = std::unique_lock<std::mutex>;
std::mutex& QueueMutex();                  ///< guards all queues and all CSyncObjects
bool ServeSent(ThreadQueue&, QueueLock&);  ///< false when nothing was waiting
