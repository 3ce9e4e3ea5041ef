#pragma once
#include <memory>

class QorGroup;

/// The window doesn't wait for a worker that uses one of its groups: his read ends, and then he deletes it.
struct RetireGroup {
    void operator()(QorGroup*) const;
};
template <class G>
using ScreenGroup = std::unique_ptr<G, RetireGroup>;
