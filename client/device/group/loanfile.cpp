#include "client/device/group/loanfile.h"
#include "platform/base/folder.h"
#include "platform/com/wire.h"

// Entries are only added, so that a power failure spoils the last one alone. One without a loan strikes its number out.
namespace {
constexpr int kMostPrograms = 100;
std::filesystem::path FileOf(int program) { return UserDataFolder() / "loans" / std::to_string(program); }

/// Stands before an entry, and fits nothing that another program has written or the power has cut off.
struct Seal {
    std::uint32_t number = 0, size = 0;
    std::uint64_t sum = 0;
    Seal() = default;
    Seal(DWORD n, std::span<const char> entry) : number(n), size(std::uint32_t(entry.size())), sum(kFormat ^ n) {
        for (const char c : entry) sum = (sum ^ std::uint8_t(c)) * 0x100000001B3;
    }
    bool operator==(const Seal&) const = default;
    static constexpr std::uint64_t kFormat = 0xCBF29CE484222326;  // another one for each form of NotedLoan
};

bool ReadEntry(CFile& file, Seal& seal, NotedLoan& noted) {
    if (file.Read(&seal, sizeof seal) != sizeof seal || seal.size > file.GetLength()) return false;
    std::vector<char> entry(seal.size);
    if (file.Read(entry.data(), entry.size()) != entry.size() || seal != Seal(seal.number, entry)) return false;
    com::Reader reader(entry, nullptr);
    reader.Get(noted);
    return reader.Ok() && reader.AtEnd();
}
std::map<DWORD, NotedLoan> ReadAll(CFile& file) {
    std::map<DWORD, NotedLoan> loans;
    for (;;) {
        Seal seal;
        NotedLoan noted;
        if (!ReadEntry(file, seal, noted)) return loans;
        if (noted.loan.owner.empty())
            loans.erase(seal.number);
        else
            loans[seal.number] = std::move(noted);
    }
}
void Write(CFile& file, DWORD number, const NotedLoan& noted) {
    com::Writer writer(nullptr, 0);
    writer.Put(noted);
    const Seal seal(number, writer.data);
    writer.data.insert(writer.data.begin(), sizeof seal, 0);
    std::memcpy(writer.data.data(), &seal, sizeof seal);
    file.Write(writer.data.data(), writer.data.size());
}
constexpr UINT kOpenMode = CFile::modeReadWrite | CFile::modeNoTruncate;
}  // namespace

/// The first empty one, so that what is taken over leaves behind what has been struck out.
bool LoanFile::Open() {
    MakeFolder(FileOf(1).parent_path(), kOwnFolder);
    for (int program = 1; program < kMostPrograms; ++program) {
        const CString path = FromUtf8(FileOf(program).native());
        if (m_file.Open(path, kOpenMode | CFile::modeCreate) && !m_file.GetLength()) return true;
        m_file.Close();
    }
    return false;
}
void LoanFile::TakeOver() {
    if (!m_file.IsOpen() && !Open()) return;
    std::error_code ignored;
    for (int program = 1; exists(FileOf(program), ignored); ++program) {
        CFile file;
        if (!file.Open(FromUtf8(FileOf(program).native()), kOpenMode)) continue;  // ours, or its program lives
        std::vector<NotedLoan> left;
        for (auto& [number, noted] : ReadAll(file)) left.push_back(noted);
        if (!left.empty()) Add(left);
        if (!m_file.HasFailed()) file.SetLength(0);
    }
}
DWORD LoanFile::Add(std::span<const NotedLoan> loans) {
    const DWORD first = (m_file.IsOpen() || Open(), m_last + 1);
    for (const NotedLoan& noted : loans) {
        Write(m_file, ++m_last, noted);
        m_loans[m_last] = noted;
    }
    m_file.Flush();
    return first;
}
void LoanFile::Strike(std::span<const DWORD> numbers) {
    for (const DWORD number : numbers)
        if (m_loans.erase(number)) Write(m_file, number, {});
    if (m_loans.empty()) m_file.Seek(0), m_file.SetLength(0);
}
