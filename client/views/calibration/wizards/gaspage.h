// The page of both gas wizards on which the user says what the gas is.
#pragma once
#include "client/views/calibration/wizards/setuppage.h"
#include "client/views/calibration/wizards/wizards.h"

class CGasCfgPageGasProperties : public PageOf<GasCfgGasPropGroup, SetupPage> {
public:
    explicit CGasCfgPageGasProperties(DWORD contextId);
    // At standard conditions, once the user has gone on
    double GetKgPerM3() const { return m_kgPerM3; }
    DWORD ReadDensity(float&) const;  ///< in the unit that the transmitter has now; with the token
    CString GetDensityText() const;

protected:
    bool OnInitDialog() override;
    bool OnPageMessage(MSG&) override;
    void UpdateControls() override;
    void DoDataExchange(CDataExchange&) override;

private:
    int UnitBeside(int control) const;
    double IdealDensity(CDataExchange&) const;
    double m_kgPerM3 = 0;
    float m_density = 0;
};

CString SignificantText(double value, int digits);  ///< in the user's format
