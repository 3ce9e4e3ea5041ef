#pragma once

namespace ViscosityDialog {
enum Id : int {
    ViscosityUnits = 1781,
    CalFactor = 1776,
};
}
