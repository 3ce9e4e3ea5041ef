/*
 * Stores a noted loan as a file of its own, a seal followed by the serialized note, under a path
 * made from the loan's number. A note that can't be written goes into a map in memory, and
 * reading, taking over, looking up and deleting consult that map as well as the disk. What is read
 * back counts if its seal, its length and its path all fit.
 */
#include "client/device/loans/loanfile.h"
#include "platform/com/wire.h"
#include <algorithm>
#include <map>

namespace {
/// Stands before a note, and fits nothing that another program has written or the power has cut off.
using Seal = std::uint64_t;
// Each byte is xored in before the multiplication, so the order of the bytes counts too. The
// unsigned cast keeps a negative char from spreading into the upper bits.
Seal SealOf(std::span<const char> note) {
    constexpr Seal kFormat = 0xCBF29CE484222329;  // another one for each form of NotedLoan
    Seal sum = kFormat;
    for (const char c : note) sum = (sum ^ std::uint8_t(c)) * 0x100000001B3;
    return sum;
}
CString PathOf(LoanNumber number) { return FromUtf8(NoteOf(number).native()); }

bool Read(const std::filesystem::path& path, NotedLoan& noted) {
    constexpr std::uint64_t kMost = 1 << 20;
    CFile file;
    if (!file.Open(FromUtf8(path.native()), CFile::modeRead) || file.GetLength() > kMost) return false;
    Seal seal = 0;
    // Eight bytes too long at first, since the file's length includes the seal. A file of 108
    // bytes leaves a note of 100; one of 8 or fewer leaves none and is refused.
    std::vector<char> note(file.GetLength());
    note.resize(file.Read(&seal, sizeof seal) == sizeof seal ? file.Read(note.data(), note.size()) : 0);
    if (note.empty() || seal != SealOf(note)) return false;
    com::Reader reader(note, nullptr);
    reader.Get(noted);
    return reader.Ok() && reader.AtEnd() && path == NoteOf(noted.loan.number);
}

// Never destroyed, so that it can still be used while static objects are torn down at exit.
std::map<LoanNumber, NotedLoan>& Unwritten() {
    static auto* all = new std::map<LoanNumber, NotedLoan>;
    return *all;
}
}  // namespace

std::vector<NotedLoan> LoanFile::ReadAll() {
    std::vector<NotedLoan> all;
    for (const auto& [number, noted] : Unwritten()) all.push_back(noted);
    std::error_code error;
    for (std::filesystem::directory_iterator file(LoanFolder(), error), end; !error && file != end;
         file.increment(error))
        if (NotedLoan noted; Read(file->path(), noted)) all.push_back(std::move(noted));
    std::ranges::sort(all, std::greater(), [](const NotedLoan& noted) { return noted.loan.number; });
    return all;
}
void LoanFile::Write(const NotedLoan& noted) {
    com::Writer writer(nullptr, sizeof(Seal));
    writer.Put(noted);
    const Seal seal = SealOf(std::span(writer.data).subspan(sizeof seal));
    std::memcpy(writer.data.data(), &seal, sizeof seal);
    if (!m_file->Open(PathOf(noted.loan.number), CFile::modeReadWrite | CFile::modeCreate) ||
        !m_file->Write(writer.data.data(), writer.data.size()))
        Unwritten()[noted.loan.number] = noted;
}
bool LoanFile::TakeOver(LoanNumber number) {
    // The note may be deleted while this opens it, so its name is looked up again once the file is
    // held.
    return Unwritten().contains(number) || (m_file->Open(PathOf(number), CFile::modeReadWrite) && Exists(number));
}
bool LoanFile::Exists(LoanNumber number) {
    std::error_code error;
    return Unwritten().contains(number) || exists(NoteOf(number), error);
}
void LoanFile::Delete(LoanNumber number) {
    Unwritten().erase(number);
    DeleteNote(number);
}
