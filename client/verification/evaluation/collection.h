// The samples of a known-density test, their statistics, and which variables didn't keep still.
#pragma once
#include "client/verification/records/tests.h"
#include "platform/base/time.h"
#include <vector>

class Collection {
public:
    static constexpr std::size_t kSamples = 30;
    struct Sample : Conditions {
        SYSTEMTIME time;
    };

    void Restart() { *this = {}; }
    /// False, and nothing is added, without a density and a temperature in the units of the samples before.
    bool Add(const Sample&, float flowCalFactor);
    const std::vector<Sample>& Samples() const { return m_samples; }
    bool IsFull() const { return m_samples.size() == kSamples; }

    Conditions Means() const;  ///< with their standard deviations
    bool IsStable() const { return m_unstable.empty(); }
    CString StabilityText() const;  ///< a line for each unstable variable

private:
    Reading Mean(Reading Conditions::*) const;
    std::pair<Reading, Reading> Extremes(Reading Conditions::*) const;
    void CheckStability(float flowCalFactor);

    std::vector<Sample> m_samples;
    std::vector<DWORD> m_unstable;  // their names; they stay until a restart
};
