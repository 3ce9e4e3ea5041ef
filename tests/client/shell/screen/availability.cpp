/*
 * Checks which class stands behind a screen's name for the connected device. Type, revision,
 * protocol and service port decide, and an empty name means that the screen isn't offered. Each
 * check needs an open session, whose state GetScreenClassName looks up by itself.
 */
#include "client/shell/screen/availability.h"
#include "tests/client/connectedtest.h"

using Availability = ConnectedTest;

TEST_F(Availability, ModelAndProtocolDecideOverAScreensClass) {
    // Types 41, 21 and 30 each get their own variant of ProcessVars; type 65 has a separate
    // batcher screen over HART.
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
    // The device stays as it was opened, so the port alone makes the difference.
    session.SetUSP(true);
    EXPECT_EQ(GetScreenClassName(L"CoreProcessorDiagnostics"), L"CoreProcessorDiagnostics");
}
