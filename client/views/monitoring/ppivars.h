/*
 * Describes the five display screens of four variables each for both the view and the device
 * groups. kRows gives the controls by screen and place, and PlaceOf turns a display variable into
 * such a place. Through IPpiVars the view learns which variable code stands at a place. Each
 * screen has its own kind and group.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace PpiVarsDialog {
enum Id : int {};  // 60 alike: by their place
// The constructor casts plain numbers to Id, so kRows can be written as bare triples.
struct Row {
    Id name, value, unit;
    constexpr Row(int n, int v, int u) : name(Id(n)), value(Id(v)), unit(Id(u)) {}
};
// Look ids up here, don't calculate them: the fourth value on screen 3 is 2104, and 2076 belongs
// to screen 4.
inline constexpr Row kRows[5][4] = {
    // the display's five screens
    {{2049, 2048, 2028}, {2051, 2055, 2030}, {2050, 2054, 2029}, {2052, 2053, 2031}},
    {{2057, 2061, 2065}, {2058, 2062, 2066}, {2059, 2063, 2067}, {2060, 2064, 2068}},
    {{2069, 2073, 2077}, {2070, 2074, 2078}, {2071, 2075, 2079}, {2072, 2104, 2080}},
    {{2081, 2076, 2088}, {2082, 2085, 2089}, {2083, 2086, 2090}, {2084, 2087, 2091}},
    {{2092, 2096, 2100}, {2093, 2097, 2101}, {2094, 2098, 2102}, {2095, 2099, 2103}},
};
/// Where the display's variable 1 to 20 stands on a screen; -1: on another one.
constexpr int PlaceOf(int variable, int screen) {
    // Both arguments count from 1, the result from 0. Variable 10 on screen 3 gives 10 - 8 - 1 =
    // 1; variable 13 gives 4 there and so -1.
    const int place = variable - 4 * (screen - 1) - 1;
    return place >= 0 && place < 4 ? place : -1;
}
}  // namespace PpiVarsDialog

struct IPpiVars : GroupInterface {
    // The number runs through all screens, so screen 2 starts at 5.
    virtual int GetDisplayVariableCode(int /*variable*/) { return -1; }  ///< 1 to 20; a screen has four of them
};
inline constexpr KindFacts kPpiVarsScreen1PikeKind{L"PPIVARS_SCREEN1", Modbus};
using PpiVarsScreen1PikeGroup =
    GroupOf<kPpiVarsScreen1PikeKind, IPpiVars, class QorGroupPpiVarsScreen1Pike, class HartQorGroupPpiVarsScreen1Pike>;

inline constexpr KindFacts kPpiVarsScreen2PikeKind{L"PPIVARS_SCREEN2", Modbus};
using PpiVarsScreen2PikeGroup =
    GroupOf<kPpiVarsScreen2PikeKind, IPpiVars, class QorGroupPpiVarsScreen2Pike, class HartQorGroupPpiVarsScreen2Pike>;

inline constexpr KindFacts kPpiVarsScreen3PikeKind{L"PPIVARS_SCREEN3", Modbus};
using PpiVarsScreen3PikeGroup =
    GroupOf<kPpiVarsScreen3PikeKind, IPpiVars, class QorGroupPpiVarsScreen3Pike, class HartQorGroupPpiVarsScreen3Pike>;

inline constexpr KindFacts kPpiVarsScreen4PikeKind{L"PPIVARS_SCREEN4", Modbus};
using PpiVarsScreen4PikeGroup =
    GroupOf<kPpiVarsScreen4PikeKind, IPpiVars, class QorGroupPpiVarsScreen4Pike, class HartQorGroupPpiVarsScreen4Pike>;

inline constexpr KindFacts kPpiVarsScreen5PikeKind{L"PPIVARS_SCREEN5", Modbus};
using PpiVarsScreen5PikeGroup =
    GroupOf<kPpiVarsScreen5PikeKind, IPpiVars, class QorGroupPpiVarsScreen5Pike, class HartQorGroupPpiVarsScreen5Pike>;
