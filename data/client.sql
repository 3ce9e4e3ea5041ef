-- What follows from the tables of data/client.
CREATE TABLE ScreenCategory AS SELECT DISTINCT Category AS CategoryCode, Category AS CategoryName FROM Screen;
CREATE TABLE Screens AS SELECT Code, Category AS CategoryCode, Name, bModbusOnly, bHartOnly, bUSPOnly FROM Screen;
DROP TABLE Screen;

CREATE TABLE ProcessVariable AS
    SELECT Code, LangID, v.Name, UnitsTableName, UnitsRegisterName, SpecialUnitsRegisterName, RegisterName,
        IsConfigurable, MandatoryFeatureBits
    FROM Variable v INNER JOIN Quantity q ON v.Quantity = q.Name;
CREATE TABLE PVTotalUnitString AS
    SELECT Code, LangID, v.Name, t.UnitsTableName, t.UnitsRegisterName, MandatoryFeatureBits
    FROM Variable v INNER JOIN Quantity q ON v.Quantity = q.Name INNER JOIN Quantity t ON q.Total = t.Name;
DROP TABLE Variable;
CREATE INDEX by_ProcessVariable ON ProcessVariable (LangID, Code);

UPDATE DataItems SET UnitConversionTable = q.UnitsTableName FROM Quantity q WHERE DataItems.Name = q.UnitsRegisterName;

-- The transfer of configurations. Its list has a map of its own: "DataItems" offers a model more than it has.
UPDATE DataItems SET DownloadOrder = t.DownloadOrder, bDownload = 'Yes' FROM TransferRegisters t
    WHERE DataItems.Name = t.Name;
CREATE TABLE tmap_TransferItems_to_Trans AS
    SELECT ID, Type, RevisionMin, RevisionMax FROM TransferRegisters t INNER JOIN DataItems d ON t.Name = d.Name;
CREATE TABLE tblModbus2HartIDs (ID INTEGER PRIMARY KEY, ModbusID, DevType, HartReadID, HartWriteID);
INSERT INTO tblModbus2HartIDs
    SELECT t.rowid, m.ID, t.Type, r.ID, w.ID FROM TransferFields t INNER JOIN DataItems m ON t.Name = m.Name
    INNER JOIN DataItems r ON t.ReadName = r.Name INNER JOIN DataItems w ON t.WriteName = w.Name;
CREATE TABLE tmap_Modbus2HartRead_to_Trans AS SELECT rowid AS ID, Type, RevisionMin, RevisionMax FROM TransferFields;
CREATE TABLE tmap_Modbus2HartWrite_to_Trans AS SELECT * FROM tmap_Modbus2HartRead_to_Trans;
CREATE INDEX by_TransferItems ON tmap_TransferItems_to_Trans (Type);
CREATE INDEX by_Modbus2HartRead ON tmap_Modbus2HartRead_to_Trans (Type);
CREATE INDEX by_Modbus2HartWrite ON tmap_Modbus2HartWrite_to_Trans (Type);
DROP TABLE TransferRegisters;
DROP TABLE TransferFields;
