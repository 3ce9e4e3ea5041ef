// The first page: which meter this is and how it is calibrated.
#pragma once
#include "client/verification/wizard/meter.h"
#include "client/verification/wizard/wizard.h"

extern const DialogTemplate kDensityMeterDialog, kStiffnessMeterDialog;  // the same but for their captions

class MeterPage : public PageOf<FcfvP1DeviceConfigGroup, WizardPage> {
protected:
    MeterPage(const DialogTemplate&, Verification&, MeterSetup&);
    virtual void ChooseResultsToView() {}

    bool OnInitDialog() override;
    bool OnPageMessage(MSG&) override;
    bool OnRead() override;
    bool OnLeaveForward() override;
    IFcfvP1DeviceCfg& Device() { return group(); }

private:
    void OnViewPreviousResults();
    CString TextIn(int control) const;
    float NumberIn(int control) const;
    Verification& m_verification;
    MeterSetup& m_setup;
};
