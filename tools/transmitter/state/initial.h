// What a transmitter's memory holds when it leaves the factory.
#pragma once
#include <string_view>

/// By the name of a HART field or of a register without its number ("FlowDirectionCode"). Numbers that matter are
/// listed; any other gets one of its own, made from its name, so that a mix-up of two shows.
double InitialNumber(std::string_view prefix, std::string_view name);
std::string_view InitialText(std::string_view name);
std::string_view MeaningOf(std::string_view registerName);  ///< the text behind the number
