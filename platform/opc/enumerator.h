// Walks a list that was complete when the enumerator was made.
#pragma once
#include "platform/com/enumerators.h"
#include "platform/com/object.h"
#include <algorithm>

// Next and Skip move one position, m_next, through a list that can't change, so the position stays
// at or below m_all.size() as long as it starts there.
template <class Interface, class T>
class COPCEnumerator : public ComObject, public Interface {
public:
    explicit COPCEnumerator(std::vector<T> all, std::size_t next = 0) : m_all(std::move(all)), m_next(next) {}
    HRESULT Next(DWORD count, std::vector<T>& found) override {
        // With 5 elements, m_next 3 and a count of 4, end is 3 + min(4, 2) = 5: two elements come
        // back, with S_FALSE.
        const std::size_t end = m_next + std::min<std::size_t>(count, m_all.size() - m_next);
        found.assign(m_all.begin() + std::ptrdiff_t(m_next), m_all.begin() + std::ptrdiff_t(end));
        m_next = end;
        return found.size() == count ? S_OK : S_FALSE;
    }
    HRESULT Skip(DWORD count) override {
        const std::size_t left = m_all.size() - m_next;
        m_next += std::min<std::size_t>(count, left);
        return count <= left ? S_OK : S_FALSE;
    }
    HRESULT Reset() override {
        m_next = 0;
        return S_OK;
    }
    HRESULT Clone(OutInterface out) override {
        // The copy takes over the position and moves on by itself.
        CComPtr<COPCEnumerator> copy;
        CreateObject(&copy, m_all, m_next);
        return out = copy.get();
    }

private:
    const std::vector<T> m_all;
    std::size_t m_next;
};
