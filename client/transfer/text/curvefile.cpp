/*
 * Turns a catalogue item into one line of a curve file, and takes such a line apart again. Address
 * and name come from the item's ID. A read leaves name and value in two members that the next read
 * overwrites, so GetValue and IsLineOf have to be asked in between.
 */
#include "client/transfer/text/curvefile.h"
#include "catalogue/servers.h"
#include "client/device/group/item.h"
#include "shared/qortools/numbers.h"
#include "shared/qortools/texts.h"
#include <charconv>

namespace {
constexpr std::wstring_view kNan = L"1.#QNAN";
constexpr std::wstring_view kName = L"[Name=", kValue = L"[Value=";

/// Where the register's five digits begin in its ID; npos for another item.
std::size_t NumberAt(const ClientSideItem& item) {
    if (!item.id.starts_with(kRegisterBranch)) return CString::npos;
    const std::size_t number = item.id.find_first_of(L"0123456789", std::size(kRegisterBranch) - 1);
    // Five digits and a separator must fit. In an ID that ends in sfp40159_Density1 the digits
    // begin at the 4: one further on is the address 0159, six further on the name Density1.
    return number != CString::npos && number + 6 <= item.id.size() ? number : CString::npos;
}
/// As a screen shows it, but for a number that would lose digits by that.
DWORD TextOf(const ClientSideItem& item, CString& text) {
    float number = 0, shown = 0;
    const bool isNumber = !item.GetFloatValue(number);
    const std::string rounded = isNumber ? ToUtf8(QorUtility::FormatDouble(number, item.GetPrecision(), false)) : "";
    std::from_chars(rounded.data(), rounded.data() + rounded.size(), shown);
    // At two decimals 0.12345 shows as 0.12, which reads back as another float, so the full text
    // is taken; 0.50 for 0.5 stays.
    return isNumber && shown != number ? item.GetValueTextFullPrecision(text) : item.GetValueText(text);
}
}  // namespace

bool UpDownLoadFile::WriteAddressedItem(const ClientSideItem* item) {
    const std::size_t number = item ? NumberAt(*item) : CString::npos;
    CString value;
    if (number == CString::npos || TextOf(*item, value)) return false;
    if (value.find_first_of(L"\r\n") != CString::npos) return false;  // the format has no way to say it
    if (value == QorUtility::NanText()) value = kNan;
    return WriteLine(
        Format(L"[Address=%s][Name=%s][Value=%s]", item->id.substr(number + 1, 4), item->id.substr(number + 6), value));
}

bool UpDownLoadFile::ReadAddressedItem() {
    CString line;
    ReadString(line);
    m_name.clear();
    m_value.clear();
    // The search for the value begins at the name, so it fails too when there is no name.
    const std::size_t name = line.find(kName), value = line.find(kValue, name);
    if (line.find(L"Address=") == line.npos || value == line.npos || !line.ends_with(L']')) return false;
    line.pop_back();
    // The name ends at its first bracket, the value at the line's last one, so a value may contain
    // brackets.
    m_name = line.substr(name + kName.size(), line.find(L']', name) - name - kName.size());
    m_value = ToLineText(line.substr(value + kValue.size()));
    if (m_value == kNan) m_value = QorUtility::NanText();
    return true;
}

bool UpDownLoadFile::IsLineOf(const ClientSideItem& item) const {
    const std::size_t number = NumberAt(item);
    return number != CString::npos && item.id.substr(number + 6) == m_name;
}
