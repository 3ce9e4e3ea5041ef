/*
 * Open runs each cache query once for a device type and revision and keeps the rows as tables of
 * variants, from which later questions are answered. Definition i and table i belong together, so
 * a table is found through its definition's name. Open and Close hold the lock exclusively and the
 * lookups by table name share it, while the record walk keeps its place in m_active without it.
 * The walk and the lookups except GetEvenIfHidden put records through IgnoreProcVarRecord, which
 * weighs them against m_features at that moment, so switching an option needs no new read.
 */
#include "shared/qorstore/clientdatabase.h"
#include "catalogue/models.h"
#include "platform/base/resource.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qorstore/qorrs.h"
#include "shared/qorstore/values.h"
#include <algorithm>
#include <cwchar>
#include <mutex>

namespace {
// Of the column "MandatoryFeatureBits": what a record needs. The first options have there the bits of the feature key.
constexpr DWORD kWithoutGsv = 0x10000;
// The column and m_features place some options differently: API is 1u << 3 = 8 in both, but GSV is
// bit 12 in m_features and 0x20000 in the column. Test the column through BitOf and the
// transmitter through Has.
constexpr DWORD BitOf(Option o) {
    return o == Option::GSV ? 0x20000 : o == Option::DIAssigned ? 0x40000 : 1u << int(o);
}
// A record that asks for one of these is hidden whatever the device type. DiscreteBatcher and
// DIAssigned count only for the types listed in IgnoreProcVarRecord.
constexpr Option kNeededOnAnyModel[] = {Option::CustodyTransfer,
                                        Option::API,
                                        Option::EnhancedDensity,
                                        Option::FunctionBlock,
                                        Option::AdvancedDiagnosticBlock,
                                        Option::NOC,
                                        Option::GSV};
}  // namespace

// The table vector takes its size from the definitions, which works because the class declares
// m_cacheRecordDef before m_cacheTable.
ClientDatabase::ClientDatabase(DWORD dataSourceStringId, int language)
    : m_dataSource(dataSourceStringId),
      m_cacheRecordDef(MakeCacheDefinitions(language)),
      m_cacheTable(m_cacheRecordDef.size()) {}

DWORD ClientDatabase::Open(int type, int revision) {
    const std::unique_lock lock(m_lock);
    m_type = type;
    m_revision = revision;
    // ReadTable adds to what a table holds and keeps the older record of a key, so the tables must
    // be empty first. It also means that a failed connection leaves nothing of the previous
    // transmitter.
    UnCacheMe();
    if (FAILED(m_db.OpenEx(L"DSN=" + LoadString(m_dataSource)))) return QOR_E_DATABASE_OPEN_FAILED;
    return CacheMe();
}

void ClientDatabase::Close() {
    const std::unique_lock lock(m_lock);
    m_db.Close();
    UnCacheMe();
}

void ClientDatabase::UnCacheMe() {
    // The walk points into the tables, so it is dropped before they are replaced.
    m_active = {};
    m_cacheTable.assign(m_cacheRecordDef.size(), {});
}

DWORD ClientDatabase::CacheMe() {
    DWORD first = 0;
    for (std::size_t i = 0; i < m_cacheRecordDef.size(); ++i) {
        const DWORD result = ReadTable(m_cacheRecordDef[i], m_cacheTable[i]);
        if (!first) first = result;
    }
    return first;
}

DWORD ClientDatabase::ReadTable(const CacheRecordDef& definition, Table& table) {
    QorRS rows(&m_db);
    DWORD result = rows.QorOpen(CRecordset::snapshot, ParseSQL(definition.query, m_type, m_revision));
    std::vector<int> columns;  // of two with the same name the first counts
    for (int i = 0; !result && i < rows.GetODBCFieldCount(); ++i) {
        CString name;
        result = rows.QorGetFieldName(i, name);
        // A join can bring the same name from two tables. Names and positions are pushed together,
        // so result columns Code, Type, Code, Name give the positions 0, 1, 3, and value n of a
        // record belongs to name n.
        if (std::find(table.columns.begin(), table.columns.end(), name) != table.columns.end()) continue;
        table.columns.push_back(name);
        columns.push_back(i);
    }
    const int keyColumn = rows.GetFieldIndexByName(definition.key);
    for (; !result && !rows.IsEOF(); result = rows.QorMoveNext()) {
        CDBVariant key;
        if ((result = rows.QorGetFieldValue(keyColumn, key))) break;
        // Of rows with the same key text the first one read stays; later ones are skipped.
        const auto [at, isNew] = table.records.try_emplace(QorUtility::toString(key));
        if (!isNew) continue;
        Record& record = at->second;
        record.resize(columns.size());
        for (std::size_t i = 0; !result && i < columns.size(); ++i)
            result = rows.QorGetFieldValue(columns[i], record[i]);
        if (result) {
            // Only the half-filled record goes; those read before it stay.
            table.records.erase(at);
            break;
        }
    }
    return result;
}

const ClientDatabase::Table* ClientDatabase::FindCacheTable(std::wstring_view name) const {
    for (std::size_t i = 0; i < m_cacheRecordDef.size(); ++i)
        if (m_cacheRecordDef[i].name == name) return &m_cacheTable[i];
    return nullptr;
}

// Null means that the table has no such column, not that the value is a database null.
const CDBVariant* ClientDatabase::GetField(const Table& table, const Record& record, std::wstring_view field) const {
    const auto at = std::find(table.columns.begin(), table.columns.end(), field);
    return at == table.columns.end() ? nullptr : &record[std::size_t(at - table.columns.begin())];
}

