/*
 * Loads the device parameter sets once the base configuration has succeeded, and hands them out by
 * ID.
 */
#include "server/core/configuration.h"
#include "platform/opc/tableloader.h"

HRESULT CServerConfiguration::DBExchange(const CDatabase& database, bool save) {
    const HRESULT h = COPCConfiguration::DBExchange(database, save);
    if (FAILED(h)) return h;
    return COPCTableLoader(database).Load(L"DeviceParameters", 39, [this](COPCRecord& row) {
        LONG id = 0;
        row.Read(id);
        // CreateFromRecord starts behind these. The 1 + 3 columns here and its 12 + 21 + 2 make
        // 39.
        row.Skip(3);
        // A repeated ID replaces the earlier set; whoever holds that one keeps it alive.
        m_deviceParameters[id] = std::make_shared<CDeviceParameters>(CDeviceParameters::CreateFromRecord(row));
        return S_OK;
    });
}

std::shared_ptr<const CDeviceParameters> CServerConfiguration::FindDeviceParameters(LONG id) const {
    const auto found = m_deviceParameters.find(id);
    return found == m_deviceParameters.end() ? nullptr : found->second;
}
