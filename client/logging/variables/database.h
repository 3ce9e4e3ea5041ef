// What can be logged from the connected transmitter, and the user's favourites. Lookups from any thread.
#pragma once
#include "client/texts/languages.h"
#include "platform/data/database.h"
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <vector>

/// In the user's folder: a new version of the program replaces the other database.
std::filesystem::path FavoritesFile();

/// Only rows of the user's language and of this transmitter count, but favourites of every language. A lookup without a
/// row, or with a table or column that the database lacks, gives an empty text or 0.
class CDataLoggerDB {
public:
    static constexpr wchar_t kFavorites[] = L"Favorites", kPresetUnits[] = L"PresetUnits";
    CDataLoggerDB(CDatabase& shipped, int language, int deviceType, int revision);

    // ---- By a variable's name
    CString GetHartCommandPath(const CString& name) { return Variable(name, L"HartCommandPath"); }
    CString GetHartCommandPathSorn(const CString& name) { return Variable(name, L"HartCommandPathSorn"); }
    CString GetHartUnitsParamPathSorn(const CString& name) { return Variable(name, L"HartUnitsParamPathSorn"); }
    int GetHartWriteValue(const CString& name);  ///< -1: it stands in a field of its own
    CString GetModbusRegName(const CString& name) { return Variable(name, L"ModbusRegName"); }
    int GetMask(const CString& name);                             ///< of a status bit, else 0
    std::optional<int> GetOptionalVariable(const CString& name);  ///< its code, if it needs an option
    CString GetModbusUnitsRegName(const CString& name);           ///< or kPresetUnits

    // ---- Names that leave the program. A name that isn't known stays as it is.
    CString GetEnglishName(const CString& name) { return Translate(name, kEnglish); }
    CString GetOwnName(const CString& inAnyLanguage) { return Translate(inAnyLanguage, m_language); }

    // ---- Units
    CString GetModbusSpecialUnitsRegName(const CString& unitsRegister);
    CString GetConversionTableName(const CString& unitsRegister);
    CString GetUnitsString(int code, const CString& table) { return Lookup(table, L"Code", code, L"UnitsString"); }
    CString GetPresetUnits(const CString& name) { return Lookup(kPresetUnits, L"Name", name, L"UnitsString"); }

    // ---- HART commands and status fields, each with a table of its name
    int GetCommandVarCount(const CString& pathWithDot);
    CString GetParameterType(const CString& command, const CString& parameter);
    CString GetParameters(const CString& command, const CString& name);
    CString GetUnits(const CString& command, const CString& name) { return Lookup(command, L"Name", name, L"Units"); }
    CString GetBitValueName(int bit, const CString& field) { return Lookup(field, L"HartBitValue", bit, L"Name"); }

    std::vector<CString> ListValues(const CString& table, const CString& column);
    HRESULT InsertFavorite(const CString& name);
    HRESULT DeleteFavorite(const CString& name);

private:
    CString Variable(const CString& name, const CString& column) { return Lookup(L"AllVars", L"Name", name, column); }
    CString Translate(const CString& name, int language);
    CString Lookup(const CString& table, const CString& keyColumn, const CDBVariant& key, const CString& column);
    std::vector<CString> Select(const CString& table, const CString& column, const CString& keyColumn,
                                const CDBVariant& key);
    CDatabase& Holder(const CString& table) { return table == kFavorites ? m_favorites : m_shipped; }
    const std::set<CString>& ColumnsOf(const CString& table);

    CDatabase& m_shipped;
    CDatabase m_favorites;
    const int m_language, m_deviceType, m_revision;
    std::mutex m_lock;  // of a lookup
    std::map<CString, std::set<CString>> m_columns;
};
