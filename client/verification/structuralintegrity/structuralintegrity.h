// The structural-integrity wizard: the transmitter measures the stiffness of its tubes, and judges it itself.
#pragma once
#include "client/verification/wizard/wizard.h"
#include <bitset>

struct StiffnessVerification : Verification {
    StructuralIntegrityTest test;
    std::bitset<DataSet::kSets> setsRead;  ///< since the last run
    /// From the results to the report: the new test, or the last one of those that are viewed.
    std::optional<StructuralIntegrityTest> newest;

    DWORD GetStoredTests(std::vector<StructuralIntegrityTest>& tests, int most = CFcfvDBIF::kAll) {
        return database.GetTestResultsSI(test.txtCPHartDeviceID, test.txtSensorSerial, tests, most);
    }
};

std::unique_ptr<WizardPage> NewDefinitionPage(StiffnessVerification&);
std::unique_ptr<WizardPage> NewRunPage(StiffnessVerification&);
std::unique_ptr<WizardPage> NewResultsPage(StiffnessVerification&);
