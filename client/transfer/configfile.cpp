/*
 * Reads configuration files and recognises their header and item lines. Read keeps each line in
 * order and also files the values by register name, where a later line replaces an earlier one. An
 * empty value is filed for a text register alone, so "[a][5]" followed by "[a][]" leaves 5 for any
 * other.
 */
#include "client/transfer/configfile.h"
#include "client/device/connection/texts.h"
#include "client/device/connection/transmitter.h"
#include "client/texts/languages.h"
#include "client/transfer/text/filestream.h"
#include "client/transfer/values.h"

/// The value may hold brackets.
static std::optional<ItemLine> Split(const CString& line) {
    // The first "]" ends the name. In "[a][b]" it is at 2, so the value starts at 4 and has 6 - 2
    // - 3 = 1 character.
    const std::size_t end = line.find(L']');
    if (!line.starts_with(L'[') || !line.ends_with(L']') || line.compare(end, 2, L"][") != 0) return {};
    return ItemLine{line.substr(1, end - 1), line.substr(end + 2, line.size() - end - 3)};
}
std::optional<ItemLine> SplitItemLine(const CString& line) {
    const auto item = Split(line);
    if (!item || item->name.find(L'[') != CString::npos) return {};
    const std::size_t bracket = IsTextRegister(item->name) ? item->value.find(L"][") : item->value.find_first_of(L"[]");
    return bracket == CString::npos ? item : std::nullopt;
}

CString BuildDeviceHeader(const QorTransmitter& t) {
    return Format(L"%s, Software v%s, CP Version %s", t.GetConfigFileKey(), t.GetRevisionText(),
                  t.GetCoreRevisionText());
}

/// Earlier versions wrote it in the user's language.
bool IsHeaderOf(const QorTransmitter& t, CString line) {
    // The core revision stands last in the header, so a translated text in its place is found at
    // the end of the line.
    for (const CString& end : InEveryLanguage(IDS_NOT_AVAILABLE))
        if (line.ends_with(end))
            line = line.substr(0, line.size() - end.size()) + LoadString(&ClientTexts, IDS_NOT_AVAILABLE);
    return line == BuildDeviceHeader(t);
}

bool ConfigFile::Read(const CString& path) {
    // The length is tested again while reading. After a false result some lines may already be
    // stored.
    constexpr std::uint64_t kLongest = 1 << 20;  // fifty times what the largest transmitter fills
    *this = {};
    CFileStream file;
    if (!file.Open(path, CFile::modeRead) || file.GetLength() > kLongest) return false;
    for (CString line; file.ReadString(line);) {
        if (file.GetPosition() > kLongest) return false;  // it may be no file
        if (const auto item = Split(line); item && (!item->value.empty() || IsTextRegister(item->name)))
            m_values[item->name] = item->value;
        m_lines.push_back(line);
    }
    return file.Close();
}
std::optional<CString> ConfigFile::GetFileValue(std::string_view registerName) const {
    const auto found = m_values.find(FromUtf8(registerName));
    return found == m_values.end() ? std::nullopt : std::optional(found->second);
}
