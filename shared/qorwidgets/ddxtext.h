// Exchange of values in the user's number format. Unlike the platform's, an emptied control leaves its member alone,
// and most numbers are only read: the control keeps the device's text.
#pragma once
#include "platform/ui/exchange.h"

namespace QorUtility {
void DDX_Text(CDataExchange&, int id, CString&);
void DDX_Text(CDataExchange&, int id, UINT&);
void DDX_Text(CDataExchange&, int id, double&);  ///< "NAN" leaves the member alone
void DDX_Text(CDataExchange&, int id, float&);
template <std::integral T>
void DDX_Text(CDataExchange& dx, int id, T& value) {
    if (dx.m_bSaveAndValidate && !dx.m_dlg.GetDlgItemText(id).empty()) ::DDX_Text(dx, id, value);
}
}  // namespace QorUtility
