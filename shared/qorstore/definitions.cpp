/*
 * Builds the queries that fill the client's cache, as SQL text in which the language is already
 * fixed. Builder makes a query from the names of a table and a map, and MakeCacheDefinitions feeds
 * it the name lists below and a few queries written out in full. Queries that depend on the
 * transmitter carry macros, which ParseSQL replaces with the type and revision before the query
 * runs. Conditions are joined as plain text, so each piece has to fit behind the WHERE or AND that
 * precedes it.
 */
#include "shared/qorstore/definitions.h"

namespace {
// A map row applies when it names the transmitter's type, 999 (every type) or 998 (types 36 to 65), and its revision.
constexpr const wchar_t* kEarlierLine = L"$TRANSMITTER_TYPE$ > 35 AND $TRANSMITTER_TYPE$ < 66";
// For type 40 the condition on X becomes (X = 40 OR X = 999 OR (X = 998 AND 40 > 35 AND 40 < 66)).
// The outer parentheses keep the ORs together when a caller adds an AND.
CString AppliesToType(const CString& column) {
    return FillText(L"(%1 = $TRANSMITTER_TYPE$ OR %1 = 999 OR (%1 = 998 AND %2))", {column, kEarlierLine});
}
// For whole revisions the strict comparisons with the neighbours mean RevisionMin <= revision <=
// RevisionMax. Revision 5 gives RevisionMax > 4 AND RevisionMin < 6, so a row from 5 to 5 applies.
CString AppliesToRevision(const CString& map) {
    return FillText(L"%1.RevisionMax > $REVISION_MINUS_ONE$ AND %1.RevisionMin < $REVISION_PLUS_ONE$", {map});
}

// Collects the definitions in the order of the calls. The language is kept as text because it is
// only pasted into queries.
class Builder {
public:
    explicit Builder(int language) : m_language(std::to_wstring(language)) {}

