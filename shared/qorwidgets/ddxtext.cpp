#include "shared/qorwidgets/ddxtext.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/typednumber.h"
#include "shared/qortools/numbers.h"
#include "shared/qortools/texts.h"
#include <cmath>

template <class T>
static void Exchange(CDataExchange& dx, int id, T& value) {
    if (!dx.m_bSaveAndValidate || !dx.m_dlg.GetDlgItemText(id).empty()) ::DDX_Text(dx, id, value);
}
void QorUtility::DDX_Text(CDataExchange& dx, int id, CString& value) { Exchange(dx, id, value); }
void QorUtility::DDX_Text(CDataExchange& dx, int id, UINT& value) { Exchange(dx, id, value); }

static void Read(CDataExchange& dx, int id, double& value) {
    CString text = dx.m_dlg.GetDlgItemText(id);
    if (text.empty() || text == QorUtility::NanText()) return;
    QorUtility::TrimRight(text);
    text.erase(0, text.find_first_not_of(L' '));
    if (const DWORD why = WhyRefused(text); why != QOR_E_VALUE_OUT_OF_RANGE) dx.Fail(id, MessageOf(why));
    value = ParseNumber(dx, id, QorUtility::GetWriteFormatString(text));
}
void QorUtility::DDX_Text(CDataExchange& dx, int id, double& value) {
    if (dx.m_bSaveAndValidate)
        Read(dx, id, value);
    else
        ::DDX_Text(dx, id, value);
}
void QorUtility::DDX_Text(CDataExchange& dx, int id, float& value) {
    if (!dx.m_bSaveAndValidate)
        return dx.m_dlg.SetDlgItemText(id, std::isnan(value) ? NanText() : FormatDouble(value, 5, true));
    double number = value;
    Read(dx, id, number);
    constexpr double largest = std::numeric_limits<float>::max();
    if (!std::isnan(number)) DDV_MinMaxDouble(dx, id, number, -largest, largest);
    value = float(number);
}
