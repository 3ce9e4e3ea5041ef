#include "client/transfer/text/curvefile.h"
#include "client/device/group/item.h"
#include "shared/qortools/texts.h"

namespace {
constexpr std::wstring_view kRegisterBranch = L"GenericPort.GenericVeyra.", kValue = L"[Value=", kNan = L"1.#QNAN";
}

bool UpDownLoadFile::WriteAddressedItem(const ClientSideItem* item) {
    if (!item || !item->id.starts_with(kRegisterBranch)) return false;
    const std::size_t number = item->id.find_first_of(L"0123456789", kRegisterBranch.size());
    CString value;
    if (number == CString::npos || number + 6 > item->id.size() || item->GetValueText(value)) return false;
    if (value == QorUtility::NanText()) value = kNan;
    return WriteLine(
        Format(L"[Address=%s][Name=%s][Value=%s]", item->id.substr(number + 1, 4), item->id.substr(number + 6), value));
}

bool UpDownLoadFile::ReadAddressedItem() {
    CString line;
    ReadString(line);
    m_value.clear();
    const std::size_t value = line.find(kValue, line.find(L"[Name="));
    if (line.find(L"Address=") == line.npos || value == line.npos || !line.ends_with(L']')) return false;
    line.pop_back();
    m_value = line.substr(value + kValue.size());
    if (m_value == kNan) m_value = QorUtility::NanText();
    return true;
}