    // The other AddCacheDef methods end here. The braces fill CacheRecordDef by position, so its
    // members must stay in the order name, key, query.
    void AddCacheDef_SQL(const CString& name, const CString& key, const CString& query) {
        definitions.push_back({name, key, query});
    }
    // Takes the table's rows in one language. The query has no macros, so it reads the same for
    // every transmitter.
    void AddCacheDef_Table(const CString& table, const CString& key = L"Code") {
        AddCacheDef_SQL(table, key, FillText(L"SELECT %1.* FROM %1 WHERE %1.LangID = %2", {table, m_language}));
    }
    /// Rows of a code table that the map gives to the transmitter.
    void AddCacheDef_Map(const CString& name, const CString& map, const CString& table) {
        // MapQuery fixes the language of Transmitter only. Without the table's own LangID a code
        // would come once for each language, and the cache would keep whichever row was read
        // first.
        AddCacheDef_SQL(name, L"Code", MapQuery(map, table, L"Code") + L" AND " + table + L".LangID = " + m_language);
    }
    /// The same for tables without texts.
    void AddCacheDef_Map_Common(const CString& name, const CString& map, const CString& table, const CString& key,
                                const CString& join, const CString& more = {}) {
        // The addition lands behind the last condition, so it must begin with AND or ORDER BY.
        AddCacheDef_SQL(name, key, MapQuery(map, table, join) + more);
    }
    // VariableQuery leaves the revision open, because its callers take it from different maps;
    // here the map that lists the variables decides.
    void AddCacheDef_MapToPV(const CString& name, const CString& map) {
        AddCacheDef_SQL(name, L"Code", VariableQuery(map) + L" AND " + AppliesToRevision(map));
    }
    // This map has texts of its own, so its LangID is restricted too, and the revision is checked
    // on tmap_ProcVar_to_Trans instead of on the map.
    void AddCacheDef_MapToPVFixedUnit(const CString& name, const CString& map) {
        AddCacheDef_SQL(name, L"Code",
                        VariableQuery(map) + L" AND " + map + L".LangID = " + m_language + L" AND " +
                            AppliesToRevision(L"tmap_ProcVar_to_Trans"));
    }
    const CString& language() const { return m_language; }
    std::vector<CacheRecordDef> definitions;

private:
    // The join ties the map's Type to Transmitter.Type, so a map row for 999 counts only if
    // Transmitter has a row 999 as well. The LangID condition keeps Transmitter's other languages
    // from repeating each row. The map's columns are selected first, and since ReadTable keeps the
    // first of two equal names, the map's value wins over the table's.
    CString MapQuery(const CString& map, const CString& table, const CString& join) const {
        return FillText(
            L"SELECT %1.*, %2.* FROM %2 INNER JOIN %1 ON %2.%3 = %1.%3 INNER JOIN Transmitter "
            L"ON %1.Type = Transmitter.Type WHERE %4 AND %5 AND Transmitter.LangID = %6",
            {map, table, join, AppliesToType(L"Transmitter.Type"), AppliesToRevision(map), m_language});
    }
    /// Variables that the transmitter has and the map lists, each for the same type or one of them for all.
    CString VariableQuery(const CString& map) const {
        // Rows of the two maps pair up when their types are equal, or when one names the
        // transmitter's own type and the other covers it. For type 40, a variable row for 999
        // pairs with a listed row for 40, but one for 998 doesn't pair with a listed row for 999.
        // Equal types alone would also let pairs of a foreign type through; the last condition, on
        // Transmitter.Type, removes them.
        const CString variables = L"tmap_ProcVar_to_Trans.Type", listed = map + L".Type";
        return FillText(
            L"SELECT ProcessVariable.*, %1.* FROM ProcessVariable "
            L"INNER JOIN tmap_ProcVar_to_Trans ON ProcessVariable.Code = tmap_ProcVar_to_Trans.Code "
            L"INNER JOIN %1 ON tmap_ProcVar_to_Trans.Code = %1.Code AND (%2 = %3 "
            L"OR (%3 = $TRANSMITTER_TYPE$ AND %4) OR (%2 = $TRANSMITTER_TYPE$ AND %5)) "
            L"INNER JOIN Transmitter ON Transmitter.Type = %3 "
            L"WHERE Transmitter.LangID = %6 AND ProcessVariable.LangID = %6 AND %7",
            {map, variables, listed, AppliesToType(variables), AppliesToType(listed), m_language,
             AppliesToType(L"Transmitter.Type")});
    }
    CString m_language;
};

// clang-format off
constexpr const wchar_t* kCodeTables[] = {
    L"ByteOrderCode", L"ViscosityUnit", L"FrequencyInputUnit", L"EventType", L"EventCode", L"EventActionCode",
    L"OutputBoardCode", L"DIPolarityType", L"DOPolarityType", L"EDCurveCode", L"UpdateRate", L"UpdateRateHart",
    L"ControlOutputTarn", L"CanonicalDataType", L"FrequencyOutputPolarity", L"FingerPrintUnits",
    L"FingerPrintType", L"SpecialBaseTimeUnit", L"EDFitResults", L"PrinterFontSizeCode", L"PrintScreenCode",
    L"PrinterDataBits", L"AlarmSeverityCode", L"AlarmStatusCode", L"AlarmTypeCode", L"PasswordCode",
    L"WorldAreaCode", L"DBConfigurePresetsByCode", L"DBCurrentPresetNumberCode", L"DBNumberOfStagesCode",
    L"DBEnhancedDensityCurveCode", L"PowerSourceCode", L"PVTotalUnitString", L"AIMode", L"AILTypes", L"AIBlocks",
    L"AIChFixedUnits", L"AOCAlgorithm", L"PurgeMode", L"EventState", L"DOState", L"ValveCfgType",
    L"VolumeFlowType", L"StandardGas", L"FCFVAlgorithmState", L"FCFVAbortCode", L"FCFVAbortState", L"WaveForm",
    L"TriggerIndex", L"TriggerOperator", L"WMApproval", L"ResponseTime"};

// Separate names for cache, map and table let several caches share a table: ChAOutputType and
// ChBOutputType both read OutputTypeCode, each through its own map.
struct CodeMap {
    const wchar_t *name, *map = nullptr, *table = nullptr;  // null: tmap_<name>_to_Trans, <name>
};
// A map is written out where its name departs from the pattern, as tmap_ProcVar_to_Trans does for
// ProcessVariable.
constexpr CodeMap kCodeMaps[] = {
    {L"ProcessVariable", L"tmap_ProcVar_to_Trans"}, {L"TemperatureUnit"}, {L"FrequencyOutputModeCode"},
    {L"MassTotInvUnit"}, {L"VolTotInvUnit"}, {L"FrequencyInputTotInvUnit", L"tmap_FITotInvUnit_to_Trans"},
    {L"DensityUnit"}, {L"FlowDirection"}, {L"MassFlowUnit"}, {L"VolFlowUnit"}, {L"SensorFlangeType"},
    {L"SensorMaterial"}, {L"SensorLiner"}, {L"EDMode"}, {L"EDConcentrationCode"},
    {L"ChAOutputType", nullptr, L"OutputTypeCode"}, {L"ChBOutputType", nullptr, L"OutputTypeCode"},
    {L"ChCOutputType", nullptr, L"OutputTypeCode"},
    {L"ChAPowerSourceCode", L"tmap_ChAPowerSource_to_Trans", L"PowerSourceCode"},
    {L"ChBPowerSourceCode", L"tmap_ChBPowerSource_to_Trans", L"PowerSourceCode"},
    {L"ChCPowerSourceCode", L"tmap_ChCPowerSource_to_Trans", L"PowerSourceCode"}, {L"FaultCode"},
    {L"DiscreteInputCode"}, {L"DiscreteInputAssignmentCode"},
    {L"DiscreteOutput1AssignmentCode", nullptr, L"DiscreteOutputAssignmentCode"},
    {L"DiscreteOutput2AssignmentCode", nullptr, L"DiscreteOutputAssignmentCode"},
    {L"DiscreteOutput3AssignmentCode", nullptr, L"DiscreteOutputAssignmentCode"}, {L"BurstCommandCode"},
    {L"SensorTypeCode"}, {L"FrequencyIOScalingOptions", L"tmap_FreqIOScalingOptions_to_Trans"}, {L"CTLCode"},
    {L"FaultActionCode"}, {L"SpecialBaseVolumeUnit", L"tmap_SpecialBaseVolUnit_to_Trans"},
    {L"SpecialBaseGasVolumeUnit", L"tmap_SpecialBaseGasVolUnit_to_Trans"}, {L"SpecialBaseMassUnit"},
    {L"PollingControlCode_Veyra", L"tmap_PollControlCode_to_Trans"},
    {L"PollingControlCode_Not_Veyra", L"tmap_PollControlCode_to_Trans"}, {L"TotalizerControl"},
    {L"ProcVar_PollVarType", nullptr, L"ProcessVariable"}, {L"LanguageCode"}, {L"PrinterTypeCode"},
    {L"DICodePrintTransfer", nullptr, L"DiscreteInputCode"}, {L"WMPrintTransferFormat"}, {L"WMPrintTransferType"},
    {L"WMPrintTransferType_NoPrinter", nullptr, L"WMPrintTransferType"}, {L"GasStdVolFlowUnit"},
    {L"GasStdVolTotInvUnit"}, {L"DOFaultCode", nullptr, L"FaultCode"}, {L"DiagnosticAction"}, {L"PressureUnit"},
    {L"AlarmCode"}, {L"TotalizerResetOptionCode"}, {L"TriggerEventCode"}, {L"FcfvDataSetCode"}, {L"WriteProtect"},
    {L"AIChannels"}, {L"FBIntBlkTypes"}};

// First the name by which the client asks, then the map that lists the variables. FindCacheTable
// compares the name exactly as it is spelled here.
constexpr std::pair<const wchar_t*, const wchar_t*> kVariableMaps[] = {
    {L"EDMeasuredVars", L"tmap_ProcVar_EDMeasuredVars_to_Trans"},
    {L"EDMeasuredVarsNickel", L"tmap_ProcVar_EDMeasuredVarsNickel_to_Trans"},
    {L"ProcVar_PV", L"tmap_ProcVar_PV_to_Trans"}, {L"ProcVar_SV", L"tmap_ProcVar_SV_to_Trans"},
    {L"ProcVar_SensorLimits", L"tmap_ProcVar_SensorLimits_to_Trans"},
    {L"ProcVar_PrimaryMinimumSpan", L"tmap_ProcVar_PrimaryMinimumSpan_to_Trans"},
    {L"ProcVar_TV", L"tmap_ProcVar_TV_to_Trans"}, {L"ProcVar_QV", L"tmap_ProcVar_QV_to_Trans"},
    {L"ProcVar_BurstVar", L"tmap_ProcVar_BurstVar_to_Trans"}, {L"ProcVar_Event", L"tmap_ProcVar_Event_to_Trans"},
    {L"ProcVar_Display", L"tmap_ProcVar_Display_to_Trans"},
    {L"ProcVar_DisplayPrecision", L"tmap_ProcVar_DisplayPrecision_to_Trans"},
    {L"100HzVariable", L"tmap_ProcVar_100HzVar_to_Trans"},
    {L"ProcVar_DBFlowSource", L"tmap_ProcVar_DBFlowSource_to_Trans"},
    {L"ProcVar_FlowSitchVar", L"tmap_ProcVar_FlowSwitchVar_to_Trans"}};
// clang-format on
}  // namespace

