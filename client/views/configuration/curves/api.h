/*
 * Declares the control ids of the API page and the questions by which the page learns a
 * transmitter's table code, units and reference temperature.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace ApiDialog {
enum Id : int {
    Letters = 1447,
    LetterA = 1425,
    LetterB = 1426,
    LetterC = 1383,
    LetterD = 1427,
    UnknownLetter = 1433,
    Expansion = 1432,
    ExpansionUnit = 1443,
    Families = 1448,
    DegreesApi = 1428,
    RelativeDensity = 1429,
    Metric = 1430,
    UnknownFamily = 1434,
    Reference = 1431,
    ReferenceUnit = 1444,
    // Hidden: what follows from the choice
    TemperatureUnitCode = 1451,
    TableCode = 1452,
    DensityUnitCode = 1453,
    ReferenceValue = 1454,
    ReferenceUnitCode = 3002,
};
}  // namespace ApiDialog

struct IConfigAPI : GroupInterface {
    // -1 is no sum of a letter's part and a family's, so a group that doesn't override this makes
    // the page show its two "Unknown" radios.
    virtual int GetApiTableType() { return -1; }
    virtual int GetApiReferenceTemperatureUnit() { return -1; }
    virtual int GetDensityUnit() { return -1; }
    virtual float GetApiReferenceTemperature() { return -1; }
};
inline constexpr KindFacts kConfigAPIKind{L"API"};
using ConfigAPIGroup = GroupOf<kConfigAPIKind, IConfigAPI, class QorGroupConfigAPI, class HartQorGroupConfigAPI>;
