/*
 * Turns log messages into the rows of three file formats and appends them so that a failed write
 * leaves no half row behind. Open prepares an existing file by removing an old trailer and ending
 * a torn line; after that, headers, records, notes and trailer go through WriteWhole. The formats
 * supply just the text, through Row, Preamble, Trailer and Closing. WriteWhole remembers a refused
 * text until it gets through, and Close uses that to tell whether the file is complete after all.
 */
#include "client/logging/files/logfile.h"
#include "client/logging/texts.h"
#include "platform/base/locale.h"
#include "shared/qortools/numbers.h"
#include <algorithm>

namespace {
// A stream no longer than this has no text yet: WriteHeader then puts the preamble first, and
// WriteTrailer has nothing to close.
constexpr std::uint64_t kSignature = 2;  // bytes

// Quotes inside are doubled, so 5" pipe becomes "5"" pipe".
CString Quoted(const CString& text) {
    CString quoted = L"\"";
    for (const wchar_t c : text) quoted.append(c == L'"' ? 2 : 1, c);
    return quoted + L'"';
}

class CTxtLogFile : public CLogFile {
public:
    explicit CTxtLogFile(CString delimiter) : m_delimiter(std::move(delimiter)) {}

private:
    CString Row(const Cells& cells) const override {
        CString line;
        for (const Cell& cell : cells) line += (&cell == &cells[0] ? L"" : m_delimiter) + Text(cell);
        return line + L"\r\n";
    }
    virtual CString Text(const Cell& cell) const {
        // With a comma as delimiter, 1,5 is written as "1,5". An empty delimiter would be found in
        // any text, hence the first test. A leading quote must be quoted as well, or a reader
        // would take it for the start of a quoted cell.
        const bool isTakenApart = !m_delimiter.empty() && cell.text.find(m_delimiter) != cell.text.npos;
        return isTakenApart || cell.text.starts_with(L'"') ? Quoted(cell.text) : cell.text;
    }
    /// An open quote would swallow the next header.
    CString Closing(const CString& torn) const override { return std::ranges::count(torn, L'"') % 2 ? L"\"" : L""; }
    const CString m_delimiter;
};

// Cells are separated by tabs, and here the cell's own flag decides on quotes, whatever its text
// contains.
class CCsvLogFile : public CTxtLogFile {
public:
    CCsvLogFile() : CTxtLogFile(L"\t") {}

private:
    CString Text(const Cell& cell) const override { return cell.isQuoted ? Quoted(cell.text) : cell.text; }
};

/// The format has its own way to write numbers.
CString WithPoint(const CString& text) {
    // Judged by characters alone: with a decimal comma 12,5 passes and is converted, while 12:30
    // is left as it is because of the colon.
    const bool isNumber = text.find_first_not_of(L"+-0123456789e" + UserLocale().numbers.decimal) == text.npos;
    return isNumber ? QorUtility::GetWriteFormatString(text) : text;
}

/// The odd line ends and the small "v" are those of the files that exist.
class CDifLogFile : public CLogFile {
    CString Preamble(std::size_t columns, bool ofCapture) const override {
        const CString start = L"TABLE\r\n0,1\r\n\"Data Logged\"\r\nVECTORS\r\n0,1\r\n\"\"";
        return start + (ofCapture ? Format(L"\nTUPLES\r\n0,%u\r\n\"\"\r\nDATA\r\n0,0\r\n\"\"\r\n", columns)
                                  : Format(L"\r\nTUPLES\r\n0,%u\r\n\"\"\nDATA\n0,0\r\n\"\"\r\n", columns));
    }
    CString Row(const Cells& cells) const override {
        CString row = L"-1,0\r\nBOT\r\n";
        for (const Cell& cell : cells)
            row +=
                cell.isHeading ? L"1,0\r\n" + Quoted(cell.text) + L"\r\n" : L"0," + WithPoint(cell.text) + L"\r\nv\n";
        return row;
    }
    CString Trailer() const override { return L"-1,0\r\nEOD\r\n"; }
};

CLogFile::Cells CellsOf(const LogStamp& stamp) {
    return {{stamp.date}, {stamp.time}, {QorUtility::GetLocaleFormatedString(Format(L"%.3f", stamp.elapsed), 3)}};
}
}  // namespace

std::unique_ptr<CLogFile> CLogFile::Create(LogFormat format, const CString& delimiter) {
    if (format == LogFormat::Txt) return std::make_unique<CTxtLogFile>(delimiter);
    if (format == LogFormat::Csv) return std::make_unique<CCsvLogFile>();
    return std::make_unique<CDifLogFile>();
}

