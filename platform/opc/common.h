// What every server object answers: locale and the texts of result codes.
#pragma once
#include "platform/com/opc_server.h"
#include <atomic>

/// Texts are English whatever locale a client chooses.
class COPCCommon : public IOPCCommon {
public:
    HRESULT SetLocaleID(LCID) override;
    HRESULT GetLocaleID(LCID&) override;
    HRESULT QueryAvailableLocaleIDs(std::vector<LCID>&) override;
    HRESULT GetErrorString(HRESULT, CString& text) override;  ///< E_INVALIDARG for a code without a text
    HRESULT SetClientName(const CString&) override { return S_OK; }

private:
    std::atomic<LCID> m_locale = 0x0409;
};
