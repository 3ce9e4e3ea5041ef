// A group with commands that ask for one of several like things.
#pragma once
#include "client/device/group/hartcommand.h"

template <class Kind>
class IndexedGroup : public Kind {
protected:
    /// Each poll asks it with the present index, and so does the read before a write.
    void follow(HartCommand& command) {
        this->refresh(command, {m_index});
        m_followers.push_back(&command);
    }
    DWORD Select(int index) {
        m_index = index;
        for (HartCommand* command : m_followers)
            if (const DWORD result = this->ask(*command, {m_index})) return result;
        return 0;
    }
    std::atomic<int> m_index = 0;

private:
    std::vector<HartCommand*> m_followers;
};
