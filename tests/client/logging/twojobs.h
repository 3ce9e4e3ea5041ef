// A log beside another job: both want the line, and both get their due.
#pragma once
#include "tests/client/logging/logging.h"

struct TwoJobs : Logging {
    enum Job { AlarmLog, Save, Send, CaptureOpens, TriggerChosen };
    struct Course {
        double seconds;     ///< that the job took
        int records;        ///< meanwhile
        int changes;        ///< of the flow, likewise
        double longestGap;  ///< between two of them, in seconds
    };
    /// Connects over Modbus, and logs a flow that changes all the time. `paced`: at intervals of half a second, as on a
    /// real line, where a flow stays for 0.7 s; else all goes much faster.
    Course LogBeside(Job, bool timed, bool paced);

private:
    void Do(Job);
    void Transfer(int command);
};
