// What both kinds of server object have in common.
#pragma once
#include "platform/base/time.h"
#include "platform/com/opc.h"
#include "platform/opc/connectionpoint.h"
#include "platform/opc/module.h"

class COPCServerBase : public ComObject, public IOPCCommon, public IPersist, public IConnectionPointContainer {
public:
    HRESULT SetLocaleID(LCID) override;
    HRESULT GetLocaleID(LCID&) override;
    HRESULT QueryAvailableLocaleIDs(std::vector<LCID>&) override;
    HRESULT GetErrorString(HRESULT error, CString& text) override;
    HRESULT SetClientName(const CString&) override { return S_OK; }
    HRESULT GetClassID(CLSID&) override;
    HRESULT FindConnectionPoint(const IID&, OutInterface point) override;

    ~COPCServerBase() override;
    /// Tells every client of the process that the server is about to end.
    static void RequestShutdown();

    HRESULT FinalConstruct();  ///< attaches to the process's component, which may have to load first

protected:
    COPCServerBase(const CLSID& clsid, OPCClient kind) : m_clsid(clsid), m_kind(kind) {}
    template <class Status>
    void FillStatus(Status& s) const {
        s.ftStartTime = m_component->GetStartTime();
        s.ftCurrentTime = CoFileTimeNow();
        s.wMajorVersion = 3;
        s.wMinorVersion = 1;
        s.szVendorInfo = m_component->GetVendorName() + L" " + m_component->GetDescription();
    }
    std::shared_ptr<COPCComponent> m_component;

private:
    const CLSID m_clsid;
    const OPCClient m_kind;
    std::atomic<LCID> m_lcid = 0x409;
    CComPtr<COPCConnectionPoint<IOPCShutdown>> m_shutdown;
};
