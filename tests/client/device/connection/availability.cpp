#include "client/device/connection/availability.h"
#include "tests/client/connectedtest.h"

using Availability = ConnectedTest;

TEST_F(Availability, ModelAndProtocolDecideOverAScreensClass) {
    const struct {
        int type, revision;
        bool hart;
        const wchar_t *screen, *expected;
    } cases[] = {
        {41, 44, false, L"ProcessVars", L"ProcessVarsVeyra"},
        {21, 30, true, L"ProcessVars", L"ProcessVarsTarn"},
        {30, 40, true, L"ProcessVars", L"ProcessVarsSorn"},
        {65, 65, true, L"ConfigBatcher", L"ConfigBatcherHart"},
        {65, 65, false, L"ConfigBatcher", L"ConfigBatcher"},
        {36, 45, false, L"FingerPrint", L"FingerPrint"},
        {36, 45, true, L"FingerPrint", L""},
        {36, 45, false, L"NoSuchScreen", L""},
    };
    for (const auto& c : cases) {
        Open(c.type, c.revision, c.hart);
        EXPECT_EQ(GetScreenClassName(c.screen), c.expected) << c.type << " " << c.hart;
    }
    session.DeleteTransmitter();
    EXPECT_EQ(GetScreenClassName(L"ProcessVars"), L"") << "not connected";
}

TEST_F(Availability, SomeScreensAreForTheServicePort) {
    Open(36, 45, false);
    EXPECT_EQ(GetScreenClassName(L"CoreProcessorDiagnostics"), L"");
    session.SetUSP(true);
    EXPECT_EQ(GetScreenClassName(L"CoreProcessorDiagnostics"), L"CoreProcessorDiagnostics");
}

TEST_F(Availability, CommandsFollowTheModel) {
    using Answer = bool (QorTransmitter::*)() const;
    const struct {
        int type, revision;
        bool hart;
        Answer answer;
        bool expected;
        const char* why;
    } cases[] = {
        {21, 37, true, &QorTransmitter::CanCalViscosityOffset, true, ""},
        {21, 38, true, &QorTransmitter::CanCalViscosityOffset, false, "later ones measure none"},
        {33, 50, true, &QorTransmitter::CanCalDensityPoint3, false, ""},
        {57, 50, false, &QorTransmitter::CanCalAOC, true, ""},
        {65, 50, false, &QorTransmitter::CanCalAOC, false, "without the batcher"},
        {43, 50, false, &QorTransmitter::CanTrimMa1, false, "a fieldbus model"},
        {38, 50, false, &QorTransmitter::CanTrimMa2, true, ""},
        {30, 40, true, &QorTransmitter::CanShowPreferences, false, ""},
        {36, 44, false, &QorTransmitter::CanShowGasUnitConfigurator, true, ""},
        {36, 45, false, &QorTransmitter::CanShowGasUnitConfigurator, false, "it measures gas itself"},
        {52, 14, true, &QorTransmitter::CanShowStructuralIntegrity, true, ""},
        {52, 13, true, &QorTransmitter::CanShowStructuralIntegrity, false, ""},
        {52, 10, true, &QorTransmitter::CanShowAlarmLogView, true, ""},
        {36, 45, true, &QorTransmitter::CanShowAlarmLogView, false, "its version has none"},
    };
    for (const auto& c : cases) {
        Open(c.type, c.revision, c.hart);
        EXPECT_EQ((session.GetTransmitter().get()->*c.answer)(), c.expected) << c.type << " " << c.revision << c.why;
    }
    Open(57, 50, false);
    EXPECT_TRUE(session.GetTransmitter()->CanShowRunFiller());
    session.hasDataLogger = false;
    EXPECT_FALSE(session.GetTransmitter()->CanShowDataLogger());
}
