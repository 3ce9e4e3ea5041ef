/*
 * Serves the pages of the commissioning wizard: the sensor's serial number, the types of channels
 * A to C, and one page for each variable or assignment to choose. The first two pages only show
 * what they read. The other six are the same template, in which the page's number picks the
 * register that is both shown and written.
 */
#include "client/device/displays/numberdisplays.h"
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/wizards/wizards.h"

using namespace CommissioningDialog;

class QorGroupCWPropertyPage1 : public CWPropertyPage1Group {
public:
    // The display has to swap the two 16-bit words of the number, which would otherwise come out
    // wrong.
    QorGroupCWPropertyPage1() { bind("dw40127_SensorSerialNumber", {SensorSerial}, ShowWordSwappedLong{}); }
};

class QorGroupCWChannelPropertyPage1 : public CWChannelPropertyPage1Group {
public:
    QorGroupCWChannelPropertyPage1() {
        // Each channel has its own table of type names, since the same code needn't mean the same
        // on another channel.
        bind("wnc41166_OutputChannelATypeAssignment", {ChannelA}, ShowUnitCode{L"ChAOutputType"});
        bind("wnc41167_OutputChannelBTypeAssignment", {ChannelB}, ShowUnitCode{L"ChBOutputType"});
        bind("wnc41168_OutputChannelCTypeAssignment", {ChannelC}, ShowUnitCode{L"ChCOutputType"});
    }
    // This page has no single variable to write, so it reports success without sending anything.
    DWORD WriteChannelVariableCode(int) override { return 0; }
};

// The order is that of the wizard's pages, starting with page 2. An entry inserted in the middle
// would shift the later pages to other registers.
static constexpr Register kChoices[] = {
    "wnc40012_PrimaryMAOVariableCode",     "wnc40013_SecondaryVariableCodeHART", "wnc40014_FreqPulseOutputVariableCode",
    "wnc40015_QuaternaryVariableCodeHART", "wnc41151_DiscreteOutput1Assignment", "wnc41176_DiscreteInput1Assignment",
};
// Page must be from 2 to 7, as there are six registers: page 2 takes kChoices[0], the primary
// variable, and page 7 takes kChoices[5], the discrete input.
template <class Kind, int Page>
class ChoiceGroup : public CalibrationGroup<Kind> {
public:
    // Bound without a display of its own and as an active item, unlike those of BindAction: the
    // page has to show the present choice before a new one is made.
    ChoiceGroup() { this->bind(kChoices[Page - 2], {Choice}); }
    // Sends the code as it comes; whether the transmitter takes it is told by the result.
    DWORD WriteChannelVariableCode(int code) override { return this->Send(kChoices[Page - 2], code); }
};
class QorGroupCWChannelPropertyPage2 : public ChoiceGroup<CWChannelPropertyPage2Group, 2> {};
class QorGroupCWChannelPropertyPage3 : public ChoiceGroup<CWChannelPropertyPage3Group, 3> {};
class QorGroupCWChannelPropertyPage4 : public ChoiceGroup<CWChannelPropertyPage4Group, 4> {};
class QorGroupCWChannelPropertyPage5 : public ChoiceGroup<CWChannelPropertyPage5Group, 5> {};
class QorGroupCWChannelPropertyPage6 : public ChoiceGroup<CWChannelPropertyPage6Group, 6> {};
class QorGroupCWChannelPropertyPage7 : public ChoiceGroup<CWChannelPropertyPage7Group, 7> {};

static const OfferGroups<QorGroupCWPropertyPage1, QorGroupCWChannelPropertyPage1, QorGroupCWChannelPropertyPage2,
                         QorGroupCWChannelPropertyPage3, QorGroupCWChannelPropertyPage4, QorGroupCWChannelPropertyPage5,
                         QorGroupCWChannelPropertyPage6, QorGroupCWChannelPropertyPage7>
    offered;
