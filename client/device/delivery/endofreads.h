// For whoever doesn't wait for the routine reads (RoutineRead): the connection ends, or a page wants the line.
#pragma once

void EndRoutineReads(bool);   ///< nests; false: they may go on
bool IsRoutineRead();         ///< one is under way on this thread
bool AreRoutineReadsEnded();  ///< that is this thread's read too

/// While it lives, the thread's read may be ended by whoever wants the line (ServerGroup::EndRead).
struct YieldingRead {
    YieldingRead();
    YieldingRead(const YieldingRead&) = delete;
    ~YieldingRead();
    static bool IsUnderWay();  ///< on this thread
};
