// The classes that this process offers, to itself and to others.
#pragma once
#include "platform/com/activation.h"

namespace com {
/// The root object of every connection to a server.
struct IClassObjects : virtual IUnknown {
    static constexpr IID iid{"5B8A0C52-0C39-4A7B-9F50-6C0D6B0C5E01"};
    virtual HRESULT GetClassObject(const CLSID& clsid, OutInterface factory) {
        return Call<&IClassObjects::GetClassObject>(clsid, factory);
    }
};
/// One for each client: when it has gone, so have its server locks.
CComPtr<IClassObjects> MakeClassObjects();
bool IsOfferedHere(const CLSID&);

/// From now on no object is created. False when one is alive: then nothing has changed.
bool SuspendClasses();
}  // namespace com
