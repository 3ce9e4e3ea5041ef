-- Tables that both servers read, by the position of their columns. No cell may be NULL, no name may have a dot.
CREATE TABLE Ports (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    Simulate INT DEFAULT 0, TransmissionMode INT DEFAULT 0, FileName TEXT DEFAULT '', BaudRate INT DEFAULT 0,
    ByteSize INT DEFAULT 0, OutxCtsFlow INT DEFAULT 0, ParityChecking INT DEFAULT 0, ParityScheme INT DEFAULT 0,
    RtsControl INT DEFAULT 0, StopBits INT DEFAULT 0);
CREATE TABLE Devices (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    Simulate INT DEFAULT 0, Address INT DEFAULT 0, Type INT DEFAULT 0, Parameters INT DEFAULT 0,
    ReadTimeout INT DEFAULT 0, WriteTimeout INT DEFAULT 0, TimeoutsToSuspend INT DEFAULT 0, SuspendPeriod INT DEFAULT 0,
    MaxMergeBits INT DEFAULT 0, MaxMergeWords INT DEFAULT 0);
CREATE TABLE Conversions (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    ConversionType INT DEFAULT 0, LowEU DOUBLE DEFAULT 0, HighEU DOUBLE DEFAULT 0, LowInstrument DOUBLE DEFAULT 0,
    HighInstrument DOUBLE DEFAULT 0, ClampMode INT DEFAULT 0, LowClamp DOUBLE DEFAULT 0, HighClamp DOUBLE DEFAULT 0);
CREATE TABLE SimulationSignals (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    SignalType INT DEFAULT 0, Position DOUBLE DEFAULT 0, Amplitude DOUBLE DEFAULT 0, Period DOUBLE DEFAULT 0,
    Phase DOUBLE DEFAULT 0, Ratio DOUBLE DEFAULT 0, NumSteps INT DEFAULT 0);
CREATE TABLE DeviceParameters (
    ID INTEGER PRIMARY KEY, ParentID INT DEFAULT 0, Name TEXT DEFAULT '', Sequence INT DEFAULT 0,
    MaxReadCoils INT DEFAULT 0, MaxReadInputs INT DEFAULT 0, MaxReadHoldingRegisters INT DEFAULT 0,
    MaxReadInputRegisters INT DEFAULT 0, BlockFlag1 INT DEFAULT 0, BlockFlag2 INT DEFAULT 0, BlockFlag3 INT DEFAULT 0,
    BlockFlag4 INT DEFAULT 0, MaxWriteCoils INT DEFAULT 0, MaxWriteRegisters INT DEFAULT 0, BlockValue1 INT DEFAULT 0,
    BlockValue2 INT DEFAULT 0, Option01 INT DEFAULT 0, Option02 INT DEFAULT 0, Option03 INT DEFAULT 0,
    Option04 INT DEFAULT 0, Option05 INT DEFAULT 0, Option06 INT DEFAULT 0, Option07 INT DEFAULT 0,
    Option08 INT DEFAULT 0, Option09 INT DEFAULT 0, Option10 INT DEFAULT 0, Option11 INT DEFAULT 0,
    Option12 INT DEFAULT 0, Option13 INT DEFAULT 0, Option14 INT DEFAULT 0, Option15 INT DEFAULT 0,
    Option16 INT DEFAULT 0, Option17 INT DEFAULT 0, Option18 INT DEFAULT 0, Option19 INT DEFAULT 0,
    Option20 INT DEFAULT 0, Option21 INT DEFAULT 0, SwapWords INT DEFAULT 0, DeviceFlag INT DEFAULT 0);
