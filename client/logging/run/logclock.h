/*
 * Wraps the Linux boot-time clock as a std::chrono clock, so that its time points work with the
 * library's arithmetic.
 */
#pragma once
#include <chrono>
#include <ctime>

/// Goes on while the PC sleeps.
struct LogClock {
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<LogClock>;
    static constexpr bool is_steady = true;
    // Seconds and nanoseconds are joined into one count of nanoseconds.
    static time_point now() {
        timespec t{};
        clock_gettime(CLOCK_BOOTTIME, &t);
        return time_point(std::chrono::seconds(t.tv_sec) + duration(t.tv_nsec));
    }
};
