// Data exchange between a dialog's controls and its members: void DoDataExchange(CDataExchange& dx) override.
// A value that is refused is shown to the user once, gets the focus, and ends the exchange.
#pragma once
#include "platform/ui/controls.h"
#include <concepts>
#include <limits>

class Module;
extern const Module ExchangeTexts;  ///< in the user's language when the program's language pack has them

class CDataExchange {
public:
    CWnd& m_dlg;
    const bool m_bSaveAndValidate;
    [[noreturn]] void Fail(int id, const CString& message);
};

/// `member` takes over the control: from now on its class answers for it.
void DDX_Control(CDataExchange&, int id, CWnd& member);

void DDX_Text(CDataExchange&, int id, CString&);
void DDX_Text(CDataExchange&, int id, double&);                   ///< in the user's number format
double ParseNumber(CDataExchange&, int id, const CString& text);  ///< in "C" form; refuses anything else
void DDX_Integer(CDataExchange&, int id, long long& value, long long min, long long max);
/// Refuses what isn't wholly a number of this type.
template <std::integral T>
void DDX_Text(CDataExchange& dx, int id, T& value) {
    static_assert(sizeof(T) < 8, "use a 32-bit type");
    long long v = static_cast<long long>(value);
    DDX_Integer(dx, id, v, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
    value = static_cast<T>(v);
}
void DDX_Check(CDataExchange&, int id, int&);
void DDX_Radio(CDataExchange&, int first, int& index);  ///< of the first button's box; -1: none is on
void DDX_CBIndex(CDataExchange&, int id, int&);

void DDV_MaxChars(CDataExchange&, int id, const CString&, int max);
void DDV_MinMaxInt(CDataExchange&, int id, int value, int min, int max);
void DDV_MinMaxDouble(CDataExchange&, int id, double value, double min, double max);
