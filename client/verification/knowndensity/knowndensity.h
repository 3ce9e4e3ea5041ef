// The known-density wizard: the sensor holds a fluid whose density is known, and has to measure just that.
#pragma once
#include "client/verification/evaluation/collection.h"
#include "client/verification/evaluation/densityerrors.h"
#include "client/verification/wizard/wizard.h"

struct KnownDensityVerification : Verification {
    KnownDensityTest test;
    SpcReference reference = SpcReference::Keep;
    Collection collection;
    CString sampledFluid;
    CString viewedFluid;
    bool mayHideDensity = false;  ///< the cutoff couldn't be set to 0: a density of 0 is no measurement
    // From the results to the report
    std::optional<KnownDensityTest> newest;  ///< the new test, or the last one of those that are viewed
    DensityErrors errors;
};

std::unique_ptr<WizardPage> NewMeterPage(KnownDensityVerification&);
std::unique_ptr<WizardPage> NewDefinitionPage(KnownDensityVerification&);
std::unique_ptr<WizardPage> NewRunPage(KnownDensityVerification&);
std::unique_ptr<WizardPage> NewResultsPage(KnownDensityVerification&);
