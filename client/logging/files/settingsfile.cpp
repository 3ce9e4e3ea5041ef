/*
 * Turns logger settings into lines of text and back. One table ties each keyword to a getter and a
 * setter that work on a field of the caller's settings. Writing walks the table in its order, then
 * adds a line per variable. Reading takes the lines in whatever order they come, so of a repeated
 * keyword the last value stays.
 */
#include "client/logging/files/settingsfile.h"
#include <algorithm>
#include <array>
#include <cwchar>
#include <functional>

namespace {
// Reads up to the first character that can't belong to the number: "14:5:0" gives 14, text without
// a number 0, and "70000" is held at 65535.
int Number(const wchar_t* text) { return int(std::clamp(std::wcstol(text, nullptr, 10), -1L, 0xFFFFL)); }

struct Entry {
    const wchar_t* keyword;
    std::function<CString()> get;
    std::function<void(const CString&)> set;
};
Entry Text(const wchar_t* keyword, CString& text) {
    return {keyword, [&] { return text; }, [&](const CString& value) { text = value; }};
}
template <class Whole>
Entry Integer(const wchar_t* keyword, Whole& number) {
    return {keyword, [&] { return Format(L"%d", number); },
            [&](const CString& value) { number = Whole(Number(value.c_str())); }};
}
Entry Triple(const wchar_t* keyword, std::array<WORD*, 3> parts) {
    return {keyword, [=] { return Format(L"%d:%d:%d", *parts[0], *parts[1], *parts[2]); },
            [=](const CString& value) {
                // With "14:5:0", at goes 0, 3, 5. Without a further colon it lands on the
                // terminating null, so missing parts become 0; for an empty value, npos + 1 wraps
                // to 0.
                for (std::size_t at = 0; WORD * part : parts) {
                    *part = WORD(Number(value.c_str() + at));
                    at = std::min(value.find(L':', at), value.size() - 1) + 1;
                }
            }};
}
Entry Time(const wchar_t* keyword, SYSTEMTIME& t) { return Triple(keyword, {&t.wHour, &t.wMinute, &t.wSecond}); }
Entry Date(const wchar_t* keyword, SYSTEMTIME& t) { return Triple(keyword, {&t.wDay, &t.wMonth, &t.wYear}); }

constexpr wchar_t kVariable[] = L"VARIABLE:";
// The entries hold references into s and must not outlive it.
std::vector<Entry> EntriesOf(LoggerSettings& s) {
    return {
        Integer(L"FILETYPE:", s.file.type),
        Text(L"FILENAME:", s.file.name),
        Text(L"DELIMITER:", s.file.delimiter),
        Text(L"UPDATERATE:", s.updateRate),
        Integer(L"UPDATEUNITS:", s.updateUnits),
        Integer(L"LOGSTATUS:", s.logsStatus),
        Time(L"STARTTIME:", s.start.time),
        Time(L"STOPTIME:", s.stop.time),
        Date(L"STARTDATE:", s.start.time),
        Date(L"STOPDATE:", s.stop.time),
        Integer(L"TIMERSTART:", s.start.isEnabled),
        Integer(L"TIMERSTOP:", s.stop.isEnabled),
        Integer(L"APPEND:", s.append),
    };
}
}  // namespace

void WriteSettings(CFileStream& file, const LoggerSettings& settings) {
    // EntriesOf wants settings that can be changed; only getters run here.
    LoggerSettings copy = settings;
    for (const Entry& entry : EntriesOf(copy)) file.WriteLine(entry.keyword + entry.get());
    for (const CString& name : settings.variables) file.WriteLine(kVariable + name);
}

bool ReadSettings(CFileStream& file, LoggerSettings& settings) {
    constexpr std::uint64_t kLongest = 1 << 20;  // a hundred times what the largest transmitter fills
    if (file.GetLength() > kLongest) return false;
    bool isOurs = false;
    std::vector<Entry> entries = EntriesOf(settings);
    entries.push_back({kVariable, nullptr, [&](const CString& name) { settings.variables.push_back(name); }});
    for (CString line; file.ReadString(line);) {
        const auto place = [&](const Entry& e) { return line.find(e.keyword); };
        // In "FILENAME:VARIABLE:x" the places are 0 and 9, so the file name becomes "VARIABLE:x".
        const Entry& first = *std::ranges::min_element(entries, {}, place);  // its value may hold another keyword
        if (place(first) == line.npos) continue;
        first.set(line.substr(place(first) + std::wcslen(first.keyword)));
        isOurs = true;
    }
    return isOurs;
}
