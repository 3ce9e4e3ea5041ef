// Which alarms each status page shows, and where.
#pragma once
#include "catalogue/alarms.h"
#include <vector>

class QorTransmitter;

enum class Severity { Critical, Operational, Informational };
/// Counts for the status bar. So does the simulation, though it is informational: the measured values are made up.
constexpr bool IsFault(Alarm alarm, Severity severity) {
    return severity != Severity::Informational || alarm == Alarm::A132;
}
struct StatusColumns {
    std::vector<Alarm> left = {}, right = {};
};
struct StatusList {
    std::string_view page;  ///< a class; data/client/screens.txt says which models have it
    Severity severity;
    StatusColumns (*columns)(const QorTransmitter&);
};
std::span<const StatusList> AllStatusLists();
StatusColumns GetStatusColumns(Severity);  ///< of the connected transmitter's page
