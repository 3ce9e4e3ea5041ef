#include "platform/base/ports.h"
#include "platform/base/registry.h"
#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <fstream>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
std::string BuiltIn(const CString& name) { return "ttyS" + std::to_string(std::stoi(name.substr(3)) - 1); }
fs::path Entered(const CString& name) { return ToUtf8(CRegKey(kPortsKey).GetText(name).value_or(L"")); }

/// Empty when there is no such file.
fs::path Resolved(const fs::path& file) {
    std::error_code missing;
    return fs::canonical(file, missing);
}
/// The system has files for built-in ports that the machine lacks; their type is 0.
bool HasBuiltIn(const fs::path& root, const CString& name) {
    int type = 0;
    std::ifstream(root / "sys/class/tty" / BuiltIn(name) / "type") >> type;
    return type != 0;
}
/// Also of the built-in port of a small ARM machine: a free name serves it as well.
bool IsAdapterFile(const fs::path& file) {
    const std::string kind = file.filename().string().substr(0, 6);
    return file.parent_path().filename() == "by-id" || kind == "ttyUSB" || kind == "ttyACM" || kind == "ttyAMA";
}
/// Files that name the adapter itself come first: its ttyUSB number depends on what was plugged in before.
std::vector<fs::path> AdapterFiles(const fs::path& root) {
    std::vector<fs::path> all;
    for (const char* folder : {"dev/serial/by-id", "dev"}) {
        const auto first = std::ssize(all);
        std::error_code error;
        for (fs::directory_iterator at(root / folder, error), end; at != end; at.increment(error))
            if (IsAdapterFile(at->path())) all.push_back(at->path());
        std::sort(all.begin() + first, all.end());
    }
    return all;
}
/// When all are taken, an adapter that isn't there gives its name up.
const wchar_t* FreeName(const fs::path& root) {
    for (const wchar_t* name : kPorts)
        if (Entered(name).empty() && !HasBuiltIn(root, name)) return name;
    for (const wchar_t* name : kPorts)
        if (const fs::path file = Entered(name); IsAdapterFile(file) && Resolved(file).empty()) return name;
    return nullptr;
}
/// The system makes an adapter's own file a moment after its ttyUSB.
bool IsJustPluggedIn(const fs::path& file) {
    std::error_code error;
    const auto age = fs::file_time_type::clock::now() - fs::last_write_time(file, error);
    return !error && !fs::is_symlink(file, error) && std::chrono::abs(age) < std::chrono::seconds(2);
}
void NameNewAdapters(const fs::path& root) {
    for (const fs::path& file : AdapterFiles(root)) {
        const fs::path device = Resolved(file);
        const auto leadsToIt = [&](const wchar_t* name) { return Resolved(Entered(name)) == device; };
        if (device.empty() || IsJustPluggedIn(file) || std::ranges::any_of(kPorts, leadsToIt)) continue;
        if (const wchar_t* name = FreeName(root)) CRegKey(kPortsKey).Set({{name, FromUtf8(file.string())}});
    }
}
}  // namespace

fs::path PortFile(const CString& name) {
    const fs::path entered = Entered(name);
    return entered.empty() ? fs::path("/dev") / BuiltIn(name) : entered;
}

std::vector<SerialPortName> ListPorts(const fs::path& root) {
    NameNewAdapters(root);
    std::vector<SerialPortName> ports;
    for (const wchar_t* name : kPorts) {
        fs::path device;
        if (const fs::path entered = Entered(name); !entered.empty())
            device = Resolved(entered).lexically_relative(Resolved(root / "dev"));
        else if (HasBuiltIn(root, name))
            device = BuiltIn(name);
        ports.push_back({name, FromUtf8(device.string())});
    }
    return ports;
}

PortTrouble FindPortTrouble(const CString& name) {
    const fs::path path = PortFile(name);
    std::error_code error;
    if (!fs::is_character_file(path, error) || (Entered(name).empty() && !HasBuiltIn("/", name)))
        return PortTrouble::Missing;
    const int file = open(path.c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
    if (file < 0 && (errno == EACCES || errno == EPERM)) return PortTrouble::Forbidden;
    if (file < 0) return errno == EBUSY ? PortTrouble::InUse : PortTrouble::Missing;
    const PortTrouble trouble = !isatty(file)                    ? PortTrouble::Missing
                                : flock(file, LOCK_EX | LOCK_NB) ? PortTrouble::InUse
                                                                 : PortTrouble::None;
    close(file);
    return trouble;
}
