#pragma once
#include "client/device/kinds/groupbase.h"

namespace CurveTableDialog {
enum Id : int {
    SelectedCurve = 1551,
    FitOrder = 1536,
    FitResult = 1555,
    Accuracy = 1508,
    AccuracyUnit = 1510,
    AccuracyDensityUnit = 1544,
    TemperatureUnit = 1098,
    DensityUnit = 1460,
    ReferenceBox = 1553,
    ReferenceLabel = 1554,
    Reference = 1526,
    ReferenceUnit = 1461,
    ReferenceDensityUnit = 1462,
    SpecialLabel = 1548,
    SpecialUnit = 1560,
};

using Cells = int[6];
inline constexpr Cells kTemperatures = {1512, 1513, 1514, 1515, 1516, 1532};  ///< by row; the others by column
inline constexpr Cells kConcentrations = {1517, 1518, 1519, 1520, 1521, 1533};
inline constexpr Cells kDensities[] = {
    {1482, 1483, 1484, 1485, 1486, 1495}, {1487, 1488, 1489, 1832, 1491, 1509}, {1492, 1493, 1494, 1490, 1496, 1535},
    {1497, 1498, 1499, 1500, 1501, 1545}, {1502, 1503, 1504, 1505, 1506, 1546}, {1507, 1528, 1529, 1530, 1531, 1547},
};
inline constexpr Cells kReferenceConcentrations = {1511, 1522, 1523, 1524, 1525, 1537};
inline constexpr Cells kReferenceDensities = {1527, 1534, 1539, 1540, 1541, 1538};
inline constexpr Cells kSpecialDensities = {1549, 1550, 1552, 1556, 1558, 1559};
}  // namespace CurveTableDialog

inline constexpr KindFacts kConfigEDTab2Kind{L"ED-TAB2", Modbus};
using ConfigEDTab2Group = GroupOf<kConfigEDTab2Kind, INothing, class QorGroupConfigEDTab2>;
using ConfigEDTab2NickelGroup = GroupOf<kConfigEDTab2Kind, INothing, class QorGroupConfigEDTab2Nickel>;
