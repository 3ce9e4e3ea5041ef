// The registers that say which variables the transmitter's own display shows.
#pragma once
#include "catalogue/modbuscatalogue.h"

// The order counts: variable n stands at index n - 1, and PpiVars takes four entries for each of
// its five screens. The registers can't be computed from the first one, since they run from 41117
// to 41131 for the first fifteen and go on at 41362 for the sixteenth.
inline constexpr Register kDisplayVariables[] = {
    "wnc41117_DisplayProcessVariable1",  "wnc41118_DisplayProcessVariable2",  "wnc41119_DisplayProcessVariable3",
    "wnc41120_DisplayProcessVariable4",  "wnc41121_DisplayProcessVariable5",  "wnc41122_DisplayProcessVariable6",
    "wnc41123_DisplayProcessVariable7",  "wnc41124_DisplayProcessVariable8",  "wnc41125_DisplayProcessVariable9",
    "wnc41126_DisplayProcessVariable10", "wnc41127_DisplayProcessVariable11", "wnc41128_DisplayProcessVariable12",
    "wnc41129_DisplayProcessVariable13", "wnc41130_DisplayProcessVariable14", "wnc41131_DisplayProcessVariable15",
    "wnc41362_DisplayProcessVariable16", "wnc41363_DisplayProcessVariable17", "wnc41364_DisplayProcessVariable18",
    "wnc41365_DisplayProcessVariable19", "wnc41366_DisplayProcessVariable20",
};
