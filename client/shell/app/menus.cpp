/*
 * Builds the program's two menu bars at compile time and hands them to AddMenus during static
 * initialization. The full menu is a flat list in which Popup and EndPopup bracket each submenu
 * and may nest. The reduced menu is worked out from it by leaving out some commands and swapping
 * one, so a new item in the full list appears in both unless it is also listed as lacking.
 */
#include "client/shell/app/commands.h"
#include <algorithm>
#include <array>

namespace {
// Each Popup needs its own EndPopup, also the two nested ones, or the items after it land at the
// wrong level. The PPI screens take five consecutive numbers from ID_PPI_SCREEN1, so the four
// after it must stay free for them.
constexpr MenuItem kFull[] = {
    Popup(L"&File"),
    {ID_UPLOAD, L"&Load from Xmtr to File"},
    {ID_DOWNLOAD, L"&Send to Xmtr from File"},
    Separator(),
    {ID_APP_EXIT, L"E&xit"},
    EndPopup(),

    Popup(L"&View"),
    {ID_PREFERENCES, L"&Preferences..."},
    {ID_INSTALLED_OPTIONS, L"Installed &Options..."},
    EndPopup(),

    Popup(L"&Connection"),
    {ID_CONNECT, L"&Connect To Device"},
    {ID_DISCONNECT, L"&Disconnect"},
    EndPopup(),

    Popup(L"C&orvane"),
    {ID_CONFIGURATION, L"&Configuration"},
    {ID_OUTPUT_LEVELS, L"&Output Levels"},
    {ID_PROCESS_VARIABLES, L"&Process Variables"},
    {ID_STATUS, L"&Status"},
    {ID_ALARM_LOG, L"Alarm &Log"},
    {ID_DIAGNOSTIC_INFORMATION, L"&Diagnostic Information"},
    Separator(),
    {ID_CAL_ZERO, L"&Zero Calibration"},
    {ID_TRIM_MA1, L"Milliamp &1 Trim"},
    {ID_TRIM_MA2, L"Milliamp &2 Trim"},
    {ID_CAL_DENSITY_POINT1, L"Density Cal - Point 1 (&Air)"},
    {ID_CAL_DENSITY_POINT2, L"Density Cal - Point 2 (&Water)"},
    {ID_CAL_FLOWING_DENSITY, L"Density Cal - &Flowing Density"},
    {ID_CAL_DENSITY_POINT3, L"Density Cal - Point &3 (Quarto)"},
    {ID_CAL_DENSITY_POINT4, L"Density Cal - Point &4 (Quarto)"},
    {ID_CAL_TEMPERATURE_OFFSET, L"Temp &Offset Cal"},
    {ID_CAL_TEMPERATURE_SLOPE, L"Temp &Slope Cal"},
    {ID_CAL_VISCOSITY_OFFSET, L"V&iscosity Offset Cal"},
    {ID_CAL_VISCOSITY_SLOPE, L"Viscosi&ty Slope Cal"},
    {ID_CAL_AOC, L"AOC Calib&ration"},
    Separator(),
    {ID_FIX_FREQUENCY, L"Fix &Freq Out"},
    {ID_FIX_MA1, L"Fix Milliamp &1"},
    {ID_FIX_MA2, L"Fix Milliamp &2"},
    {ID_FIX_DISCRETE_OUTPUT, L"Fix &Discrete Output"},
    {ID_READ_DISCRETE_INPUT, L"Read Discrete &Input"},
    {ID_READ_FREQUENCY_INPUT, L"Read F&req Input"},
    Separator(),
    {ID_API_TOTALIZER_CONTROL, L"API Totalizer Control"},
    {ID_ED_TOTALIZER_CONTROL, L"ED Totalizer Control"},
    {ID_TOTALIZER_CONTROL, L"T&otalizer Control"},
    {ID_CORE_PROCESSOR_DIAGNOSTICS, L"Core &Processor Diagnostics"},
    {ID_FINGER_PRINT, L"&Finger Print"},
    {ID_API_PROCESS_VARIABLES, L"API Process Variables"},
    {ID_ED_PROCESS_VARIABLES, L"ED Process Variables"},
    Popup(L"PP&I Variables"),
    {ID_PPI_SCREEN1, L"Screen &1"},
    {ID_PPI_SCREEN1 + 1, L"Screen &2"},
    {ID_PPI_SCREEN1 + 2, L"Screen &3"},
    {ID_PPI_SCREEN1 + 3, L"Screen &4"},
    {ID_PPI_SCREEN1 + 4, L"Screen &5"},
    EndPopup(),
    Separator(),
    {ID_RUN_BATCHER, L"&Run Batcher"},
    {ID_BATCHER_INVENTORIES, L"Batcher &Inventories"},
    {ID_RUN_FILLER, L"Run Filler"},
    Separator(),
    {ID_GAS_UNIT_CONFIGURATOR, L"Gas Unit Configurator"},
    Popup(L"Meter Verification"),
    {ID_METER_VERIFICATION, L"&Known Density Method"},
    {ID_STRUCTURAL_INTEGRITY, L"&Structural Integrity Method"},
    EndPopup(),
    {ID_ENTRAINED_GAS_ANALYZER, L"Entrained Gas Analyzer"},
    {ID_COMMISSIONING_WIZARD, L"Commissioning Wizard"},
    EndPopup(),

    Popup(L"&Tools"),
    {ID_OPTIONS, L"Options..."},
    EndPopup(),

    Popup(L"P&lug-ins"),
    {ID_DATA_LOGGER, L"&Data Logger"},
    {ID_DEVICE_DATA_CAPTURE, L"Device Data &Capture"},
    {ID_CUSTODY_TRANSFER, L"Enable/Disable &Custody Transfer"},
    EndPopup(),

    Popup(L"&Help"),
    {ID_HELP_INDEX, L"&Help Topics"},
    {ID_APP_ABOUT, L"&About Corvane..."},
    EndPopup(),
};

// One model lacks some commands and calibrates density in one step.
constexpr int kLacking[] = {ID_ALARM_LOG,  ID_API_TOTALIZER_CONTROL,  ID_ED_TOTALIZER_CONTROL,
                            ID_RUN_FILLER, ID_ENTRAINED_GAS_ANALYZER, ID_COMMISSIONING_WIZARD};
// Each id in kLacking must stand there once and occur exactly once in kFull, since the array size
// is the difference of the two counts. With an unknown or repeated id in kLacking, more items
// would be copied than fit, which the compiler rejects in a constant expression. An id that stood
// twice in kFull would leave an empty item at the end.
constexpr auto kReduced = [] {
    std::array<MenuItem, std::size(kFull) - std::size(kLacking)> items{};
    std::copy_if(std::begin(kFull), std::end(kFull), items.begin(), [](const MenuItem& item) {
        return std::find(std::begin(kLacking), std::end(kLacking), item.id) == std::end(kLacking);
    });
    // Swapped in place after the copy, so position and item count stay as they are. The doubled
    // ampersand shows as one; a single one would mark an access key.
    for (MenuItem& item : items)
        if (item.id == ID_CAL_FLOWING_DENSITY)
            item = {ID_CAL_DENSITY_DUAL_POINT, L"Density Cal - &Dual Point (Air && Water)"};
    return items;
}();

constexpr MenuTemplate kMenus[] = {{128, kFull}, {130, kReduced}};
// The comma expression exists to run AddMenus; the value itself is always true. kMenus is
// constexpr, so it is ready by then.
const bool g_known = (AddMenus(kMenus), true);
}  // namespace
