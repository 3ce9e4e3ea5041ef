/*
 * Starts and saves an AOC calibration by writing true to a coil for each, and shows the training
 * state from a third one that is read with the group.
 */
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/sensor/calibration.h"

class QorGroupCalAOC : public CalibrationGroup<CalAOCGroup> {
public:
    QorGroupCalAOC() {
        bind("b10230", {AocDialog::Training});
        // Binding comes before any Send, which finds the coil's item by its register.
        BindAction(kStart, {CalibrationControls::Calibrate});
        BindAction(kSave, {AocDialog::Save});
    }
    DWORD StartAocCalibration() override { return Send(kStart, true); }
    DWORD SaveAocCalibration() override { return Send(kSave, true); }

private:
    static constexpr Register kStart = "b00209", kSave = "b00210";
};

static const OfferGroups<QorGroupCalAOC> offered;
