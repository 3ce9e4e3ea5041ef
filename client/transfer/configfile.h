// A configuration file: a line that names the transmitter, then "[register][value]" for each setting, whichever
// protocol it came by.
#pragma once
#include "platform/base/text.h"
#include <map>
#include <optional>
#include <vector>

class QorTransmitter;

struct ItemLine {
    CString name, value;
    CString Text() const { return L"[" + name + L"][" + value + L"]"; }
};
/// Nothing for a line of another form. Only a text may have brackets, but no third pair.
std::optional<ItemLine> SplitItemLine(const CString&);
CString BuildDeviceHeader(const QorTransmitter&);  ///< the same in every language
bool IsHeaderOf(const QorTransmitter&, CString line);

/// A file that is to be sent.
class ConfigFile {
public:
    bool Read(const CString& path);  ///< false when it can't be, or is far too long to be one
    const std::vector<CString>& GetLines() const { return m_lines; }
    /// Of the last line with that name. Only a text may be empty.
    std::optional<CString> GetFileValue(std::string_view registerName) const;

private:
    std::vector<CString> m_lines;
    std::map<CString, CString> m_values;
};
