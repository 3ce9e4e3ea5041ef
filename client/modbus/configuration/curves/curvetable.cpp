/*
 * Binds two variants of the curve table page over a shared template. It uses the same curve
 * registers as the setup page but gives controls to the fit order, fit result and accuracy, and
 * holds the row, column and point registers without controls. The nickel variant adds the special
 * density registers.
 */
#include "client/device/displays/displays.h"
#include "client/views/configuration/curves/curveregisters.h"
#include "client/views/configuration/curves/curvetable.h"

using namespace Curve;
using namespace CurveTableDialog;

template <class Kind>
class CurveTableGroup : public Kind {
protected:
    CurveTableGroup() {
        this->bind(kIndex, {SelectedCurve});
        this->bind(kFitOrder, {FitOrder});
        this->bind(kReference, {Reference});
        this->bind("wnc30569_CurveNCurveFitResults", {FitResult});
        this->bind("sfp30571_CurveNCurveFitExpectedAccuracy", {Accuracy});
        // The concentration unit can come from the named code table or from text the user
        // supplied. The text is referred to by the id of kUnitText, which this constructor does
        // not bind itself; CurveSetupGroup binds it to SpecialUnit.
        this->bind(kUnit, {AccuracyUnit},
                   ShowUnitCode{{Units{L"EDConcentrationCode", ItemRef{nullptr, QorGroup::IdOf(kUnitText)}}}});
        // A single density unit register labels three places, so they cannot show different units.
        this->bind(kDensityUnit, {AccuracyDensityUnit, DensityUnit, ReferenceDensityUnit},
                   ShowUnitCode{L"DensityUnit"});
        this->bind(kTemperatureUnit, {TemperatureUnit, ReferenceUnit}, ShowUnitCode{L"TemperatureUnit"});
        for (const Register other : {kLock, kMode, kName, kRowIndex, kColumnIndex, kTemperature, kDensity,
                                     kConcentration, kReferenceConcentration, kReferenceDensity})
            this->bind(other);
    }
};

class QorGroupConfigEDTab2 : public CurveTableGroup<ConfigEDTab2Group> {};
class QorGroupConfigEDTab2Nickel : public CurveTableGroup<ConfigEDTab2NickelGroup> {
public:
    QorGroupConfigEDTab2Nickel() {
        // This unit is separate from kDensityUnit above, though both use the same DensityUnit
        // table.
        bind(kSpecialDensityUnit, {SpecialUnit}, ShowUnitCode{L"DensityUnit"});
        bind(kHasSpecialDensities);
        bind(kSpecialDensity);
    }
};

static const OfferGroups<QorGroupConfigEDTab2, QorGroupConfigEDTab2Nickel> offered;
