/*
 * Names a unit by its code alone: 200 gives "Unit 200", while 0, negative codes and those from 250
 * up give an empty text.
 */
#include "client/shell/screen/unknownunit.h"
#include "client/texts/clienttexts.h"

static const ClientText IDS_UNKNOWN_UNIT(L"Unit %s");

CString NameUnknownUnit(int code) {
    constexpr int kFirstReserved = 250;  // "not used", "none"
    return code > 0 && code < kFirstReserved ? FillText(LoadString(IDS_UNKNOWN_UNIT), {std::to_wstring(code)})
                                             : CString();
}
