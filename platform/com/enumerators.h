// Enumerators. `Next` answers S_FALSE when fewer than asked for were left.
#pragma once
#include "platform/com/opctypes.h"

// Two enumerator interfaces whose base methods hand themselves and their arguments to Call. A
// class that does the enumerating overrides them; a method that isn't overridden goes through Call
// instead.
struct IEnumOPCItemAttributes : virtual IUnknown {
    static constexpr IID iid{"39C13A55-011E-11D0-9675-0020AFD8ADB3"};
    virtual HRESULT Next(DWORD count, std::vector<OPCITEMATTRIBUTES>& items) {
        return Call<&IEnumOPCItemAttributes::Next>(count, items);
    }
    virtual HRESULT Skip(DWORD count) { return Call<&IEnumOPCItemAttributes::Skip>(count); }
    virtual HRESULT Reset() { return Call<&IEnumOPCItemAttributes::Reset>(); }
    virtual HRESULT Clone(OutInterface copy) { return Call<&IEnumOPCItemAttributes::Clone>(copy); }
};
struct IEnumString : virtual IUnknown {
    // The ID is that of COM's standard IEnumString, but Next fills a vector and has no separate
    // count of what it fetched.
    static constexpr IID iid{"00000101-0000-0000-C000-000000000046"};
    virtual HRESULT Next(DWORD count, std::vector<CString>& texts) { return Call<&IEnumString::Next>(count, texts); }
    virtual HRESULT Skip(DWORD count) { return Call<&IEnumString::Skip>(count); }
    virtual HRESULT Reset() { return Call<&IEnumString::Reset>(); }
    virtual HRESULT Clone(OutInterface copy) { return Call<&IEnumString::Clone>(copy); }
};
