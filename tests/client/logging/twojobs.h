// A log beside another job: both want the line, and both get their due.
#pragma once
#include "tests/client/logging/logging.h"

struct TwoJobs : Logging {
    enum Job { AlarmLog, Save, Send, CaptureOpens, TriggerChosen };
    struct Course {
        double seconds;     ///< that the job took
        int records;        ///< meanwhile
        double longestGap;  ///< between two of them, in seconds
    };
    /// Connects over Modbus, and logs a flow that changes all the time. `paced`: each half second, as on a real line;
    /// else all goes ten times as fast.
    Course LogBeside(Job, bool timed, bool paced);

private:
    void Do(Job);
    void Transfer(int command);
};
