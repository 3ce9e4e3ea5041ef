/*
 * Computes simulated values from a moment handed in by the caller. Periodic signals share
 * GetValue, which reduces time to a part of the period and scales what Shape returns.
 */
#include "platform/opc/simulation.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

double COPCRandomSignal::GetValue(const COPCSignalMoment&) const {
    thread_local std::minstd_rand generator{std::random_device{}()};
    return position + amplitude * std::uniform_real_distribution<double>(-1, 1)(generator);
}

double COPCPeriodicSignal::GetValue(const COPCSignalMoment& moment) const {
    double part = 0;
    if (period > 0) {
        part = (moment.seconds + phase) / period;
        // Subtracting the floor also wraps negative times: -0.5 becomes 0.5.
        part -= std::floor(part);
    }
    return position + amplitude * Shape(part);
}

double COPCRampSignal::Shape(double part) const { return 2 * part - 1; }
double COPCSineSignal::Shape(double part) const { return std::sin(2 * std::numbers::pi * part); }
double COPCSquareSignal::Shape(double part) const { return part < ratio ? 1 : -1; }
double COPCTriangleSignal::Shape(double part) const {
    // With ratio 0.25 the value rises from -1 to 1 in the first quarter, then falls; part 0.625
    // gives 0.
    return part < ratio ? 2 * part / ratio - 1 : 1 - 2 * (part - ratio) / (1 - ratio);
}
double COPCStepSignal::Shape(double part) const {
    // At least two levels, so the division by last is never by zero. Four steps give last = 3, and
    // part 0.5 gives 2 * 2 / 3 - 1, a third.
    const LONG last = std::max<LONG>(steps, 2) - 1;
    return 2 * std::min<double>(std::floor(part * (last + 1.0)), last) / last - 1;
}
