#include "client/views/configuration/curves/curvepage.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/app.h"

namespace {
enum : DWORD { IDS_CONFIG_ED = 10035 };
constexpr ResourceText kTexts[] = {{IDS_CONFIG_ED, L"Configuration - ED"}};
const TextTable texts(ClientTexts, kTexts);
}  // namespace

CurvePage::CurvePage(const DialogTemplate& t, GROUP_POINTER_WRAPPER* wrapper) : ConfigPage(t, IDS_CONFIG_ED, wrapper) {}

void CurvePage::ReadNamesAndValues(std::initializer_list<QorCodeCombo*> boxes) {
    const CWaitCursor wait;
    {
        const ProcessingToken token = TakeToken(this);
        m_helper.FillCurveNameCombos(boxes);
    }
    GetGroup()->SetDisplayHold({});  // the read outdates what a scan has seen of the other curves
    ReadValues();
}
