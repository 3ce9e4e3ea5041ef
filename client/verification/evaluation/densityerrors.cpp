/*
 * Turns a sensor's tests, newest first, into a series of errors that runs oldest first, and judges
 * that series twice. Normalize builds the points and marks those that serve as reference. Evaluate
 * compares the worst error with the limit, then takes mean and deviation from the reference points
 * and has Apply slide each rule's window over all points. A step that lacks its data returns
 * early, which leaves the later verdicts at NotEvaluated.
 */
#include "client/verification/evaluation/densityerrors.h"
#include "client/verification/evaluation/density.h"
#include <algorithm>
#include <cmath>

namespace {
using Points = std::vector<DensityErrors::Point>;

/// Violated when `count` of `window` tests in a row lie more than so many standard deviations to one side of the mean.
struct Rule {
    int count;
    std::size_t window;
    float deviations;
};
// The order is that of DensityErrors::rules, and thus of the lights and texts in the details
// dialog.
constexpr Rule kRules[] = {{1, 1, 3}, {2, 3, 2}, {4, 5, 1}, {8, 8, 0}};

Verdict Apply(const Rule& rule, const Points& points, float mean, float deviation) {
    if (points.size() < rule.window) return Verdict::NotEvaluated;
    const float band = rule.deviations * deviation;
    for (std::size_t first = 0; first + rule.window <= points.size(); ++first) {
        int low = 0, high = 0;
        for (const auto& point : std::span(points).subspan(first, rule.window)) {
            // Both comparisons are strict, so a point exactly on the mean counts for neither side,
            // even in the last rule, where the band is 0.
            low += point.error < mean - band;
            high += point.error > mean + band;
        }
        if (std::max(low, high) >= rule.count) return Verdict::Violated;
    }
    return Verdict::Passed;
}

// Needs at least one test, since it reads the front and the back. The oldest test's error is
// subtracted from each, so the first point is 0.
Points Normalize(std::span<const KnownDensityTest> tests, SpcReference choice) {
    const auto errorOf = [](const KnownDensityTest& t) {
        return ToKgPerM3(t.density.value, t.density.unit) - ToKgPerM3(t.dfpExpectedDensity, t.density.unit);
    };
    const auto count = std::ssize(tests);
    const LONG n = tests.front().nlSPCRefNumRecs;
    Points points;
    for (auto test = tests.rbegin(); test != tests.rend(); ++test) {
        const auto older = std::ssize(points);
        // `older` is the number of tests before this one. With 10 tests and n = 3, FirstN marks
        // positions 0 to 2 and LastN 7 to 9; otherwise the stored flag decides. Up to n tests in
        // all, each one is a reference.
        const bool chosen = choice == SpcReference::FirstN  ? older < n
                            : choice == SpcReference::LastN ? older >= count - n
                                                            : test->bSPCRef;
        points.push_back({errorOf(*test) - errorOf(tests.back()), count <= n || chosen});
    }
    return points;
}
}  // namespace

DensityErrors Evaluate(std::span<const KnownDensityTest> tests, SpcReference choice) {
    DensityErrors e;
    if (tests.empty()) return e;
    e.points = Normalize(tests, choice);
    e.limit = AllowedDeviation(tests.front().dfpUncertaintyLimit);
    e.tooFewForSpc = std::ssize(tests) < tests.front().nlSPCRefNumRecs;

    float sum = 0, squares = 0, references = 0, worst = 0;
    for (const auto& point : e.points) {
        // One error that isn't finite, say from a unit that can't be converted, leaves both
        // verdicts open; the points are still returned.
        if (!std::isfinite(point.error) || !std::isfinite(e.limit)) return e;
        worst = std::max(worst, std::abs(point.error));
        if (point.isReference) sum += point.error, ++references;
    }
    e.byLimit = worst > e.limit ? Verdict::Violated : Verdict::Passed;
    if (references == 0) return e;
    e.mean = sum / references;
    for (const auto& point : e.points)
        if (point.isReference) squares += (point.error - e.mean) * (point.error - e.mean);
    // The sample deviation, divided by one less than the number of references; the lower bound of
    // 1 avoids a division by 0 for a single point.
    e.deviation = std::sqrt(squares / std::max(references - 1, 1.0f));
    if (e.tooFewForSpc) return e;

    for (std::size_t i = 0; i < e.rules.size(); ++i) e.rules[i] = Apply(kRules[i], e.points, e.mean, e.deviation);
    // Rules that lack points don't stand in the way of a pass: with 4 tests the windows of 5 and 8
    // stay unevaluated, and the first two rules decide.
    e.spc = std::ranges::count(e.rules, Verdict::Violated) ? Verdict::Violated : Verdict::Passed;
    return e;
}
