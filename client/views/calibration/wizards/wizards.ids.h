#pragma once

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
