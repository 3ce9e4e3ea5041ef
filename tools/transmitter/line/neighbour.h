// Somebody else on the line. A behaviour that is one enters itself in `state.neighbours`.
#pragma once
#include "tools/transmitter/line/sharedline.h"

class Neighbour {
public:
    virtual ~Neighbour() = default;
    virtual bool IsOn(int speed) const = 0;  ///< while one is, the line goes at its true pace
    virtual PortSettings Port(const PortSettings& listener) const { return listener; }
    virtual void Hear(const Transmission&) {}
    /// Asked every few milliseconds. Empty: it has nothing to say, or it isn't its turn.
    virtual Bytes Speak(const SharedLine&) { return {}; }
    virtual void Disturb(Bytes&) {}  ///< what anybody sends
};
