// The first page: which meter this is and how it is calibrated.
#pragma once
#include "client/verification/wizard/meter.h"
#include "client/verification/wizard/wizard.h"

extern const DialogTemplate kDensityMeterDialog, kStiffnessMeterDialog;  // the same but for their captions

class MeterPage : public WizardPage {
protected:
    MeterPage(const DialogTemplate&, Verification&, MeterSetup&);
    virtual void ChooseResultsToView() {}

    bool OnInitDialog() override;
    bool OnPageMessage(MSG&) override;
    bool OnRead() override;
    bool OnLeaveForward() override;
    IFcfvP1DeviceCfg& Device() { return *m_wrapper.group; }

private:
    void OnViewPreviousResults();
    CString TextIn(int control) const;
    float NumberIn(int control) const;
    TEMPLATE_GROUP_POINTER_WRAPPER<FcfvP1DeviceConfigGroup> m_wrapper;
    Verification& m_verification;
    MeterSetup& m_setup;
};
