// The judgement of a sensor's known-density tests: by their limit, and by statistical process control.
#pragma once
#include "client/verification/records/tests.h"
#include <span>
#include <vector>

enum class Verdict { NotEvaluated = -1, Violated, Passed };  ///< Violated: fail, or caution
template <class T>
T By(Verdict verdict, T passed, T violated, T notEvaluated) {
    return verdict == Verdict::Passed ? passed : verdict == Verdict::Violated ? violated : notEvaluated;
}

struct DensityErrors {
    struct Point {
        float error;  ///< measured minus expected, less the same of the oldest test
        bool isReference;
    };
    // In kg/m3
    std::vector<Point> points;                                      ///< oldest first
    float limit = kUnknown, mean = kUnknown, deviation = kUnknown;  ///< the last two: of the reference points

    Verdict byLimit = Verdict::NotEvaluated, spc = Verdict::NotEvaluated;
    std::array<Verdict, 4> rules = {spc, spc, spc, spc};
    bool tooFewForSpc = false;
};

/// The tests stand newest first. The newest gives the uncertainty limit and the number of reference points.
DensityErrors Evaluate(std::span<const KnownDensityTest>, SpcReference);
