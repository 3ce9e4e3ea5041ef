// The user's database of meter verifications. Operations answer 0 or a result code, and report nothing themselves.
#pragma once
#include "client/texts/clienttexts.h"
#include "client/verification/records/tests.h"
#include "platform/data/database.h"
#include "shared/qorfault/qorerror.h"
#include <vector>

const ClientText IDS_VERIFICATION_DATABASE(13002, L"ZURCalVerifyDB");
const ClientText IDS_AIR(64093, L"Air");
const ClientText IDS_WATER(64094, L"Water");

class CFcfvDBIF {
public:
    explicit CFcfvDBIF(DWORD dataSourceStringId = IDS_VERIFICATION_DATABASE) : m_dataSource(dataSourceStringId) {}
    /// Makes the file at its first use. The language is noted beside a new fluid.
    DWORD Open(int language);
    QorErrorHolder ErrorOf(DWORD result, DWORD contextId) const;  ///< names the file
    CString NameFile() const;  ///< for a message, which also says what to do if it is damaged

    bool HasTestInfoKD();
    // The history of a sensor, newest first. Tests without a density unit are no part of it.
    static constexpr int kAll = -1;
    DWORD GetTestResultsKD(const CString& fluid, const CString& sensorSerial, std::vector<KnownDensityTest>&,
                           int most = kAll);
    DWORD GetTestResultsSI(const CString& deviceId, const CString& sensorSerial, std::vector<StructuralIntegrityTest>&,
                           int most = kAll);

    // A test with all that goes with it, whole or not at all. Its fluid joins the list; it gets its record id.
    /// Decides whether it is a reference point. `purge`: the earlier tests of its sensor and fluid are deleted.
    DWORD AddTestInfoKD(KnownDensityTest&, SpcReference, bool purge);
    DWORD AddTestInfoSI(StructuralIntegrityTest&);

    // In the order of their texts; empty when they can't be read
    std::vector<CString> GetTestFluids();
    std::vector<CString> GetUncertaintyLimits();  ///< in %, written with a point

private:
    std::filesystem::path File() const;
    HRESULT CreateTables();
    void RenameOlder(DWORD fluid);
    HRESULT AddTestFluid(const CString&);
    HRESULT SetSpcReferenceKD(const KnownDensityTest&, SpcReference);
    std::vector<CString> Texts(std::wstring_view sql);

    const DWORD m_dataSource;
    LONG m_language = 0;
    bool m_isDamaged = false;
    CDatabase m_db;
};
