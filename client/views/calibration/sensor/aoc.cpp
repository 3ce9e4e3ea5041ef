// "AOC Calibration": the transmitter learns from some fills how far its valve overshoots.
#include "client/shell/app/commands.h"
#include "client/views/calibration/sensor/calibrationdialog.h"

namespace {
using namespace CalibrationControls;
using namespace AocDialog;
const ClientText IDS_CAL_AOC(L"Calibration - AOC");
const ClientText IDS_AOC_STARTED(
    L"The AOC calibration is started. Close this window, run the fills, then save it here.");
const ClientText IDS_AOC_SAVED(L"The AOC calibration is saved.");

constexpr Line kLines[] = {
    Paragraph(Instruction, L"Start the calibration and run fills until they meet their target. Then save it."),
    ActivityLight({-1, L"AOC Calibration Active"}, Training),
    kOutcomeRow,
    Buttons(button(Calibrate, L"Start AOC Cal"), button(Save, L"Save AOC Cal"), kCloseButton),
};
constexpr DialogTemplate kDialog{1909, L"AOC Calibration", kLines};

// The base's OnCalibrate() calls StartCalibration() and then Follow(). Saving is a separate step,
// which the user takes when the fills are done.
class CalAOC : public PageOf<CalAOCGroup, CalibrationDialog> {
public:
    CalAOC() : PageOf(kDialog, IDS_CAL_AOC) {}
    bool OnMessage(MSG& m) override { return On(m, this).Clicked(Save, &CalAOC::OnSave) || PageOf::OnMessage(m); }

protected:
    DWORD StartCalibration() override { return group().StartAocCalibration(); }
    // The base would set a timer and wait for the end. This override calls neither ShowRunning()
    // nor SetTimer(), so no run is kept and the window closes without a question.
    void Follow() override {  // the user ends it
        ReadAndShow(Training);
        Say(LoadString(IDS_AOC_STARTED));
    }

private:
    void OnSave() {
        // Perform() clears the old text, reads Training again after a result of 0, and reports a
        // failure itself. So the saved text appears only when it returned true.
        if (AskBeforeWrite() && Perform([this] { return group().SaveAocCalibration(); }, Training))
            Say(LoadString(IDS_AOC_SAVED));
    }
};

const OfferCommand kOffer(ID_CAL_AOC, [] { CalAOC().DoModal(); });
}  // namespace
