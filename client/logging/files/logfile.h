// A table in a UTF-16 file, in one of three formats; one that was saved otherwise goes on as it is. For the logger and
// for the transmitter's capture.
#pragma once
#include "client/logging/run/messages.h"
#include "client/transfer/text/draftfile.h"
#include <memory>

enum class LogFormat { Txt, Csv, Dif };

class CLogFile {
public:
    /// `delimiter` is for Txt: Csv has tabs.
    static std::unique_ptr<CLogFile> Create(LogFormat, const CString& delimiter);
    virtual ~CLogFile() = default;
    bool Open(const CString& path, bool append);
    bool IsOpen() const { return m_stream.IsOpen(); }
    bool WriteTrailer();  ///< Close does it, too
    bool Close();         ///< false when the file lacks anything that it was given since Open
    /// For a table that has an end: an earlier file outlives one that fails, or that Finish is told isn't complete.
    bool OpenDraft(const CString& path) { return m_draft.Open(path, CFileStream::writeUnicode); }
    bool Finish(bool isComplete);
    CString GetDraftPath() const { return m_draft.IsInPlace() ? L"" : m_draft.GetPath(); }
    std::uint64_t GetBytesWritten() const { return m_bytes; }

    struct Cell {
        CString text;
        bool isQuoted = true;    ///< in Csv
        bool isHeading = false;  ///< in Dif, where all others go as numbers
    };
    using Cells = std::vector<Cell>;
    // Each arrives whole or, with the answer false, not at all. It may be tried again.
    bool Write(const CLogMessage&);
    bool WriteRow(const Cells& cells) { return WriteWhole(Row(cells)); }
    bool WriteCaptureHeader(const Cells& cells) { return WriteWhole(Preamble(cells.size(), true) + Row(cells)); }

private:
    virtual CString Row(const Cells&) const = 0;
    virtual CString Preamble(std::size_t /*columns*/, bool /*ofCapture*/) const { return {}; }
    virtual CString Trailer() const { return {}; }
    virtual CString Closing(const CString& /*tornLine*/) const { return {}; }
    bool WriteHeader(const CHeaderMessage&);
    bool WriteWhole(const CString&);
    CString ReadEnd();
    CString FindTrailer(const CString& end) const;

    CFileStream m_stream;
    DraftFile m_draft{m_stream};
    std::uint64_t m_bytes = 0;
    CString m_refused;  // the first text that the file hasn't taken yet
    bool m_isTorn = false, m_hasTrailer = false;
};
