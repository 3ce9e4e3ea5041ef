#pragma once
#include <memory>

class QorGroup;

/// The window doesn't wait for a worker that uses one of its groups: his read ends, and then he deletes it.
struct RetireGroup {
    RetireGroup() = default;
    template <class G>
    RetireGroup(std::default_delete<G>) {}  ///< a screen takes the group from a std::unique_ptr
    void operator()(QorGroup*) const;
};
template <class G = QorGroup>
using ScreenGroup = std::unique_ptr<G, RetireGroup>;
