// For whoever ends a connection and doesn't wait for the routine reads (RoutineRead).
#pragma once

void EndRoutineReads(bool);   ///< nests; false: they may go on
bool IsRoutineRead();         ///< one is under way on this thread
bool AreRoutineReadsEnded();  ///< that is this thread's read too
