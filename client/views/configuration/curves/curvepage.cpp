#include "client/views/configuration/curves/curvepage.h"
#include "client/shell/screen/telllater.h"
#include "client/texts/clienttexts.h"
#include "client/views/configuration/curves/curveregisters.h"
#include "platform/ui/app.h"
#include "shared/qortools/messagebox.h"

namespace {
const ClientText IDS_CONFIG_ED(10035, L"Configuration - ED");
const ClientText IDS_OTHER_CURVE(
    L"The transmitter has another curve selected by now. Nothing more was written for the former one.");
const ClientText IDS_CURVE_NOT_PUT_BACK(
    L"The transmitter may not have returned to the former curve after the names were read. Check which curve is being "
    L"configured.");
}  // namespace

CurvePage::CurvePage(const DialogTemplate& t, GROUP_POINTER_WRAPPER* wrapper) : ConfigPage(t, IDS_CONFIG_ED, wrapper) {}

void CurvePage::ReadNamesAndValues(std::initializer_list<QorCodeCombo*> boxes) {
    const CWaitCursor wait;
    const ScanPause pause(*this);
    {
        const ProcessingToken token = TakeToken(this);
        if (!m_helper.FillCurveNameCombos(boxes)) TellLater(*this, IDS_CURVE_NOT_PUT_BACK);
    }
    GetGroup()->SetDisplayHold({});  // the read outdates what a scan has seen of the other curves
    ReadValues();
}

std::vector<CurvePage*> CurvePage::BothTabs() const {
    std::vector<CurvePage*> tabs;
    for (int i = 0; i < GetSheet()->GetPageCount(); ++i)
        if (auto* tab = dynamic_cast<CurvePage*>(GetSheet()->GetPage(i))) tabs.push_back(tab);
    return tabs;
}
CString CurvePage::ListEdits() const {
    CString list;
    for (const CurvePage* tab : BothTabs()) {
        CString entered;
        for (const int id : tab->ControlsOfCurve())
            if (tab->IsHot({id})) entered += (entered.empty() ? L": \"" : L", \"") + tab->GetDlgItemText(id) + L"\"";
        if (!entered.empty()) list += L"\n" + tab->GetTitle() + entered;
    }
    return list;
}
void CurvePage::DropEditsOfCurve() {
    for (CurvePage* tab : BothTabs()) tab->DropEdits(tab->ControlsOfCurve());
}

bool CurvePage::IsStillSelected(int curve) {
    DWORD failure = 0;
    {
        const CWaitCursor wait;
        const ProcessingToken token = TakeToken(this);
        failure = GetGroup()->ReadItemById(QorGroup::IdOf(Curve::kIndex));
    }
    if (!failure && GetGroup()->ValueOf(Curve::kIndex) == curve) return true;
    if (failure || (failure = ReadValues())) return Report(failure), false;  // it shows that other one
    QorUtility::QorMessageBox(GetSafeHwnd(), IDS_OTHER_CURVE, {}, MB_ICONEXCLAMATION);
    return false;
}
