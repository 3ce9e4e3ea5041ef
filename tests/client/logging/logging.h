// A technician at the data logger.
#pragma once
#include "client/logging/datalogger.h"
#include "client/logging/files/filechoice.h"
#include "tests/client/views/technician.h"

using Texts = std::vector<CString>;
Texts Split(const CString& text, const CString& separator);
CString ReadUtf16(const CString& path);           ///< without the signature, which must be there
std::vector<Texts> ReadCsv(const CString& path);  ///< without the quotes

class Logging : public Technician {
protected:
    void OpenLogger(TransmitterSettings, Line);
    Texts Offered(int list);
    void ShowPage(int list);
    void Add(const Texts& names);
    void Start(bool timed, const CString& periodMs);
    int Records() { return std::stoi(See().text(DataLoggerDialog::RecordCount)); }
    bool WaitForMoreRecords(int count);
    CString Shown(int row, int column);  ///< in the log list
    static void Answer(int button);      ///< of the question about a file that exists
    CString Path(const char* name = "log.csv") const;
};
