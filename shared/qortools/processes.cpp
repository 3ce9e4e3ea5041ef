#include "shared/qortools/processes.h"
#include <charconv>
#include <filesystem>

int EnumProcs(ProcessCallback callback, LPARAM user) {
    std::error_code error;
    for (std::filesystem::directory_iterator entry("/proc", error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string name = entry->path().filename();
        DWORD process = 0;
        if (std::from_chars(name.data(), name.data() + name.size(), process).ptr != name.data() + name.size()) continue;
        std::error_code hidden;
        const std::string file = std::filesystem::read_symlink(entry->path() / "exe", hidden);
        if (!callback(process, 0, FromUtf8(file), user)) return 1;
    }
    return error ? 0 : 1;
}
