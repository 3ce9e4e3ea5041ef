// Which alarms each status page shows, and where.
#pragma once
#include "catalogue/alarms.h"
#include "client/shell/screen/screens.h"

class QorTransmitter;

enum class Severity { Critical, Operational, Informational };
struct StatusColumns {
    std::vector<Alarm> left = {}, right = {};
};
struct StatusList {
    std::string_view page;
    Severity severity;
    StatusColumns (*columns)(const QorTransmitter&);
};
