// Transmitters and their lines, for what is measured on every screen.
#pragma once
#include "tests/client/views/technician.h"

// The name becomes part of a GoogleTest parameter name, so it must be unique and made of letters,
// digits and underscores.
struct Case {
    const char* name;
    int type, revision;
    Technician::Line line;
};
// Tests that run over this table take in a new row by themselves; closing.cpp runs each row twice,
// with silence and with late answers.
inline constexpr Case kCases[] = {{"KavikcModbus", DeviceType::Kavikc, 50, Technician::ModbusRtu},
                                  {"KavikcHart", DeviceType::Kavikc, 50, Technician::HartRs485},
                                  {"PikeModbus", DeviceType::Pike, 70, Technician::ModbusRtu},
                                  {"PikeHart", DeviceType::Pike, 70, Technician::HartRs485},
                                  {"TarnModbus", DeviceType::Tarn, 36, Technician::ModbusRtu},
                                  {"TarnHart", DeviceType::Tarn, 36, Technician::HartRs485},
                                  {"FjordFillingModbus", DeviceType::FjordFilling, 30, Technician::ModbusRtu}};
