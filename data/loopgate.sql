CREATE TABLE Commands (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    Simulate INT DEFAULT 0, Command INT DEFAULT 0, RequestFields INT DEFAULT 0, RequestBytes INT DEFAULT 0,
    Scan INT DEFAULT 0, ResponseBytes INT DEFAULT 0);
CREATE TABLE DataItems (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    Simulate INT DEFAULT 0, SpareFlag INT DEFAULT 0, ItemOption1 INT DEFAULT 0, SimulationSignalID INT DEFAULT 0,
    ItemOption2 INT DEFAULT 0, ItemValue1 INT DEFAULT 0, ItemValue2 INT DEFAULT 0, ItemOption3 INT DEFAULT 0,
    DefaultValue TEXT DEFAULT '', UseConversion INT DEFAULT 0, ConversionID INT DEFAULT 0, EUUnits TEXT DEFAULT '',
    Description TEXT DEFAULT '', CloseLabel TEXT DEFAULT '', OpenLabel TEXT DEFAULT '', DefaultDisplay TEXT DEFAULT '',
    FgColor INT DEFAULT 0, BkColor INT DEFAULT 0, Blink INT DEFAULT 0, BMPFile TEXT DEFAULT '',
    SoundFile TEXT DEFAULT '', HTMLFile TEXT DEFAULT '', AVIFile TEXT DEFAULT '', FieldKind INT DEFAULT 0,
    ByteOffset INT DEFAULT 0, ReadOnly INT DEFAULT 0, ExtraByte1 INT DEFAULT 0, ExtraByte2 INT DEFAULT 0,
    DataType INT DEFAULT 0, Length INT DEFAULT 0, ItemOption4 INT DEFAULT 0, ItemText TEXT DEFAULT '',
    DigitalAlarmID INT DEFAULT 0, LimitAlarmID INT DEFAULT 0);

-- One line. All devices but "Control" stand for the transmitter on it; they follow from the catalogue.
INSERT INTO Ports (ID, Name, TransmissionMode, FileName, BaudRate, ByteSize, ParityChecking, ParityScheme)
    VALUES (1, 'COM1', 1, 'COM1', 1200, 8, 1, 1);
INSERT INTO Devices (ID, ParentID, Name) VALUES (1, 1, 'Control');

-- Answered by the server itself: the offset says which setting an item is.
INSERT INTO Commands (ID, ParentID, Name, Command) VALUES (1, 1, 'SC256_SerialPort', 256), (2, 1, 'SC257_DevicePolling', 257);
INSERT INTO DataItems (ParentID, Name, ByteOffset, DataType, Length, FieldKind, ItemOption3) VALUES
    (1, 'strFileName_Str4', 0, 5, 4, 2, 1),
    (1, 'dwBaudRate', 4, 3, 3, 2, 1),
    (1, 'byParityCode', 7, 1, 1, 2, 1),
    (1, 'byByteSize', 8, 1, 1, 2, 1),
    (1, 'byStopBitsCode', 9, 1, 1, 2, 1),
    (1, 'byTxModeCode', 10, 1, 1, 2, 1),
    (1, 'byWriteMode', 11, 1, 1, 2, 1),
    (1, 'wIsSilent', 12, 2, 2, 2, 1),
    (2, 'strPollAddress_Str15', 0, 5, 15, 2, 1),
    (2, 'byShortAddress', 15, 1, 1, 2, 1),
    (2, 'strTag_Str8', 16, 5, 8, 2, 1);
