-- Variables for logging on the PC; tools/databases/datalogger.cpp adds the tables of units, commands and status bits.
-- A row with a DeviceType holds for that transmitter only (999: for all), in those software revisions.
-- OptionalVariable: the code under which the client database tells whether it is installed. Mask: of a status bit.
CREATE TABLE AllVars (Name TEXT, LangID INT, HartCommandPath TEXT, HartCommandPathSorn TEXT, HartUnitsParamPathSorn TEXT,
    HartWriteValue INT, ModbusRegName TEXT, OptionalVariable INT, Mask INT, DeviceType INT, RevisionMin INT, RevisionMax INT);
CREATE TABLE ProcessVars (Name TEXT, LangID INT, DeviceType INT, RevisionMin INT, RevisionMax INT);
CREATE TABLE Diagnostics AS SELECT * FROM ProcessVars;
CREATE TABLE OutputVars AS SELECT * FROM ProcessVars;
CREATE TABLE StatusVars AS SELECT * FROM ProcessVars;
CREATE TABLE HartStatusParams (ParamPath TEXT, DeviceType INT, RevisionMin INT, RevisionMax INT);
CREATE TABLE HartCommands (Command TEXT, VarCount INT);
CREATE TABLE ModbusUnitsRegs (Name TEXT, LangID INT, ModbusUnitsRegName TEXT);
CREATE TABLE ModbusSpecialUnits (ModbusUnitsRegName TEXT, ModbusSpecialUnitsRegName TEXT);
CREATE TABLE ModbusUnitsConversionTable (ModbusRegName TEXT, TableName TEXT);
CREATE TABLE PresetUnits (Name TEXT, LangID INT, UnitsString TEXT, DeviceType INT, RevisionMin INT, RevisionMax INT);
CREATE INDEX by_AllVars ON AllVars (Name, LangID);
