/*
 * Checks which commands the menu offers for a device's type, revision and protocol. For each row
 * of a table a device is opened, and IsEnabled asks the command handlers as a menu would before it
 * shows an entry.
 */
#include "client/shell/app/commands.h"
#include "tests/client/connectedtest.h"

using Commands = ConnectedTest;

// The handler writes its answer into `ui` through the pointer in lParam. That the message was
// handled is expected too, so a false means a refusal and not a command that nobody knows.
static bool IsEnabled(int id) {
    CCmdUI ui{id};
    MSG m{.message = WM_UPDATEUI, .wParam = WPARAM(id), .lParam = LPARAM(&ui)};
    EXPECT_TRUE(HandleCommand(m));
    return ui.enabled;
}

TEST_F(Commands, FollowTheModel) {
    // Neighbouring rows often differ in one property and so mark a limit: type 21 loses the
    // viscosity offset from revision 37 to 38.
    const struct {
        int type, revision;
        bool hart;
        int command;
        bool expected;
        const char* why;
    } cases[] = {
        {21, 37, true, ID_CAL_VISCOSITY_OFFSET, true, ""},
        {21, 38, true, ID_CAL_VISCOSITY_OFFSET, false, "later ones measure none"},
        {33, 50, true, ID_CAL_DENSITY_POINT3, false, ""},
        {57, 50, false, ID_CAL_AOC, true, ""},
        {65, 50, false, ID_CAL_AOC, false, "without the batcher"},
        {43, 50, false, ID_TRIM_MA1, false, "a fieldbus model"},
        {38, 50, false, ID_TRIM_MA2, true, ""},
        {30, 40, true, ID_PREFERENCES, false, ""},
        {36, 44, false, ID_GAS_UNIT_CONFIGURATOR, true, ""},
        {36, 45, false, ID_GAS_UNIT_CONFIGURATOR, false, "it measures gas itself"},
        {52, 14, true, ID_STRUCTURAL_INTEGRITY, true, ""},
        {52, 13, true, ID_STRUCTURAL_INTEGRITY, false, ""},
        {52, 10, true, ID_ALARM_LOG, true, ""},
        {36, 45, true, ID_ALARM_LOG, false, "its version has none"},
        {36, 45, true, ID_FINGER_PRINT, false, "it has that screen over Modbus only"},
        {36, 44, false, ID_FINGER_PRINT, true, ""},
        {36, 45, false, ID_FINGER_PRINT, false, "its core isn't known here, and an enhanced one has none"},
    };
    for (const auto& c : cases) {
        Open(c.type, c.revision, c.hart);
        EXPECT_EQ(IsEnabled(c.command), c.expected) << c.type << " " << c.revision << c.why;
    }
    Open(57, 50, false);
    EXPECT_TRUE(IsEnabled(ID_RUN_FILLER));
    // This flag belongs to the session, so the logger goes grey while the same device stays open.
    session.hasDataLogger = false;
    EXPECT_FALSE(IsEnabled(ID_DATA_LOGGER));
}
