// Generators of simulated values. A signal has no state: the item that uses it brings its counts and the time.
#pragma once
#include "platform/base/types.h"
#include <memory>

struct COPCSignalMoment {
    double seconds = 0;           ///< since the server's start
    ULONG reads = 0, writes = 0;  ///< of the item, so far
};

class COPCSimulationSignal {
public:
    virtual ~COPCSimulationSignal() = default;
    virtual double GetValue(const COPCSignalMoment&) const = 0;
};
struct COPCReadCountSignal : COPCSimulationSignal {
    double GetValue(const COPCSignalMoment& m) const override { return m.reads; }
};
struct COPCWriteCountSignal : COPCSimulationSignal {
    double GetValue(const COPCSignalMoment& m) const override { return m.writes; }
};

/// Moves between position - amplitude and position + amplitude.
struct COPCLocatedSignal : COPCSimulationSignal {
    double position = 0, amplitude = 0;
};
struct COPCRandomSignal : COPCLocatedSignal {
    double GetValue(const COPCSignalMoment&) const override;
};

/// Repeats its shape every `period` seconds, `phase` seconds ahead. Without a period it stays at its start.
struct COPCPeriodicSignal : COPCLocatedSignal {
    double period = 0, phase = 0;
    double GetValue(const COPCSignalMoment&) const final;

protected:
    virtual double Shape(double part) const = 0;  ///< -1 to 1 for a part of the period, 0 up to 1
};
struct COPCRampSignal : COPCPeriodicSignal {
    double Shape(double part) const override;
};
struct COPCSineSignal : COPCPeriodicSignal {
    double Shape(double part) const override;
};
/// `ratio`: the share of the period that a square is high or a triangle rises.
struct COPCSquareSignal : COPCPeriodicSignal {
    double ratio = 0.5;
    double Shape(double part) const override;
};
struct COPCTriangleSignal : COPCPeriodicSignal {
    double ratio = 0.5;
    double Shape(double part) const override;
};
struct COPCStepSignal : COPCPeriodicSignal {
    LONG steps = 2;
    double Shape(double part) const override;
};