// True when the record is to be hidden. A table with neither of the two columns hides nothing.
bool ClientDatabase::IgnoreProcVarRecord(const Table& table, const Record& record) const {
    const CDBVariant* needed = GetField(table, record, L"MandatoryFeatureBits");
    if (needed) {
        // An empty text gives 0, which asks for no option.
        const DWORD bits = DWORD(std::wcstoul(QorUtility::toString(*needed).c_str(), nullptr, 10));
        const auto isType = [&](std::initializer_list<int> types) { return std::ranges::count(types, m_type) != 0; };
        using enum Option;
        // For example, bits 0x20008 ask for GSV and API; with API on and GSV off, lacks(GSV) is
        // true and the record is hidden.
        const auto lacks = [&](Option o) { return (bits & BitOf(o)) && !Has(o); };
        // Here the test is turned round: on this type the option hides the records that don't
        // carry its bit.
        if (m_type == DeviceType::Pike && Has(FrequencyInputOnly) && !(bits & BitOf(FrequencyInputOnly))) return true;
        // kWithoutGsv also works in reverse and hides the record when GSV is there.
        if (std::ranges::any_of(kNeededOnAnyModel, lacks) || ((bits & kWithoutGsv) && Has(GSV))) return true;
        if (lacks(DiscreteBatcher) && isType({DeviceType::Brent, DeviceType::FjordFilling, DeviceType::Pike}))
            return true;
        if (lacks(DIAssigned) && isType({DeviceType::Kavikc, DeviceType::Fjorda, DeviceType::FjordFilling}))
            return true;
    }
    const CDBVariant* serviceOnly = GetField(table, record, L"bUSPOnly");
    return serviceOnly && !(m_features >> kServicePort & 1) && QorUtility::toString(*serviceOnly) == L"1";
}

DWORD ClientDatabase::GetFirstRecord(std::wstring_view name) {
    const Table* table = FindCacheTable(name);
    // Cleared before the checks, so that after a failure GetNextRecord reports the end and doesn't
    // go on with an earlier walk.
    m_active = {};
    if (!table) return QOR_E_CLIENT_DATABASE_ACCESS;
    if (table->records.empty()) return QOR_W_END_OF_RECORDS;
    m_active = {table, table->records.begin()};
    return IgnoreProcVarRecord(*table, m_active.record->second) ? GetNextRecord() : 0;
}

// Steps first and tests afterwards, until a record is visible. At the end m_active becomes empty,
// so further calls also report the end.
DWORD ClientDatabase::GetNextRecord() {
    while (m_active.table) {
        if (++m_active.record == m_active.table->records.end())
            m_active = {};
        else if (!IgnoreProcVarRecord(*m_active.table, m_active.record->second))
            return 0;
    }
    return QOR_W_END_OF_RECORDS;
}

DWORD ClientDatabase::GetFieldValue(std::wstring_view field, CString& text, const iterator& at) const {
    const CDBVariant* value = at.table ? GetField(*at.table, at.record->second, field) : nullptr;
    if (!value) return QOR_E_CLIENT_DATABASE_ACCESS;
    text = QorUtility::toString(*value);
    return 0;
}

bool ClientDatabase::GetFieldValue(std::wstring_view name, std::wstring_view field, const CString& key,
                                   CString& text) const {
    const std::shared_lock lock(m_lock);
    const Table* table = FindCacheTable(name);
    if (!table) return false;
    const auto record = table->records.find(key);
    if (record == table->records.end() || IgnoreProcVarRecord(*table, record->second)) return false;
    const CDBVariant* value = GetField(*table, record->second, field);
    if (value) text = QorUtility::toString(*value);
    return value;
}
// Keys are texts, so 12 is looked up as "12". The lock is left to the called overload, since one
// thread mustn't lock a shared_mutex twice.
bool ClientDatabase::GetFieldValue(std::wstring_view table, std::wstring_view field, int key, CString& text) const {
    return GetFieldValue(table, field, std::to_wstring(key), text);
}

bool ClientDatabase::GetEvenIfHidden(std::wstring_view name, std::wstring_view field, int key, CString& text) const {
    const std::shared_lock lock(m_lock);
    const Table* table = FindCacheTable(name);
    // Without a table the empty iterator only gives the expression its type; !table is tested
    // before it would be compared.
    const auto record = table ? table->records.find(std::to_wstring(key)) : decltype(table->records.end()){};
    if (!table || record == table->records.end()) return false;
    const CDBVariant* value = GetField(*table, record->second, field);
    if (value) text = QorUtility::toString(*value);
    return value;
}

bool ClientDatabase::GetFieldValue(std::wstring_view name, std::wstring_view field, CString& text,
                                   std::initializer_list<FieldValue> values) const {
    const std::shared_lock lock(m_lock);
    const Table* table = FindCacheTable(name);
    if (!table) return false;
    text.clear();
    // The map is sorted by key text, with "10" before "9"; the first visible match in that order
    // wins.
    for (const auto& [key, record] : table->records) {
        const auto matches = [&](const FieldValue& wanted) {
            const CDBVariant* value = GetField(*table, record, wanted.field);
            // A database null matches nothing, not even a wanted empty text.
            return value && value->Type() != DBVT_NULL && QorUtility::toString(*value) == wanted.value;
        };
        const CDBVariant* value = GetField(*table, record, field);
        // An empty list would match every record, so it is made to find none.
        if (!value || values.size() == 0 || !std::all_of(values.begin(), values.end(), matches)) continue;
        if (IgnoreProcVarRecord(*table, record)) continue;
        text = QorUtility::toString(*value);
        return true;
    }
    return false;
}
