// The connected transmitter: what it is, what it has, and its answers to what differs between the models.
#pragma once
#include "catalogue/models.h"
#include "client/device/connection/session.h"
#include <chrono>
#include <map>

class QorGroup;
class LabelGroup;

namespace OutputBoard {
enum : int { Rs485 = 5, OneMilliamp = 9, SafeOneMilliamp = 14, SafeTwoMilliamps };
}

/// In place of a float's byte order that may have changed and couldn't be read since. No float is written meanwhile.
inline constexpr int kUnknownByteOrder = -1;

class QorTransmitter {
public:
    QorTransmitter(const Model&, int softwareRevision, int ceqNumber);
    ~QorTransmitter();
    /// Asks the device what it is. Null and a result code when that fails or no model is known.
    static std::shared_ptr<QorTransmitter> IdentifyTransmitter(DWORD& result);
    /// The rest: revisions, options (which the session hands on), and the group that watches the device from now on.
    DWORD ReadDeviceData();

    // ---- What it is
    int GetDeviceTypeCode() const { return m_model.type; }
    int GetSoftwareRevision() const { return m_softwareRevision; }  ///< tenths
    int GetSoftwareVersion() const { return m_softwareVersion; }    ///< hundredths
    int GetCeqNumber() const { return m_ceqNumber; }
    int GetAttachedCoreDeviceType() const { return m_coreDeviceType; }
    int GetAttachedCoreSoftwareRevision() const { return m_coreSoftwareRevision; }
    int GetOutputOptionBoard() const { return m_outputOptionBoard; }
    bool HasSafeOutputs() const {  ///< intrinsically safe ones
        return m_outputOptionBoard == OutputBoard::SafeOneMilliamp ||
               m_outputOptionBoard == OutputBoard::SafeTwoMilliamps;
    }
    bool IsHeron() const { return m_model.type == DeviceType::Kavikc && m_outputOptionBoard == OutputBoard::Rs485; }
    bool IsVeyra() const { return m_model.line == Family::Veyra; }
    bool IsOstra() const { return m_model.line == Family::Ostra; }
    bool IsLarkKavik() const { return m_model.series; }
    bool HasEnhancedCore() const { return m_model.enhancedCore; }
    bool HasStandardCore() const;  ///< false when a later transmitter doesn't tell which core it has
    bool IsLaterGeneration() const { return isLater(m_model, m_softwareRevision); }
    bool Is(ModelNames names) const { return names.Contain(m_model); }
    bool Has(Option option) const { return m_options >> int(option) & 1; }
    DWORD GetOptions() const { return m_options; }  ///< a bit for each
    void SetOption(Option, bool);  ///< through DeviceSession::Enable, which tells the client database too
    std::atomic<bool> isServicePort = false;

    CString GetModelName() const;
    static CString GetModelNameOfType(int deviceType);
    CString GetConfigFileKey() const;  ///< of the default file name of a transfer
    CString GetRevisionText() const;
    CString GetCoreRevisionText() const;
    CString GetSpecificSection() const;  ///< of its HART commands in the server's address space

    // ---- What differs between the models
    CString GetDensityFactorName() const;
    CString GetPeriodUnitsText() const;  ///< of the zeroing time (assumed)
    CString GetFirstOutputLabel() const;
    bool MeasuresViscosity() const { return IsOstra() && !(Is("Tarn") && m_softwareRevision > 37); }
    bool MeasuresExternalTemperature() const {
        return !IsVeyra() || HasEnhancedCore() || Is("Cobalt") || m_softwareRevision >= 34;
    }
    bool HasFeatureKey() const { return IsVeyra() && m_model.type != DeviceType::Cobalt; }
    bool IsApiInFeatureKey() const { return HasEnhancedCore() || (IsVeyra() && m_softwareRevision >= 40); }  // HART
    float GetUnfixValue() const;  ///< written to a fixed output, it releases it
    float GetUnfixFrequencyValue() const;
    /// Where it tells that the frequency output is fixed. A negative mask: nowhere.
    void GetAddlStatusItem(CString& itemId, int& mask) const;
    int GetCurveWriteDelay() const;  ///< milliseconds after a curve index was written
    int GetFingerPrintDelay() const;

    // ---- From the group that watches it
    QorGroup* GetMonitorGroup() const;
    DWORD RefreshMonitorGroup();
    int GetFaultStatus() const;  ///< StatusCode, as the next two
    int GetUpdateRateStatus() const;
    int GetConnectionStatus() const;
    int GetChannelBAssignment() const;
    int GetChannelCAssignment() const;
    /// The options up to GSV by their bits, as the connection took them; without an answer as they are.
    int ReadFeatureKeyCode() const;
    int GetFloatByteOrder() const;  ///< of ClientSideItem::FixFloatByteOrder
    int ReadFloatByteOrder();
    DWORD RenewFloatByteOrder(std::chrono::milliseconds trust);  ///< see GroupConnection
    bool ReadGasStdVolEnabled();
    bool ReadDeviceDataLoggingEnabled();
    bool ReadDIAssigned();

    /// The user's names of totals and inventories, by variable code; only some transmitters have them.
    void LoadTotalizerLabels();
    const std::map<int, CString>& GetTotalizerLabels() const { return m_labels; }

private:
    DWORD CreateMonitorGroup();

    const Model& m_model;
    int m_softwareRevision, m_softwareVersion = 0, m_ceqNumber;
    int m_coreDeviceType = 0, m_coreSoftwareRevision = 0, m_outputOptionBoard = 0;
    std::atomic<DWORD> m_options = 0;
    mutable std::atomic<int> m_floatByteOrder;
    std::atomic<int> m_renewedByteOrder = kUnknownByteOrder;
    std::atomic<bool> m_tellsByteOrder = false;  // else it may lack the register
    std::atomic<std::chrono::steady_clock::time_point> m_byteOrderRenewed = std::chrono::steady_clock::time_point();
    std::unique_ptr<QorGroup> m_monitor;
    std::vector<std::unique_ptr<LabelGroup>> m_labelGroups;
    std::map<int, CString> m_labels;
};
