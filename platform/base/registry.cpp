#include "platform/base/registry.h"
#include "platform/base/encodings.h"
#include "platform/base/folder.h"
#include "platform/base/letters.h"
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <charconv>
#include <cstdlib>
#include <ctime>
#include <fcntl.h>
#include <map>
#include <memory>
#include <sys/file.h>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>

namespace {
namespace fs = std::filesystem;
constexpr std::wstring_view kStart =
    L"# Settings of Corvane and its servers. The last line shows that nothing is missing.";
constexpr std::wstring_view kEnd = L"# end";
constexpr wchar_t kDamagedKey[] = L"HKEY_CURRENT_USER\\Software\\QOR\\Damaged";

template <class T>
using Names = std::map<CString, T, BlindToCase>;
using Keys = Names<Names<CRegKey::Data>>;

struct File {
    int fd;
    explicit File(int f) : fd(f) {}
    File(const File&) = delete;
    ~File() {
        if (fd >= 0) close(fd);
    }
};
HRESULT FromErrno(int error) {
    switch (error) {
        case EACCES:
        case EPERM:
        case EROFS:
            return E_ACCESSDENIED;
        case ENOSPC:
        case EDQUOT:
            return HR(0x80070070);  // the disk is full
        default:
            return HR(0x8007001D);  // a write fault
    }
}

std::optional<CRegKey::Data> ParseData(std::wstring_view text) {
    if (text.size() >= 2 && text.front() == L'"' && text.back() == L'"')
        return Unescape(text.substr(1, text.size() - 2));
    const std::string digits = ToUtf8(text);
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc() || end != digits.data() + digits.size() || number < INT32_MIN || number > UINT32_MAX)
        return {};
    return DWORD(number);
}
HRESULT Parse(std::wstring_view text, Keys& keys) {
    const bool isOurs = kStart.starts_with(text.substr(0, kStart.size()));  // a file written by hand needs no end
    bool whole = !isOurs, damaged = false;
    Names<CRegKey::Data>* key = nullptr;
    while (!text.empty()) {
        const std::wstring_view line = CutFirstLine(text);
        const std::size_t equals = line.find(L'=');
        if (line.starts_with(L'[') && line.ends_with(L']'))
            key = &keys[CString(line.substr(1, line.size() - 2))];
        else if (line.empty() || line[0] == L'#')
            whole = whole || line == kEnd;
        else if (const auto data = equals == line.npos ? std::nullopt : ParseData(line.substr(equals + 1)); data && key)
            (*key)[CString(line.substr(0, equals))] = *data;
        else {
            damaged = true;
            if (line.starts_with(L'[')) key = nullptr;  // what follows belongs to no key that is known
        }
    }
    return whole && !damaged ? S_OK : ERROR_FILE_CORRUPT;
}

