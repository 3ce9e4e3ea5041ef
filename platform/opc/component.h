// What the server objects of a process share: settings, configuration and scanner.
#pragma once
#include "platform/opc/configuration.h"
#include "platform/opc/scanner.h"
#include <algorithm>
#include <optional>

enum class OPCClient { DataAccess, AlarmsAndEvents };

class COPCComponent {
public:
    struct Settings {
        DWORD defaultUpdateRate = 1000, minUpdateRate = 50;  // ms
        DWORD Revise(DWORD requested) const {
            return requested ? std::max(requested, minUpdateRate) : defaultUpdateRate;
        }
    };
    COPCComponent() = default;
    COPCComponent(const COPCComponent&) = delete;
    virtual ~COPCComponent() = default;

    virtual CString GetComponentName() const = 0;
    virtual CString GetDescription() const = 0;
    virtual CString GetVendorName() const = 0;

    const Settings& GetSettings() const { return m_settings; }
    FILETIME GetStartTime() const { return m_startTime; }
    COPCMemoryAS& GetAddressSpace() const { return *m_configuration->GetAddressSpace(); }
    COPCScanner& GetScanner() const { return *m_scanner; }

protected:
    /// Reads the settings, loads the configuration and hands it to the scanner.
    virtual HRESULT LoadSettings();
    virtual std::unique_ptr<COPCConfiguration> CreateConfiguration() = 0;
    virtual std::unique_ptr<COPCScanner> CreateScanner() = 0;
    /// A number of the server's own registry key; nothing when it is missing or of another type.
    std::optional<DWORD> ReadSetting(const wchar_t* name) const;
    CString GetKey() const;

private:
    friend class COPCModule;
    HRESULT Start();
    HRESULT OpenDatabase(CDatabase&) const;
    Settings m_settings;
    FILETIME m_startTime;
    std::unique_ptr<COPCConfiguration> m_configuration;
    std::unique_ptr<COPCScanner> m_scanner;
};
