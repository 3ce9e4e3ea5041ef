/*
 * Turns what a control shows into the requested value of its item. TakeControlValue picks the way
 * by the control's dynamic type, and a helper for lists, texts or dates checks the input before
 * the item gets it. Input that can't be taken comes back as a result code.
 */
#include "client/shell/screen/controlvalue.h"
#include "client/device/displays/numberdisplays.h"
#include "shared/qorfault/typednumber.h"
#include "shared/qortools/numbers.h"
#include "shared/qortools/texts.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qordatetimectrl.h"
#include "shared/qorwidgets/qoredit.h"

namespace {
DWORD TakeSelection(ClientSideItem& item, const CTextList& list) {
    const int selected = list.GetCurSel();
    if (selected < 0) return QOR_E_VALUE_OUT_OF_RANGE;
    VARIANT code(std::int32_t(list.GetItemData(selected)));
    // The entry's code takes the type of the item's present value, or VT_I2 while there is none. A
    // code that doesn't fit, such as 300 for a VT_UI1, fails to convert and is refused.
    const VARTYPE type = item.GetValue().vt;
    if (FAILED(VariantChangeType(code, code, type == VT_EMPTY || type == VT_NULL ? VT_I2 : type)))
        return QOR_E_VALUE_OUT_OF_RANGE;
    item.SetRequestedValue(code);
    return 0;
}

DWORD TakeText(ClientSideItem& item, const CString& text) {
    if (item.GetValue().vt == VT_BSTR) return item.SetText(text);
    const bool isClear = text != QorUtility::NanText() && !QorUtility::IsAmbiguousNumber(text);  // files need the NaN
    const DWORD result = isClear ? item.SetText(text) : QOR_E_VALUE_OUT_OF_RANGE;
    // Only an out-of-range result is replaced by the closer reason from WhyRefused; other results
    // pass unchanged.
    return result == QOR_E_VALUE_OUT_OF_RANGE ? WhyRefused(text) : result;
}
DWORD TakeDate(ClientSideItem& item, const QorDateTimeCtrl& control) {
    COleDateTime date;
    const auto* part = item.ShownBy<ShowDatePart>();
    if (!part || !control.GetTime(date) || date.GetStatus() != COleDateTime::valid) return QOR_E_VALUE_OUT_OF_RANGE;
    const SYSTEMTIME t = date.GetAsSystemTime();
    // One byte counted from 1900 reaches 2155, so 2156 is refused.
    if (t.wYear < 1900 || t.wYear > 1900 + 255) return QOR_E_VALUE_OUT_OF_RANGE;  // a year has one byte
    return item.SetText(Format(L"%d", part->Encode(t.wYear, t.wMonth, t.wDay)));
}
}  // namespace

DWORD TakeControlValue(ClientSideItem& item, CWnd& control) {
    if (auto* list = dynamic_cast<CTextList*>(&control)) return TakeSelection(item, *list);
    if (auto* edit = dynamic_cast<QorEdit*>(&control)) return TakeText(item, edit->GetWriteText());
    if (auto* box = dynamic_cast<QorGroupBox*>(&control)) return item.SetText(Format(L"%d", box->GetWriteValue()));
    if (auto* button = dynamic_cast<QorButton*>(&control)) return item.SetText(Format(L"%d", button->GetCheck()));
    if (auto* date = dynamic_cast<QorDateTimeCtrl*>(&control)) return TakeDate(item, *date);
    return QOR_E_NOT_SUPPORTED;
}
