// From a ProgID to a running server, on the client's side.
#pragma once
#include "platform/base/text.h"
#include "platform/com/object.h"
#include <vector>

HRESULT CLSIDFromProgID(const CString& progId, CLSID* out);
/// Starts the server's program when it isn't running. A class of this process is reached the same way.
HRESULT CoCreateInstance(const CLSID&, OutInterface out);
/// Ends every connection and thread of the layer. Call it last before `main` returns.
void CoUninitialize();

struct IClassFactory : virtual IUnknown {
    static constexpr IID iid{"00000001-0000-0000-C000-000000000046"};
    virtual HRESULT CreateInstance(IUnknown* outer, OutInterface out) {
        return Call<&IClassFactory::CreateInstance>(outer, out);
    }
    virtual HRESULT LockServer(BOOL lock) { return Call<&IClassFactory::LockServer>(lock); }
};
HRESULT CoGetClassObject(const CLSID&, OutInterface factory);

struct ComClass {
    CLSID clsid;
    HRESULT (*create)(OutInterface) = nullptr;
};
template <class T>
ComClass ClassOf(const CLSID& clsid) {
    return {clsid, [](OutInterface out) -> HRESULT {
                CComPtr<T> object;
                const HRESULT h = CreateObject(&object);
                return FAILED(h) ? h : out = object.get();
            }};
}
/// Offers classes inside this process too, so that tests need no second program. The newest of one id wins.
void CoRegisterClasses(const std::vector<ComClass>&);
