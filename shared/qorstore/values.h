#pragma once
#include "platform/data/dbvariant.h"

namespace QorUtility {
CString toString(const CDBVariant&);  ///< as the client compares and shows database values
}
