// The wizard's small dialogs.
#pragma once
#include "client/verification/evaluation/densityerrors.h"
#include "platform/ui/chart/chart.h"
#include "platform/ui/dialog.h"

// Explains the overall SPC result by showing one light for each of the four rules.
class CFcfvDetailsSpcTest : public CDialog {
public:
    // Control IDs of the lights, indexed by rule; they aren't consecutive, so they can't be
    // computed from the first one.
    static constexpr int kLights[] = {2553, 2534, 2535, 2536};
    explicit CFcfvDetailsSpcTest(const std::array<Verdict, 4>& rules);

private:
    bool OnInitDialog() override;
    std::array<Verdict, 4> m_rules;
};

/// Whose results are to be viewed.
class CFcfvTestFluidDlg : public CDialog {
public:
    enum : int { Fluids = 1016 };
    explicit CFcfvTestFluidDlg(std::vector<CString> fluids);
    const CString& GetFluid() const { return m_chosen; }  ///< after OK; empty without a choice

private:
    bool OnInitDialog() override;
    void OnOK() override;
    // Kept from the constructor until OnInitDialog can fill the combo box.
    std::vector<CString> m_fluids;
    CString m_chosen;
};

// Shows one chart in a window of its own and holds it in a member for as long as the dialog lives.
class CFcfvProcVarsGraphDlg : public CDialog {
public:
    enum : int { Graph = 2549 };
    explicit CFcfvProcVarsGraphDlg(Chart);

private:
    bool OnInitDialog() override;
    Chart m_chart;
};
