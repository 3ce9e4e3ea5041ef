// Wend and Sorn measure mass or volume, as they are set up: their user sees "Flow Rate" for "Mass Flow Rate".
#pragma once
#include "platform/base/text.h"

CString DisplayName(const CString& databaseName);  ///< for the connected transmitter
CString DatabaseName(const CString& displayName);  ///< whichever transmitter showed it, in any language
