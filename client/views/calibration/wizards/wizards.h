#pragma once
#include "client/device/kinds/groupbase.h"

namespace GasDialog {
enum Id : int {
    TimeUnit = 1807,
    MassUnit = 1808,
    VolumeUnit = 1809,
    FlowLabel = 1810,
    TotalLabel = 1811,
    ByGas = 1812,
    ByMolarMass = 1813,
    ByDensity = 1814,
    Gas = 1815,
    MolarMass = 1816,
    Density = 1817,
    DensityUnit = 2401,
    Temperature = 1818,
    TemperatureUnit = 1010,
    Pressure = 1819,
    PressureUnit = 1122,
    Summary = 1820,
    MassPerVolume = 1821,
    VolumePerMass = 1822,
};
}

namespace CommissioningDialog {
enum Id : int { Model = 1830, Tag, SensorSerial, ChannelA, ChannelB, ChannelC, Choice, Caption };
}

inline constexpr KindFacts kGasStartKind{L"GAS_UNIT_CONFIGURATOR_START", Modbus | Hart};
using GasStartGroup = GroupOf<kGasStartKind, INothing, class QorGroupGasStart, class HartQorGroupGasStart>;

struct IGasSummary : GroupInterface {
    virtual DWORD WriteSpecialMassUnits(int /*baseMassUnit*/, double /*conversionFactor*/, int /*baseTimeUnit*/,
                                        const CString& /*totalLabel*/, const CString& /*flowLabel*/) {
        return kNotOffered;
    }
};
inline constexpr KindFacts kGasSummaryKind{L"GAS_UNIT_CONFIGURATOR_SUMMARY", Modbus | Hart};
using GasSummaryGroup = GroupOf<kGasSummaryKind, IGasSummary, class QorGroupGasSummary, class HartQorGroupGasSummary>;

inline constexpr KindFacts kGasCfgGasPropKind{L"GAS_CFG_PROP", Modbus | Hart};
using GasCfgGasPropGroup =
    GroupOf<kGasCfgGasPropKind, INothing, class QorGroupGasCfgGasProp, class HartQorGroupGasCfgGasProp>;

struct IGasCfgSummary : GroupInterface {
    virtual DWORD WriteGasDensity(float) { return kNotOffered; }  ///< in the transmitter's unit
};
inline constexpr KindFacts kGasCfgSummaryKind{L"GAS_CFG_SUMMARY", Modbus | Hart};
using GasCfgSummaryGroup =
    GroupOf<kGasCfgSummaryKind, IGasCfgSummary, class QorGroupGasCfgSummary, class HartQorGroupGasCfgSummary>;

inline constexpr KindFacts kCWPropertyPage1Kind{L"H_CW_PROPERTYPAGE1", Modbus | Hart};
using CWPropertyPage1Group = GroupOf<kCWPropertyPage1Kind, INothing, class QorGroupCWPropertyPage1, NoGroup>;

struct ICWChannel : GroupInterface {
    virtual DWORD WriteChannelVariableCode(int /*code*/) { return 1; }  ///< 1: the page writes it later
};
inline constexpr KindFacts kCWChannelPropertyPage1Kind{L"H_CWCHANNEL_PROPERTYPAGE1", Modbus | Hart};
using CWChannelPropertyPage1Group =
    GroupOf<kCWChannelPropertyPage1Kind, ICWChannel, class QorGroupCWChannelPropertyPage1, NoGroup>;

inline constexpr KindFacts kCWChannelPropertyPage2Kind{L"H_CWCHANNEL_PROPERTYPAGE2", Modbus | Hart};
using CWChannelPropertyPage2Group =
    GroupOf<kCWChannelPropertyPage2Kind, ICWChannel, class QorGroupCWChannelPropertyPage2, NoGroup>;

inline constexpr KindFacts kCWChannelPropertyPage3Kind{L"H_CWCHANNEL_PROPERTYPAGE3", Modbus | Hart};
using CWChannelPropertyPage3Group =
    GroupOf<kCWChannelPropertyPage3Kind, ICWChannel, class QorGroupCWChannelPropertyPage3, NoGroup>;

inline constexpr KindFacts kCWChannelPropertyPage4Kind{L"H_CWCHANNEL_PROPERTYPAGE4", Modbus | Hart};
using CWChannelPropertyPage4Group =
    GroupOf<kCWChannelPropertyPage4Kind, ICWChannel, class QorGroupCWChannelPropertyPage4, NoGroup>;

inline constexpr KindFacts kCWChannelPropertyPage5Kind{L"H_CWCHANNEL_PROPERTYPAGE5", Modbus | Hart};
using CWChannelPropertyPage5Group =
    GroupOf<kCWChannelPropertyPage5Kind, ICWChannel, class QorGroupCWChannelPropertyPage5, NoGroup>;

inline constexpr KindFacts kCWChannelPropertyPage6Kind{L"H_CWCHANNEL_PROPERTYPAGE6", Modbus | Hart};
using CWChannelPropertyPage6Group =
    GroupOf<kCWChannelPropertyPage6Kind, ICWChannel, class QorGroupCWChannelPropertyPage6, NoGroup>;

inline constexpr KindFacts kCWChannelPropertyPage7Kind{L"H_CWCHANNEL_PROPERTYPAGE7", Modbus | Hart};
using CWChannelPropertyPage7Group =
    GroupOf<kCWChannelPropertyPage7Kind, ICWChannel, class QorGroupCWChannelPropertyPage7, NoGroup>;
