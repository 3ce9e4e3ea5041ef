// The transmitter shows one enhanced-density curve at a time, and of its table one cell: index registers choose them.
#pragma once
#include "client/device/kinds/groupbase.h"
#include <bit>

namespace Curve {
inline constexpr Register kLock = "b00085_EnableLockedEDCurves", kMode = "wnc40524_EnhancedDensityMode",
                          kActive = "wnc40523_ActiveCalculationCurve", kResetAll = "b00249_ResetAllEDCurveInformation",
                          kDensityUnit = "wnc40040_DensityUnitCode", kTemperatureUnit = "wnc40041_TemperatureUnitCode",
                          kFitOrder = "wnc40564_MaxCurveFitOrder";
inline constexpr Register kIndex = "wnc40527_CurveConfigurationIndex", kRowIndex = "wnc40528_CurveNTemperatureIndex",
                          kColumnIndex = "wnc40529_CurveNConcentrationIndex";
// Of the curve
inline constexpr Register kName = "str40557_CurveNName_Str12", kReference = "sfp40545_CurveNRefTemp",
                          kWaterTemperature = "sfp40547_CurveNSGWaterRefTemp",
                          kWaterDensity = "sfp40549_CurveNSGWaterRefDensity",
                          kAlarmLimit = "sfp40555_CurveNExtrapolationAlarmLimit", kSlope = "sfp40551_CurveNSlopeTrim",
                          kOffset = "sfp40553_CurveNOffsetTrim", kUnit = "wnc40570_CurveNConcUnitsCode",
                          kUnitText = "str40573_CurveNConcUnits_Str8",
                          kHasSpecialDensities = "w42788_CurveNEnableSpecialDensityCurve",
                          kSpecialDensityUnit = "wnc42787_CurveNSpecialDensityUnitsCode";
// Of a row, a cell and a column
inline constexpr Register kTemperature = "sfp40531_CurveN5x5TemperatureXValue",
                          kDensity = "sfp40533_CurveN5x5DensityAtTempXConcY",
                          kConcentration = "sfp40537_CurveN5x5ConcYValue",
                          kReferenceConcentration = "sfp40543_CurveN5x1ConcYValue",
                          kReferenceDensity = "sfp40539_CurveN5x1DensityAtConcY",
                          kSpecialDensity = "sfp42783_CurveNSpecialDensityAtConcY";

inline constexpr int kRows = 6, kColumns = 6;
inline constexpr int kStandardColumns = 5;  ///< of a standard core's table; the reference row has all

/// One value of a curve.
struct Place {
    static constexpr int Any = -1;
    Register name;
    int row = Any, column = Any;
    bool IsShownWith(const Place& o) const {  ///< no index has to be moved
        return (row == o.row || row == Any || o.row == Any) && (column == o.column || column == Any || o.column == Any);
    }
};

/// Of a cell that isn't used: the transmitter's own not-a-number.
inline VARIANT Unused() { return VARIANT(std::bit_cast<float>(0x7FA00000)); }

/// Table "EDMode": what the curves derive.
enum Mode : int { DensityAtReference = 1, SpecificGravity = 2, LastMode = 8 };
}  // namespace Curve
