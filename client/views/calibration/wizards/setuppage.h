// A page of the wizards that set a transmitter up. Nothing is written by the way.
#pragma once
#include "client/shell/screen/act.h"
#include "client/views/calibration/rows.h"

class SetupPage : public ConfigPage {
public:
    using ConfigPage::ConfigPage;

protected:
    bool OnInitDialog() override {
        for (CWnd* control : Items())  // yellow is for what is to be written
            if (auto* choice = dynamic_cast<QorControl*>(control); choice && !HasItem(control->GetDlgCtrlID()))
                choice->SetHotColor(0);
        return ConfigPage::OnInitDialog();
    }
    bool OnKillActive() override { return StopRefresh(), ConfigPage::OnKillActive(); }
    void OnOK() override {}
    /// Asks first, and reports a failure.
    template <class Operation>
    bool Write(Operation operation) {
        if (!Confirm()) return false;
        const DWORD result = Act(*this, operation);
        Report(result);
        return !result;
    }
};
