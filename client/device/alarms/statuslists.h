// Which alarms each status page shows, and where. Those of the first two count for the status bar.
#pragma once
#include "catalogue/alarms.h"
#include <vector>

class QorTransmitter;

enum class Severity { Critical, Operational, Informational };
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
