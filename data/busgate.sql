CREATE TABLE Folders1 (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0, Simulate INT DEFAULT 0);
CREATE TABLE DataItems1 (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    Simulate INT DEFAULT 0, SimulationEnabled INT DEFAULT 0, SimulationSignalID INT DEFAULT 0, IsArray INT DEFAULT 0,
    ArrayLowerBound INT DEFAULT 0, ArrayElementCount INT DEFAULT 0, InitialValueFlag INT DEFAULT 0,
    InitialValue TEXT DEFAULT '', UseConversion INT DEFAULT 0, ConversionID INT DEFAULT 0, EUUnits TEXT DEFAULT '',
    Description TEXT DEFAULT '', CloseLabel TEXT DEFAULT '', OpenLabel TEXT DEFAULT '', DefDisplay TEXT DEFAULT '',
    FgColor INT DEFAULT 0, BkColor INT DEFAULT 0, Blink INT DEFAULT 0, BMPFile TEXT DEFAULT '',
    SoundFile TEXT DEFAULT '', HTMLFile TEXT DEFAULT '', AVIFile TEXT DEFAULT '', RegisterClass INT DEFAULT 0,
    RegisterNumber INT DEFAULT 0, BitField INT DEFAULT 0, BitOffset INT DEFAULT 0, BitCount INT DEFAULT 0,
    DataTypeCode INT DEFAULT 0, StringLength INT DEFAULT 0, AlarmsEnabled INT DEFAULT 0, AlarmInfo TEXT DEFAULT '',
    DigitalAlarmDefinitionID INT DEFAULT 0, LimitAlarmDefinitionID INT DEFAULT 0);
CREATE TABLE Folders2 AS SELECT * FROM Folders1;
CREATE TABLE Folders3 AS SELECT * FROM Folders1;
CREATE TABLE DataItems2 AS SELECT * FROM DataItems1;
CREATE TABLE DataItems3 AS SELECT * FROM DataItems1;
CREATE TABLE DataItems4 AS SELECT * FROM DataItems1;

-- One line with one transmitter; its registers follow from the catalogue. 32-bit values are taken with the low word
-- first, the order of floats unless the transmitter's register 40521 says otherwise. The client knows that register and
-- puts other orders right, and whole numbers, which come with the high word first.
INSERT INTO Ports (ID, Name, TransmissionMode, FileName, BaudRate, ByteSize)
    VALUES (1, 'GenericPort', 1, 'COM1', 38400, 8);
INSERT INTO DeviceParameters (ID, MaxReadCoils, MaxReadInputs, MaxReadHoldingRegisters, MaxReadInputRegisters,
    MaxWriteCoils, MaxWriteRegisters, SwapWords) VALUES (1, 2000, 2000, 125, 125, 800, 100, 1);
INSERT INTO Devices (ID, ParentID, Name, Address, Parameters, ReadTimeout, WriteTimeout, TimeoutsToSuspend,
    SuspendPeriod, MaxMergeBits, MaxMergeWords) VALUES (1, 1, 'GenericVeyra', 1, 1, 1000, 1000, 3, 10000, 32, 16);

-- Answered by the server itself: the type says which set it is, the register number which setting.
INSERT INTO Devices (ID, ParentID, Name, Type) VALUES
    (2, 1, 'Control_SerialPort', 256), (3, 1, 'Control_DevicePolling', 257), (4, 1, 'Control_ModbusIO', 258);
INSERT INTO DataItems1 (ParentID, Name, RegisterNumber, DataTypeCode, StringLength, RegisterClass, InitialValueFlag)
    VALUES
    (2, 'strFileName_Str4', 0, 16, 4, 4, 1),
    (2, 'dwBaudRate', 4, 8, 0, 4, 1),
    (2, 'wParityCode', 7, 7, 0, 4, 1),
    (2, 'wByteSize', 8, 7, 0, 4, 1),
    (2, 'wStopBitsCode', 9, 7, 0, 4, 1),
    (2, 'wTxModeCode', 10, 7, 0, 4, 1),
    (2, 'wHearsOtherMaster', 11, 7, 0, 4, 1),
    (2, 'wIsSilent', 12, 7, 0, 4, 1),
    (3, 'strPollAddress_Str15', 0, 16, 15, 4, 1),
    (3, 'wAddress', 15, 7, 0, 4, 1),
    (4, 'wLocationTypeCode', 1, 7, 0, 4, 1),
    (4, 'wDataTypeCode', 2, 7, 0, 4, 1),
    (4, 'wStartingAddress', 3, 7, 0, 4, 1),
    (4, 'wDataLength', 4, 7, 0, 4, 1),
    (4, 'wWriteToDevice', 5, 7, 0, 4, 1),
    (4, 'wPerformRequest', 6, 7, 0, 4, 1),
    (4, 'nlResultCode', 7, 4, 0, 4, 1),
    (4, 'strValue_Str40', 8, 16, 40, 4, 1);
