// One server for both protocols: a description S says what differs.
//     struct Loopgate {
//         static constexpr const wchar_t *componentName = L"Loopgate", *protocol = L"Hart";
//         static constexpr GUID appID{"..."}, classID{"..."}, eventClassID{"..."};
//         static constexpr AddressTable tables[] = {...};
//         using Tag = ...;       // a COPCMemoryTag
//         using Scanner = ...;   // a COPCScanner
//     };
#pragma once
#include "platform/opc/module.h"
#include "server/core/addressspace.h"
#include "server/core/configuration.h"

template <class S>
class CMemoryASOf : public CServerAddressSpace {
public:
    CMemoryASOf() : CServerAddressSpace(S::tables) {}

protected:
    std::shared_ptr<COPCMemoryTag> CreateTag() const override { return std::make_shared<typename S::Tag>(); }
};

template <class S>
class CConfigurationOf : public CServerConfiguration {
protected:
    std::shared_ptr<COPCMemoryAS> CreateAddressSpace() override { return std::make_shared<CMemoryASOf<S>>(); }
};

class CServerComponent : public COPCComponent {
public:
    CString GetVendorName() const override { return L"QOR"; }

protected:
    HRESULT LoadSettings() override;
};

template <class S>
class CComponentOf : public CServerComponent {
public:
    CString GetComponentName() const override { return S::componentName; }
    CString GetDescription() const override { return S::protocol + CString(L" OPC-DA & OPC-AE Server"); }

protected:
    std::unique_ptr<COPCConfiguration> CreateConfiguration() override {
        return std::make_unique<CConfigurationOf<S>>();
    }
    std::unique_ptr<COPCScanner> CreateScanner() override { return std::make_unique<typename S::Scanner>(); }
};

template <class S>
class CModuleOf : public COPCModule {
protected:
    HRESULT CreateComponent(DWORD key, std::shared_ptr<COPCComponent>& component) override {
        if (key != 0) return E_FAIL;
        component = std::make_shared<CComponentOf<S>>();
        return S_OK;
    }
};
