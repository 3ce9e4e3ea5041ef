/*
 * Checks what the process variable screens show for a given device. The register values go in
 * first, then Open picks the device, connects, opens the screen and publishes, and the tests read
 * texts and visible controls through See. A value that is changed later needs another Publish
 * before it is looked at.
 */
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/screens.h"
#include "client/views/monitoring/processvars.h"
#include "tests/client/shell/program.h"

namespace {
class ProcessVars : public ProgramTest {
protected:
    void Open(const wchar_t* screen, int type, int revision) {
        SetDevice(type, revision);
        ASSERT_EQ(CompleteConnection(), 0u);
        OpenScreen(screen);
        Publish();
        ASSERT_TRUE(app.GetMainFrame().GetActiveView());
    }
    Screen See() { return {*app.GetMainFrame().GetActiveView()}; }
};
}  // namespace

TEST_F(ProcessVars, GasTakesThePlaceOfTheVolume) {
    using namespace ProcessVarsDialog;
    SetRegister(L"b00078_EnableGasStdVolCalcs", 1);
    Open(L"ProcessVars", 41, 45);
    EXPECT_EQ(See().text(VolumeBox), L"Gas Volume");
    EXPECT_TRUE(See().shown(GasTotal) && !See().shown(VolumeTotal));
    app.Enable(Option::API, true);
    // The gas register is still 1 here, so this shows that the API option together with this
    // register outweighs it and brings the plain volume back.
    SetRegister(L"sfp30247_MassFlowRate", 1);
    Publish();
    EXPECT_EQ(See().text(VolumeBox), L"Volume");
    EXPECT_TRUE(See().shown(VolumeTotal) && !See().shown(GasTotal));
}

TEST_F(ProcessVars, TotalsOfAFrequencyInputCountInItsUnitAndHaveTheUsersNames) {
    using namespace FrequencyInputDialog;
    SetRegister(L"wnc41221_FrequencyInputUnitCode", 17);
    server->Set(L"GenericPort.GenericVeyra.str43199_FrequencyInputTotalLabel_Str22", VARIANT(L"Batch"));
    Open(L"ProcessVarsMoss", 65, 65);
    EXPECT_EQ(See().text(FlowUnit), L"l/min");
    EXPECT_EQ(See().text(InventoryUnit), L"l");
    EXPECT_EQ(See().text(TotalLabel), L"Batch");
}
