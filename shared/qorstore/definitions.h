// What the client keeps of its database: one query for each definition.
#pragma once
#include "platform/base/text.h"
#include <vector>

struct CacheRecordDef {
    CString name;   ///< by which the client asks
    CString key;    ///< column that keys the records
    CString query;  ///< see ParseSQL
};
/// Puts the transmitter into $TRANSMITTER_TYPE$, $REVISION_MINUS_ONE$ and $REVISION_PLUS_ONE$.
CString ParseSQL(CString query, int type, int revision);

/// In the order in which they are searched, with the texts of a language.
std::vector<CacheRecordDef> MakeCacheDefinitions(int language);