// The query is taken by value, so the definition keeps its macros and serves again for the next
// transmitter.
CString ParseSQL(CString query, int type, int revision) {
    const std::pair<std::wstring_view, int> macros[] = {
        {L"$TRANSMITTER_TYPE$", type}, {L"$REVISION_MINUS_ONE$", revision - 1}, {L"$REVISION_PLUS_ONE$", revision + 1}};
    // With revision 5, $REVISION_MINUS_ONE$ becomes 4 and $REVISION_PLUS_ONE$ becomes 6. The
    // search goes on where the number was put in; a number contains no macro, so the loop ends.
    for (const auto& [name, value] : macros)
        for (std::size_t at = 0; (at = query.find(name, at)) != query.npos;)
            query.replace(at, name.size(), std::to_wstring(value));
    return query;
}

std::vector<CacheRecordDef> MakeCacheDefinitions(int language) {
    Builder b(language);
    // These two are keyed by Type, since they are looked up by device or pick-off type and not by
    // Code.
    b.AddCacheDef_Table(L"Transmitter", L"Type");
    b.AddCacheDef_Table(L"PickOffUnit", L"Type");
    for (const wchar_t* table : kCodeTables) b.AddCacheDef_Table(table);

    const CString items = L"tmap_DataItems_to_Trans", toHart = L"tblModbus2HartIDs";
    // Joined by ID but keyed by Name, so the client finds these items by their names.
    b.AddCacheDef_Map_Common(L"DataItems", items, L"DataItems", L"Name", L"ID");
    // DownloadOrder keys these records, so rows without one are left out.
    b.AddCacheDef_Map_Common(L"ModbusUploadDownloadDataItems", L"tmap_TransferItems_to_Trans", L"DataItems",
                             L"DownloadOrder", L"ID", L" AND DownloadOrder IS NOT NULL ORDER BY DownloadOrder");
    b.AddCacheDef_Map_Common(L"OpcItemId", L"tmap_OpcItemId_to_Trans", L"OpcItemId", L"Code", L"Code");
    b.AddCacheDef_Map_Common(L"HartReadWriteMap", items, L"HartReadWriteMap", L"ID", L"ID");
    // HartDownload and HartUpload read the same table; only the map decides which rows each of
    // them gets.
    b.AddCacheDef_Map_Common(L"HartDownload", L"tmap_Modbus2HartRead_to_Trans", toHart, L"ID", L"ID");
    b.AddCacheDef_Map_Common(L"HartUpload", L"tmap_Modbus2HartWrite_to_Trans", toHart, L"ID", L"ID");

    // DOFaultCode, for example, has no map of its own in the list, so it uses
    // tmap_DOFaultCode_to_Trans, but it reads the table FaultCode.
    for (const CodeMap& m : kCodeMaps)
        b.AddCacheDef_Map(m.name, m.map ? m.map : L"tmap_" + CString(m.name) + L"_to_Trans",
                          m.table ? m.table : m.name);

    // Shared by the two queries below that join Transmitter. The language part begins with AND, so
    // it must follow another condition.
    const CString type = AppliesToType(L"Transmitter.Type"), ofLanguage = L" AND Transmitter.LangID = " + b.language();
    // The key is the Type of the map row, so a row for the type itself and one for 999 can both be
    // in the cache.
    b.AddCacheDef_SQL(
        L"TransmitterDelay", L"Type",
        L"SELECT tmap_TransmitterDelay_to_Trans.* FROM tmap_TransmitterDelay_to_Trans INNER JOIN Transmitter "
        L"ON tmap_TransmitterDelay_to_Trans.Type = Transmitter.Type WHERE " +
            type + ofLanguage + L" AND " + AppliesToRevision(L"tmap_TransmitterDelay_to_Trans"));
    // Has no macros, so it doesn't depend on the transmitter. Under the mode's Code only one row
    // of each mode would be kept, hence the key KeyCode.
    b.AddCacheDef_SQL(L"EDModeToProcVar", L"KeyCode",
                      L"SELECT tmap_EDMode_to_ProcVar.*, EDMode.* FROM EDMode INNER JOIN tmap_EDMode_to_ProcVar "
                      L"ON EDMode.Code = tmap_EDMode_to_ProcVar.EDMode WHERE EDMode.LangID = " +
                          b.language());
    // The map's columns come first, then the screen's and the category's, so where a name occurs
    // more than once the map's value is cached.
    b.AddCacheDef_SQL(L"Screens", L"Code",
                      L"SELECT tmap_Screens_to_Trans.*, Screens.*, ScreenCategory.* FROM ScreenCategory "
                      L"INNER JOIN Screens ON ScreenCategory.CategoryCode = Screens.CategoryCode "
                      L"INNER JOIN tmap_Screens_to_Trans ON Screens.Code = tmap_Screens_to_Trans.Code "
                      L"INNER JOIN Transmitter ON tmap_Screens_to_Trans.Type = Transmitter.Type WHERE " +
                          type + ofLanguage + L" AND " + AppliesToRevision(L"tmap_Screens_to_Trans"));

    for (const auto& [name, map] : kVariableMaps) b.AddCacheDef_MapToPV(name, map);
    b.AddCacheDef_MapToPVFixedUnit(L"ProcVar_FixedUnits", L"tmap_ProcVar_FixedUnits_to_Trans");
    // Returning a member of a local object would copy the vector; the builder is finished, so it
    // is moved out.
    return std::move(b.definitions);
}
