// What the results page and Finish do, with 1,000 and with 10,000 stored tests of one sensor.
// With a folder as its argument it leaves the charts there.
#include "client/shell/app/app.h"
#include "client/verification/evaluation/charts.h"
#include "client/verification/records/database.h"
#include "tests/registry.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>

namespace {
double Milliseconds(const std::function<void()>& work) {
    double best = 1e9;
    for (int round = 0; round < 7; ++round) {
        const auto start = std::chrono::steady_clock::now();
        work();
        best =
            std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

/// Copies the table's only row, and lets the column vary by up to that share.
void Multiply(const CString& table, const CString& column, double noise, LONG count) {
    CDatabase file;
    file.OpenFile(UserDataSourceFile(L"ZURCalVerifyDB"));
    const CDBVariant copies[] = {count - 1}, share[] = {noise};
    file.ExecuteSQL(
        L"CREATE TEMP TABLE copies AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT ?)"
        L" SELECT t.* FROM n, " +
            table + L" AS t",
        copies);
    file.ExecuteSQL(L"UPDATE copies SET idTestInfoRec = NULL, " + column + L" = " + column +
                        L" * (1 + ? * (random() % 1000) / 1000)",
                    share);
    file.ExecuteSQL(L"INSERT INTO " + table + L" SELECT * FROM copies");
}
}  // namespace

int main(int argc, char** argv) {
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const CNewCorvaneApp app;
    std::puts(" tests   density: results  finish   stiffness: results  finish  (ms)");
    for (const LONG count : {1000, 10000}) {
        const TestRegistry home;
        const std::filesystem::path folder = argc > 1 ? argv[1] : home.folder();
        CFcfvDBIF database;
        KnownDensityTest density;
        density.density = {998, 92}, density.dfpExpectedDensity = 998, density.dfpUncertaintyLimit = 0.3f;
        StructuralIntegrityTest stiffness;
        stiffness.density.unit = 92, stiffness.dfpUncertaintyLimit = 4;
        for (DataSet& set : stiffness.dataSets) set.values.fill(100);
        if (database.Open(1033) || database.AddTestInfoKD(density, SpcReference::Keep, false) ||
            database.AddTestInfoSI(stiffness))
            return 1;
        Multiply(L"tblTestInfo_KD", L"dfpDensityAvg", 0.001, count);
        Multiply(L"tblTestInfo_SI", L"dfpStiffnessLPO_0", 0.01, count);

        const double densityResults = Milliseconds([&] {
            std::vector<KnownDensityTest> tests;
            database.GetTestResultsKD(L"", L"", tests);
            SaveChart(DensityErrorsChart(Evaluate(tests, SpcReference::LastN), tests.at(0)), folder / "density.bmp");
        });
        const double densityFinish = Milliseconds([&] { database.AddTestInfoKD(density, SpcReference::LastN, false); });
        const double stiffnessResults = Milliseconds([&] {
            std::vector<StructuralIntegrityTest> tests;
            database.GetTestResultsSI(L"", L"", tests);
            SaveChart(StiffnessChart(tests), folder / "stiffness.bmp");
        });
        const double stiffnessFinish = Milliseconds([&] { database.AddTestInfoSI(stiffness); });
        std::printf("%6d %18.1f %7.1f %20.1f %7.1f\n", count, densityResults, densityFinish, stiffnessResults,
                    stiffnessFinish);
    }
}