bool CLogFile::Open(const CString& path, bool append) {
    const UINT kept = append ? CFile::modeNoTruncate : 0u;
    if (!m_stream.Open(path, CFile::modeCreate | CFile::modeWrite | CFileStream::writeUnicode | kept)) return false;
    // UTF-16 text needs an even number of bytes. A length of 5 is extended to 6, which completes
    // the last character; a single byte is dropped and the file starts empty.
    if (const std::uint64_t length = m_stream.GetLength(); m_stream.GetEncoding() == Encoding::Utf16 && length % 2)
        m_stream.SetLength(length > 1 ? length + 1 : 0);  // torn by a crash, or emptied but for a line end
    CString end = ReadEnd();
    if (const CString trailer = FindTrailer(end); !trailer.empty()) {
        // The file is cut in bytes but the trailer is measured in characters: 11 of them take 22
        // bytes in UTF-16. The copy in memory is shortened as well, so that the search for a torn
        // line sees the file's new end.
        m_stream.SetLength(m_stream.GetLength() - Encode(trailer, m_stream.GetEncoding()).size());
        end.resize(end.size() - trailer.size());
    }
    // Without any line end rfind gives npos, and adding 1 wraps to 0, so the whole text counts as
    // torn. After a proper line end nothing is left.
    const CString torn = end.substr(end.rfind(L'\n') + 1);
    m_stream.SeekToEnd();
    if (!torn.empty()) m_stream.WriteLine(Closing(torn));
    return !m_stream.HasFailed();
}
// The limit is even, so in UTF-16 the read starts on a whole character, provided Open has made the
// length even first. Reading moves the position, which Open then sets back to the end.
CString CLogFile::ReadEnd() {
    constexpr std::uint64_t kLongest = 32768;
    std::string bytes(std::min(m_stream.GetLength(), kLongest), 0);
    m_stream.Seek(m_stream.GetLength() - bytes.size());
    m_stream.Read(bytes.data(), bytes.size());
    return Decode(bytes, m_stream.GetEncoding());
}
/// An earlier table's. A spreadsheet may have changed its line ends.
CString CLogFile::FindTrailer(const CString& end) const {
    const auto bare = [](CString text) { return std::erase_if(text, [](wchar_t c) { return c < L' '; }), text; };
    // Looks for the last "-1,0" in a DIF file. Rows start with it too, so the rest must equal the
    // trailer apart from control characters. The text is returned as found, since with bare line
    // feeds it has 9 characters instead of 11 and Open cuts off exactly that many.
    const std::size_t start = end.rfind(Trailer().substr(0, Trailer().find(L'\r')));
    const CString last = start == end.npos ? L"" : end.substr(start);
    return bare(last) == bare(Trailer()) ? last : L"";
}
bool CLogFile::WriteTrailer() {
    // Close and Finish both come here; the flag keeps a second call from adding another trailer.
    const bool isDue = !m_hasTrailer && !Trailer().empty() && m_stream.GetPosition() > kSignature;
    return !isDue || (m_hasTrailer = WriteWhole(Trailer()));
}
/// The stream remembers also a failure that has been made good.
bool CLogFile::Close() {
    WriteTrailer();
    // A failure counts as mended if no refused text is outstanding and the flush succeeds. This
    // must be settled before the stream is closed. A trailer that fails just above lands in
    // m_refused and so prevents it.
    const bool isMended = m_stream.HasFailed() && m_refused.empty() && m_stream.Flush();
    return m_stream.Close() || isMended;
}
bool CLogFile::Finish(bool isComplete) {
    WriteTrailer();
    return m_draft.Finish(isComplete) || (m_draft.Discard(), false);
}

// After a failed write the position returns to the old end and the file is cut there. If the cut
// fails too, m_isTorn stays set and the next call has to make the cut before it may write.
bool CLogFile::WriteWhole(const CString& text) {
    const std::uint64_t before = m_stream.GetPosition();
    if (!m_isTorn || m_stream.SetLength(before)) {
        m_isTorn = !m_stream.Write(text);
        if (!m_isTorn) {
            // The signature isn't counted: a first write that takes the position from 0 to 102
            // adds 100.
            m_bytes += m_stream.GetPosition() - std::max(before, kSignature);
            // Only the same text, tried again with success, settles the refusal. Other rows may be
            // written meanwhile, but Close still reports the gap.
            if (text == m_refused) m_refused.clear();
            return true;
        }
        m_stream.Seek(before);
        m_isTorn = !m_stream.SetLength(before);
    }
    if (m_refused.empty()) m_refused = text;
    return false;
}
bool CLogFile::WriteHeader(const CHeaderMessage& header) {
    Cells cells{{LoadString(IDS_LOG_DATE)}, {LoadString(IDS_LOG_TIME)}, {LoadString(IDS_LOG_ELAPSED)}};
    for (const LogVeriableData& v : header.values) cells.push_back({v.name + L"(" + v.units + L")"});
    cells.insert(cells.end(), {{LoadString(IDS_LOG_STATUS)}, {LoadString(IDS_LOG_NOTES)}});
    for (Cell& cell : cells) {
        cell.isHeading = true;
        // A line break within a unit would otherwise split the header row.
        std::ranges::replace_if(
            cell.text, [](wchar_t c) { return c < L' '; }, L' ');  // a special unit may have any
    }
    // A header appended to a file with content goes in as a further row, without a second
    // preamble. For two variables the column count is 3 + 2 + 2 = 7.
    const bool isNew = m_stream.GetPosition() <= kSignature;
    return WriteWhole((isNew ? Preamble(cells.size(), false) : CString()) + Row(cells));
}
bool CLogFile::Write(const CLogMessage& message) {
    if (const auto* header = std::get_if<CHeaderMessage>(&message)) return WriteHeader(*header);
    if (const auto* record = std::get_if<CProcessVarMessage>(&message)) {
        // The order of cells must match WriteHeader: date, time, elapsed, the variables, status.
        Cells cells = CellsOf(record->stamp);
        for (const LogVeriableData& v : record->values) cells.push_back({v.lastValue});
        cells.push_back({.text = record->status, .isQuoted = false});
        return WriteRow(cells);
    }
    const CNotesMessage& note = std::get<CNotesMessage>(message);
    Cells cells = CellsOf(note.stamp);
    // With two variables the row grows from 3 to 6 cells, and the note becomes the seventh, under
    // its heading.
    cells.resize(cells.size() + note.variableCount + 1);  // under the variables and the status
    cells.push_back({note.note});
    return WriteRow(cells);
}
