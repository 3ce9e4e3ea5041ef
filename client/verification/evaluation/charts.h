// The three charts of meter verification.
#pragma once
#include "client/verification/evaluation/collection.h"
#include "client/verification/evaluation/densityerrors.h"
#include "platform/ui/chart/chart.h"

Chart ProcessVariablesChart(const Collection&, const TestRecord&);
Chart DensityErrorsChart(const DensityErrors&, const KnownDensityTest& newest);  ///< in that test's density unit
/// The tests stand newest first, and there is at least one. A test without its data sets has no point.
Chart StiffnessChart(std::span<const StructuralIntegrityTest>);
