// What has been changed in the meter since the sensor's previous test.
#pragma once
#include "client/verification/evaluation/meterkind.h"

struct Comparison {
    bool configurationChanged = false, zeroChanged = false;
    bool configurationHasGaps = false, zeroHasGaps = false;  ///< something is missing now, or was then
    CString configurationDetails, zeroDetails;
};
Comparison CompareWithPreviousTest(const KnownDensityTest&, const KnownDensityTest& previous, MeterKind);
Comparison CompareWithPreviousTest(const StructuralIntegrityTest&, const StructuralIntegrityTest& previous, MeterKind);
