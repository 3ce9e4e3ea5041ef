// One tab of the status view: a light for each alarm of a severity. It stays live behind the other tabs.
#pragma once
#include "client/device/alarms/faults.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/devicescreen.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/status/statusgroup.h"
#include "platform/ui/sheet.h"

const ClientText IDS_STATUS_DIALOG(10010, L"Transmitter Status Dialog");

class StatusPage : private TemplateWithAdvice, public CPropertyPage, private DeviceScreen {
public:
    explicit StatusPage(Severity);
    bool OnMessage(MSG&) override;
    using DeviceScreen::GetGroup;
    bool IsClosed() const { return m_isClosed; }  ///< it has nothing to show; known once it has had its window

protected:
    bool OnInitDialog() override;
    bool OnSetActive() override;
    bool OnKillActive() override;

private:
    enum : UINT { PowerResetTimer = 500 };
    void OnNews() override;
    void OnPowerResetTimer();
    void OnClose();
    void OnDestroy() { BeginClosing(); }
    bool IsRed(const StatusGroup::Light&) const;

    const StatusGroup& m_group = dynamic_cast<StatusGroup&>(*GetGroup());
    const Severity m_severity;
    FaultLight m_fault;
    bool m_isClosed = false;
};
