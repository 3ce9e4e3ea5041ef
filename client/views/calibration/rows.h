// What the screens of this room are made of.
#pragma once
#include "client/shell/page/pagerows.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/ddxtext.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <cmath>

constexpr Line AlarmLight(Control label, int lamp) { return Row(label, Ctl<QorOnOffPic>(lamp)); }
constexpr Line ActivityLight(Control label, int lamp) { return Row(label, Ctl<QorActivityPic>(lamp)); }
constexpr Line Paragraph(int id, const wchar_t* text = L"") { return Row({id, text, Note}); }
/// For what the user types and the transmitter doesn't hold.
constexpr Control entry(int id) { return Ctl<CEdit>(id); }

/// Only reads. Refuses what isn't wholly a finite number, an empty text too.
inline void DDX_Number(CDataExchange& dx, int id, float& value) {
    if (!dx.m_bSaveAndValidate) return;
    value = NAN;
    QorUtility::DDX_Text(dx, id, value);
    if (std::isnan(value)) ParseNumber(dx, id, L"");
}