struct Content {
    HRESULT result = S_OK;
    std::string text = {};
    Keys keys = {};
    struct stat settled = {};  // tells whether it has changed since
};
/// Two writes within a tick of the file system's clock, a second at most, may leave the same facts.
bool IsSettled(const struct stat& facts) { return facts.st_ctim.tv_sec + 2 < std::time(nullptr); }
bool IsSame(const struct stat& a, const struct stat& b) {
    const auto key = [](const struct stat& s) {
        return std::tuple(s.st_dev, s.st_ino, s.st_size, s.st_ctim.tv_sec, s.st_ctim.tv_nsec);
    };
    return key(a) == key(b);
}
/// Other programs write the file, too.
std::shared_ptr<const Content> Read() {
    const File file(open(RegistryFile().c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    if (file.fd < 0) return std::make_shared<Content>(errno == ENOENT || errno == ENOTDIR ? S_OK : FromErrno(errno));
    struct stat facts;
    if (fstat(file.fd, &facts) != 0 || !S_ISREG(facts.st_mode)) return std::make_shared<Content>(E_ACCESSDENIED);

    static auto& latest = *new std::atomic<std::shared_ptr<const Content>>;  // threads may outlive the statics
    const auto known = latest.load();
    if (known && IsSame(known->settled, facts)) return known;
    const auto content = std::make_shared<Content>();
    if (IsSettled(facts)) content->settled = facts;
    char part[4096];
    ssize_t n;
    while ((n = read(file.fd, part, sizeof part)) > 0) content->text.append(part, std::size_t(n));
    if (n < 0) return std::make_shared<Content>(FromErrno(errno));
    if (known && known->text == content->text && !content->settled.st_ino) return known;
    content->result = Parse(Decode(content->text, EncodingOf(content->text)), content->keys);
    latest = content;
    return content;
}

std::string Print(const Keys& keys) {
    CString out = CString(kStart) + L"\n";
    for (const auto& [path, values] : keys) {
        out += L"\n[" + path + L"]\n";
        for (const auto& [name, data] : values)
            out += name + (data.index() == 0 ? Format(L"=%d\n", LONG(std::get<DWORD>(data)))
                                             : L"=\"" + Escape(std::get<CString>(data)) + L"\"\n");
    }
    return ToUtf8(out.append(L"\n").append(kEnd).append(L"\n"));
}
HRESULT Write(const fs::path& path, const std::string& text) {
    const fs::path fresh = path.string() + ".new";
    unlink(fresh.c_str());
    const File file(OpenOrCreate(fresh, O_WRONLY | O_EXCL, kOwnFile));
    if (file.fd < 0) return FromErrno(errno);
    for (std::size_t done = 0; done < text.size();) {
        const ssize_t n = write(file.fd, text.data() + done, text.size() - done);
        if (n < 0 && errno != EINTR) return FromErrno(errno);
        if (n > 0) done += std::size_t(n);
    }
    if (fsync(file.fd) != 0 || rename(fresh.c_str(), path.c_str()) != 0) return FromErrno(errno);
    return S_OK;
}

template <class Edit>
HRESULT Change(Edit edit) {
    std::error_code ignored;
    const fs::path path = FollowLinks(RegistryFile());
    MakeFolder(path.parent_path(), kOwnFolder);
    const File lock(OpenOrCreate(path.string() + ".lock", O_RDWR, kOwnFile));
    if (lock.fd < 0 || flock(lock.fd, LOCK_EX) != 0) return FromErrno(errno);
    auto [read, text, keys, settled] = *Read();
    if (FAILED(read) && read != ERROR_FILE_CORRUPT) return read;
    edit(keys);
    if (read == ERROR_FILE_CORRUPT) {
        const std::string kept = path.string() + ".damaged-" + std::to_string(std::time(nullptr));
        std::error_code error;
        const File copy(OpenOrCreate(kept, O_WRONLY, kOwnFile));
        if (!fs::copy_file(path, kept, fs::copy_options::overwrite_existing, error))
            return fs::remove(kept, ignored), FromErrno(error.value());
        keys[kDamagedKey][L"File"] = FromUtf8(kept);
    }
    return Write(path, Print(keys));
}
bool IsName(std::wstring_view s) { return s.find_first_of(L"=\n") == s.npos && s.find_first_of(L"[#") != 0; }

std::optional<CRegKey::Data> Find(const CString& path, std::wstring_view name) {
    const auto content = Read();
    const auto key = content->keys.find(path);
    if (key == content->keys.end()) return {};
    const auto value = key->second.find(name);
    return value == key->second.end() ? std::nullopt : std::optional(value->second);
}
bool Holds(const CString& path, const std::vector<CRegKey::Value>& values) {
    const auto content = Read();
    const auto key = content->keys.find(path);
    return content->result == S_OK && key != content->keys.end() && std::ranges::all_of(values, [&](auto& v) {
               const auto held = key->second.find(v.name);
               return held != key->second.end() && held->second == v.data;
           });
}
CString& ProfileRoot() {
    static CString root = L"HKEY_CURRENT_USER\\Software\\Corvane";
    return root;
}
CRegKey Section(std::wstring_view name) { return CRegKey(ProfileRoot() + L"\\" + CString(name)); }
}  // namespace

std::optional<DWORD> CRegKey::GetNumber(std::wstring_view name) const {
    const auto data = Find(m_path, name);
    return data && data->index() == 0 ? std::optional(std::get<DWORD>(*data)) : std::nullopt;
}
std::optional<CString> CRegKey::GetText(std::wstring_view name) const {
    auto data = Find(m_path, name);
    return data && data->index() == 1 ? std::optional(std::get<CString>(std::move(*data))) : std::nullopt;
}
std::vector<CRegKey::Value> CRegKey::GetValues() const {
    const auto content = Read();
    std::vector<Value> values;
    if (const auto key = content->keys.find(m_path); key != content->keys.end())
        for (const auto& [name, data] : key->second) values.push_back({name, data});
    return values;
}
HRESULT CRegKey::Set(const std::vector<Value>& values) const {
    for (const Value& v : values)
        if (!IsName(v.name)) return E_INVALIDARG;
    if (m_path.find(L'\n') != m_path.npos) return E_INVALIDARG;
    if (Holds(m_path, values)) return S_OK;  // a write costs the whole file
    return Change([&](Keys& keys) {
        auto& key = keys[m_path];  // a key may have no values
        for (const Value& v : values) key[v.name] = v.data;
    });
}
HRESULT CRegKey::DeleteTree() const {
    const auto isBelow = [&](const CString& path) {
        const BlindToCase less;
        const std::wstring_view start = std::wstring_view(path).substr(0, m_path.size());
        return !less(start, m_path) && !less(m_path, start) &&
               (path.size() == m_path.size() || path[m_path.size()] == L'\\');
    };
    return Change([&](Keys& keys) { std::erase_if(keys, [&](const auto& key) { return isBelow(key.first); }); });
}

void SetRegistryKey(std::wstring_view company, std::wstring_view application) {
    ProfileRoot() = L"HKEY_CURRENT_USER\\Software\\" + CString(company) + L"\\" + CString(application);
}
int GetProfileInt(std::wstring_view section, std::wstring_view entry, int otherwise) {
    return int(Section(section).GetNumber(entry).value_or(DWORD(otherwise)));
}
CString GetProfileString(std::wstring_view section, std::wstring_view entry, std::wstring_view otherwise) {
    return Section(section).GetText(entry).value_or(CString(otherwise));
}
HRESULT WriteProfile(std::wstring_view section, const std::vector<CRegKey::Value>& values) {
    return Section(section).Set(values);
}
HRESULT WriteProfileInt(std::wstring_view section, std::wstring_view entry, int value) {
    return WriteProfile(section, {{CString(entry), DWORD(value)}});
}
HRESULT WriteProfileString(std::wstring_view section, std::wstring_view entry, std::wstring_view value) {
    return WriteProfile(section, {{CString(entry), CString(value)}});
}

HRESULT CheckRegistry() { return Read()->result; }
fs::path MendRegistry() {
    if (CheckRegistry() == ERROR_FILE_CORRUPT && FAILED(Change([](Keys&) {}))) return RegistryFile();
    const CRegKey note(kDamagedKey);
    const CString kept = note.GetText(L"File").value_or(L"");
    if (!kept.empty()) note.DeleteTree();
    return ToUtf8(kept);
}
fs::path RegistryFile() {
    if (const char* chosen = std::getenv("CORVANE_SETTINGS"); chosen && *chosen) return chosen;
    if (const char* config = std::getenv("XDG_CONFIG_HOME"); config && *config == '/')
        return fs::path(config) / "corvane/settings";
    return HomeFolder() / ".config/corvane/settings";
}
