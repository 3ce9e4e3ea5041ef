/*
 * Appends a line for each alarm to a log in the user's documents, in the encoding the file already
 * has. All lines of one call carry the same time and go out in a single write.
 */
#include "client/views/monitoring/status/statuslog.h"
#include "platform/base/encodings.h"
#include "platform/base/file.h"
#include "platform/base/folder.h"

std::filesystem::path StatusLogFile() { return DocumentsFolder() / "staterr.log"; }

bool AppendToStatusLog(std::span<const CString> alarms, const SYSTEMTIME& now) {
    const CString time = FormatTime(L"%m/%d/%y %H:%M:%S ", now) + (now.wHour < 12 ? L"AM" : L"PM");
    CString lines;
    for (const CString& alarm : alarms) lines += time + L"  " + alarm + L" \r\n";

    CFile file;
    // Creates the file if need be, yet keeps what an existing one holds.
    constexpr UINT kAppend = CFile::modeCreate | CFile::modeNoTruncate | CFile::modeReadWrite;
    if (!file.Open(FromUtf8(StatusLogFile().string()), kAppend)) return false;
    const Encoding encoding = EncodingOf(file, Encoding::Utf16);
    const std::string bytes = Encode(lines, encoding);  // without a signature
    const std::uint64_t character = encoding == Encoding::Utf16 ? 2 : 1;
    // In UTF-16, a length of 101 bytes gives 101 / 2 * 2 = 100, so the stray byte is overwritten
    // and the new text stays aligned.
    const std::uint64_t end = file.GetLength() / character * character;  // a crash may have left half of one
    file.Seek(end);
    // Cuts off whatever part of a failed write got through.
    if (!file.Write(bytes.data(), bytes.size())) file.SetLength(end);
    return file.Close();
}
