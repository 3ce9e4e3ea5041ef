// The groups that the connection itself holds.
#pragma once
#include "client/device/kinds/groupbase.h"
#include "client/device/kinds/statuscode.h"

// These are the answers of a group whose class doesn't override them. A DWORD question returns
// kNotOffered and leaves its out-parameter alone, so check the code before using the value. A bool
// question says false, which can't be told apart from a real no.
struct IConnect : GroupInterface {
    virtual DWORD GetDeviceTypeCode(int*) { return kNotOffered; }
    /// Tenths and hundredths.
    virtual DWORD GetSoftwareRevision(int* /*revision*/, int* /*version*/) { return kNotOffered; }
    virtual DWORD GetAttachedCoreDeviceType(int*) { return kNotOffered; }
    virtual DWORD GetAttachedCoreSoftwareRevision(int*) { return kNotOffered; }
    virtual DWORD GetFeatureKeyBits(int*) { return kNotOffered; }
    virtual DWORD GetFloatingPointByteOrder(int*) { return kNotOffered; }
    virtual bool HasCustodyTransfer() { return false; }
    virtual bool IsFlowOnlyDevice() { return false; }
    virtual bool IsDensityOnlyDevice() { return false; }
    virtual bool HasApi() { return false; }
    virtual bool HasEnhancedDensity() { return false; }
    virtual bool HasDiscreteBatcher() { return false; }
    virtual bool HasStandardCurves() { return false; }
    virtual bool IsFrequencyInputOnly() { return false; }
    virtual bool HasFunctionBlock() { return false; }
    virtual bool HasAdvancedDiagnosticBlock() { return false; }
    virtual bool HasNoc() { return false; }
    virtual bool HasMeterVerification() { return false; }
    virtual bool HasGsv() { return false; }
    virtual bool HasDeviceDataLogging() { return false; }
    virtual bool IsDiscreteInputAssigned() { return false; }
    virtual DWORD GetOutputOptionBoard(int*) { return kNotOffered; }
};
// Both group types below use this kind, so their server groups have the same name and they share
// one. `active` stays 0: over neither protocol do they get values by subscription from the start.
inline constexpr KindFacts kConnectKind{L"CONNECT"};
using ConnectGroup = GroupOf<kConnectKind, IConnect, class QorGroupConnect, class HartQorGroupConnect>;
using ConnectTarnGroup = GroupOf<kConnectKind, IConnect, class QorGroupConnectTarn, class HartQorGroupConnectTarn>;

struct IPreConnect : GroupInterface {
    virtual DWORD GetDeviceTypeCode(int*) { return kNotOffered; }
    /// Tenths and hundredths.
    virtual DWORD GetSoftwareRevision(int* /*revision*/, int* /*version*/) { return kNotOffered; }
    virtual DWORD GetAttachedCoreSoftwareRevision(int*) { return kNotOffered; }
    virtual DWORD GetCeqNumber(int*) { return kNotOffered; }
    /// Type and revision in one request, for a device that refuses the rest.
    virtual DWORD ReadDeviceIdentity() { return kNotOffered; }
};
// A name of its own keeps these items out of the server group that the CONNECT groups share.
inline constexpr KindFacts kPreConnectKind{L"PRECONNECT"};
using PreConnectGroup = GroupOf<kPreConnectKind, IPreConnect, class QorGroupPreConnect, class HartQorGroupPreConnect>;

// Two manners of answering: the int methods return the value itself, with a special one for not
// known, while the DWORD methods return a code and put the value in the out-parameter.
struct IMonitor : GroupInterface {
    virtual int GetChannelBAssignment() { return -1; }  ///< as last read; -1: not known
    virtual int GetChannelCAssignment() { return -1; }
    virtual int GetFaultStatus() { return StatusCode::FaultUnknown; }
    virtual int GetConnectionStatus() { return StatusCode::ConnectionUnknown; }
    virtual DWORD GetFeatureKeyBits(int*) { return kNotOffered; }
    // Unlike the bool question of the same name in IConnect, this one can tell a no from a
    // failure.
    virtual DWORD HasGsv(bool*) { return kNotOffered; }
    virtual DWORD HasDeviceDataLogging(bool*) { return kNotOffered; }
    virtual DWORD IsDiscreteInputAssigned(bool*) { return kNotOffered; }
    virtual DWORD GetFloatingPointByteOrder(int*) { return kNotOffered; }
    virtual DWORD ReadFloatingPointByteOrder(int*) { return kNotOffered; }  ///< forgets the known one first
    virtual DWORD RenewFloatingPointByteOrder() { return kNotOffered; }     ///< keeps it when that fails
    // The default says that the rate doesn't apply, not that it is unknown, so a group without an
    // override reports no problem with it.
    virtual int GetUpdateRateStatus() { return StatusCode::RateNotApplicable; }
};
inline constexpr KindFacts kMonitorKind{L"MONITOR"};
using MonitorGroup = GroupOf<kMonitorKind, IMonitor, class QorGroupMonitor, class HartQorGroupMonitor>;
