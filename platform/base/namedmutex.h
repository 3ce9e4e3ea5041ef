#pragma once
#include <string_view>

/// Held by one process of the user's at a time; it is free again when that process ends, however it ends.
class CNamedMutex {
public:
    explicit CNamedMutex(std::wstring_view name);
    CNamedMutex(const CNamedMutex&) = delete;
    ~CNamedMutex();
    bool IsOwned() const { return m_owned; }

private:
    int m_file;
    bool m_owned;
};
