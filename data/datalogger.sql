-- Variables for logging on the PC. Their rows come with the logger.
CREATE TABLE AllVars (Name TEXT, LangID INT, HartCommandPath TEXT, HartCommandPathSorn TEXT, HartUnitsParamPathSorn TEXT,
    HartWriteValue INT, ModbusRegName TEXT);
CREATE TABLE HartCommands (Command TEXT, VarCount INT);
CREATE TABLE ModbusUnitsRegs (Name TEXT, LangID INT, ModbusUnitsRegName TEXT);
CREATE TABLE ModbusSpecialUnits (ModbusUnitsRegName TEXT, ModbusSpecialUnitsRegName TEXT);
CREATE TABLE ModbusUnitsConversionTable (ModbusRegName TEXT, TableName TEXT);
CREATE TABLE PresetUnits (Name TEXT, LangID INT, UnitsString TEXT);
CREATE TABLE Favorites (Name TEXT, LangID INT);
