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
