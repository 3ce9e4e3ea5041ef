// What the client knows about the transmitters: read once for the connected one, then answered from memory.
#pragma once
#include "platform/data/database.h"
#include "shared/qorstore/definitions.h"
#include "shared/qorstore/option.h"
#include <atomic>
#include <map>
#include <shared_mutex>

class ClientDatabase {
public:
    struct Table {
        std::vector<CString> columns;
        std::map<CString, std::vector<CDBVariant>> records;  ///< by key text; a record's values stand as the columns do
    };
    /// A position in a record walk.
    struct iterator {
        const Table* table = nullptr;
        std::map<CString, std::vector<CDBVariant>>::const_iterator record;
    };

    ClientDatabase(DWORD dataSourceStringId, int language);
    /// Reads everything for a device type and software revision. What can't be read stays empty; the first failure
    /// is returned.
    DWORD Open(int type, int revision);
    void Close();
    bool IsOpen() const { return m_db.IsOpen(); }
    CDatabase& GetDB() { return m_db; }

    // The walk over a table's records, in the order of their keys. One at a time, on the user-interface thread.
    DWORD GetFirstRecord(std::wstring_view table);  ///< QOR_W_END_OF_RECORDS when there is none
    DWORD GetNextRecord();
    const iterator& GetActiveTableIterator() const { return m_active; }
    DWORD GetFieldValue(std::wstring_view field, CString& text, const iterator& record) const;

    // Lookups, from any thread. They are false, and leave the text alone, when there is no such record or field.
    bool GetFieldValue(std::wstring_view table, std::wstring_view field, const CString& key, CString& text) const;
    bool GetFieldValue(std::wstring_view table, std::wstring_view field, int key, CString& text) const;
    /// Of the first record whose fields have these values; without one the text of a known table is emptied.
    struct FieldValue {
        std::wstring_view field, value;
    };
    bool GetFieldValue(std::wstring_view table, std::wstring_view field, CString& text,
                       std::initializer_list<FieldValue> values) const;

    /// Also of a record that needs what the transmitter hasn't: it may still be set to it.
    bool GetEvenIfHidden(std::wstring_view table, std::wstring_view field, int key, CString& text) const;

    // What the transmitter has. Records that need something else are passed over everywhere above.
    void Enable(Option o, bool on) { Set(int(o), on); }
    void EnableCustodyTransfer(bool on) { Enable(Option::CustodyTransfer, on); }
    void EnableFlowOnlyDevice(bool on) { Enable(Option::FlowOnlyDevice, on); }
    void EnableDensityOnlyDevice(bool on) { Enable(Option::DensityOnlyDevice, on); }
    void EnableAPI(bool on) { Enable(Option::API, on); }
    void EnableEnhancedDensity(bool on) { Enable(Option::EnhancedDensity, on); }
    void EnableDiscreteBatcher(bool on) { Enable(Option::DiscreteBatcher, on); }
    void EnableStandardCurves(bool on) { Enable(Option::StandardCurves, on); }
    void EnableFrequencyInputOnly(bool on) { Enable(Option::FrequencyInputOnly, on); }
    void EnableFunctionBlock(bool on) { Enable(Option::FunctionBlock, on); }
    void EnableAdvancedDiagnosticBlock(bool on) { Enable(Option::AdvancedDiagnosticBlock, on); }
    void EnableNOC(bool on) { Enable(Option::NOC, on); }
    void EnableMeterVerification(bool on) { Enable(Option::MeterVerification, on); }
    void EnableGSV(bool on) { Enable(Option::GSV, on); }
    void EnableDIAssigned(bool on) { Enable(Option::DIAssigned, on); }
    void SetUSP(bool on) { Set(kServicePort, on); }  ///< connected through the service port

private:
    static constexpr int kServicePort = int(Option::Count);
    void Set(int feature, bool on) { on ? m_features |= 1u << feature : m_features &= ~(1u << feature); }
    bool Has(Option o) const { return m_features >> int(o) & 1; }
    using Record = std::vector<CDBVariant>;
    DWORD CacheMe();
    void UnCacheMe();
    DWORD ReadTable(const CacheRecordDef&, Table&);
    const Table* FindCacheTable(std::wstring_view name) const;
    const CDBVariant* GetField(const Table&, const Record&, std::wstring_view field) const;
    bool IgnoreProcVarRecord(const Table&, const Record&) const;

    const DWORD m_dataSource;
    int m_type = -1, m_revision = -1;
    CDatabase m_db;
    const std::vector<CacheRecordDef> m_cacheRecordDef;
    std::vector<Table> m_cacheTable;  // one for each definition
    iterator m_active;
    mutable std::shared_mutex m_lock;  // exclusive while the tables change
    std::atomic<DWORD> m_features = 0;
};
