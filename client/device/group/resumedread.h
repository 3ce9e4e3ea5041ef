#pragma once
#include "client/device/group/item.h"

/// Around a read of many steps that was cut short before: steps that have brought values `since` aren't read again.
class ResumedRead {
public:
    explicit ResumedRead(FILETIME since) : m_outer(s_since) { s_since = since; }
    ResumedRead(const ResumedRead&) = delete;
    ~ResumedRead() { s_since = m_outer; }
    static bool Has(const ClientSideItem& item) {
        return s_since.Value() && !item.IsReadFailed() && item.HasGoodValue() &&
               item.GetTimeStamp().Value() >= s_since.Value();
    }

private:
    const FILETIME m_outer;
    static inline thread_local FILETIME s_since{};
};
