// How an object calls back: the caller advises a sink to one of its connection points.
#pragma once
#include "platform/com/unknown.h"

struct IConnectionPoint : virtual IUnknown {
    static constexpr IID iid{"B196B286-BAB4-101A-B69C-00AA00341D07"};
    virtual HRESULT GetConnectionInterface(IID& sinkInterface) {
        return Call<&IConnectionPoint::GetConnectionInterface>(sinkInterface);
    }
    virtual HRESULT Advise(IUnknown* sink, DWORD& cookie) { return Call<&IConnectionPoint::Advise>(sink, cookie); }
    /// A callback under way may still arrive afterwards.
    virtual HRESULT Unadvise(DWORD cookie) { return Call<&IConnectionPoint::Unadvise>(cookie); }
};
struct IConnectionPointContainer : virtual IUnknown {
    static constexpr IID iid{"B196B284-BAB4-101A-B69C-00AA00341D07"};
    virtual HRESULT FindConnectionPoint(const IID& sinkInterface, OutInterface point) {
        return Call<&IConnectionPointContainer::FindConnectionPoint>(sinkInterface, point);
    }
};
