// The set-up of a run as a file: lines of a keyword and its value, "STARTTIME:14:5:0".
#pragma once
#include "client/logging/files/filechoice.h"

struct LoggerSettings {
    FileChoice::Settings file;
    CString updateRate;
    int updateUnits;
    bool logsStatus;
    struct Moment {
        SYSTEMTIME time;
        bool isEnabled;
    } start, stop;
    bool append;
    std::vector<CString> variables;  ///< English, so that every user can load them
};

void WriteSettings(CFileStream&, const LoggerSettings&);
/// What the file doesn't name stays; variables are added. False when it is another kind of file.
bool ReadSettings(CFileStream&, LoggerSettings&);
