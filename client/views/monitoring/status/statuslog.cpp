#include "client/views/monitoring/status/statuslog.h"
#include "client/transfer/text/encodings.h"
#include "platform/base/file.h"
#include "platform/base/folder.h"

std::filesystem::path StatusLogFile() { return DocumentsFolder() / "staterr.log"; }

bool AppendToStatusLog(std::span<const CString> alarms, const SYSTEMTIME& now) {
    const CString time = FormatTime(L"%m/%d/%y %H:%M:%S ", now) + (now.wHour < 12 ? L"AM" : L"PM");
    CString lines;
    for (const CString& alarm : alarms) lines += time + L"  " + alarm + L" \r\n";
    const std::string bytes = ToUtf16(lines);  // without a signature

    CFile file;
    if (!file.Open(FromUtf8(StatusLogFile().string()), CFile::modeCreate | CFile::modeNoTruncate | CFile::modeWrite))
        return false;
    const std::uint64_t end = file.GetLength() / 2 * 2;  // a crash may have left half a character
    file.Seek(end);
    if (!file.Write(bytes.data(), bytes.size())) file.SetLength(end);
    return file.Close();
}
