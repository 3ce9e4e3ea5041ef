// The groups that watch a core processor. Over Modbus only; otherwise like those of groups.h.
#pragma once
#include "client/device/kinds/groupbase.h"
#include "client/device/kinds/interfaces.h"

struct IEDProcessVars : GroupInterface {
    struct Curve {
        int index = -1;  ///< -1: not known
        CString name, concentrationUnit;
        bool operator==(const Curve&) const = default;
    };
    virtual int GetEDMode() { return -1; }
    /// The active curve's index, with the texts of whichever curve the transmitter tells of at present.
    virtual Curve GetCurve() { return {}; }
    /// With its own texts. The failure is that of putting the curve selected for configuration back.
    virtual DWORD ReadActiveCurve(Curve* out) { return *out = GetCurve(), 0; }
};
using EDProcessVarsGroup = GroupBase<91, IEDProcessVars, class QorGroupEDProcessVars>;
using EDProcessVarsNickelGroup = GroupBase<91, IEDProcessVars, class QorGroupEDProcessVarsNickel>;

using CPDiagnosticsGroup = GroupBase<13, INothing, class QorGroupCPDiagnostics>;
using CPDiagnosticsCobaltGroup = GroupBase<13, INothing, class QorGroupCPDiagnosticsCobalt>;
using CPDiagnosticsFjordaGroup = GroupBase<13, INothing, class QorGroupCPDiagnosticsFjorda>;
struct IChangeableCPDiagnostics : GroupInterface {
    virtual DWORD ResetLifetimeStats() { return kNotOffered; }
};
using ChangeableCPDiagnosticsGroup = GroupBase<15, IChangeableCPDiagnostics, class QorGroupChangeableCPDiagnostics>;
using ChangeableCPDiagnosticsFjordaGroup =
    GroupBase<15, IChangeableCPDiagnostics, class QorGroupChangeableCPDiagnosticsFjorda>;

struct IFingerPrint : GroupInterface {
    struct Statistics {
        int variable = -1, type = -1, units = -1;  ///< what the transmitter computed them for
        CString values[5];                         ///< instantaneous, average, deviation, minimum, maximum
    };
    virtual DWORD SelectVariable(int /*code*/) { return kNotOffered; }
    virtual DWORD ReadStatistics(Statistics*) { return kNotOffered; }
    virtual DWORD SaveFactoryFingerprint() { return kNotOffered; }
    virtual DWORD ResetStatistics() { return kNotOffered; }
};
using FingerPrintGroup = GroupBase<92, IFingerPrint, class QorGroupFingerPrint>;
