#pragma once
#include "platform/opc/configuration.h"
#include "server/core/deviceparameters.h"

/// The toolkit's configuration and the device parameter sets.
class CServerConfiguration : public COPCConfiguration {
public:
    /// Null when no row of "DeviceParameters" has this ID.
    std::shared_ptr<const CDeviceParameters> FindDeviceParameters(LONG id) const;

protected:
    HRESULT DBExchange(const CDatabase&, bool save) override;

private:
    std::map<LONG, std::shared_ptr<const CDeviceParameters>> m_deviceParameters;
};
