#include "client/device/kinds/verificationgroups.h"
#include <charconv>
#include <cmath>
#include <limits>

float LiveFloat(const ClientSideItem* item) {
    float value = 0;
    return item && item->HasGoodValue() && !item->GetFloatValue(value) ? value
                                                                       : std::numeric_limits<float>::quiet_NaN();
}
int LiveCode(const ClientSideItem* item) { return item && item->HasGoodValue() ? QorGroup::ValueOf(item) : -1; }

DWORD ReadExactText(QorGroup& group, ClientSideItem* item, CString* text) {
    text->clear();
    if (!item) return 0;
    if (const DWORD result = group.ReadItems({&item, 1})) return result;
    const float value = LiveFloat(item);
    if (!std::isfinite(value)) return QOR_E_ITEM_HAS_NO_DATA;
    char digits[64];
    text->assign(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr);
    return 0;
}

static DWORD Write(QorGroup& group, ClientSideItem* item, const VARIANT& value) {
    return group.IsHart() ? group.WriteItemByMethod(item, value) : group.WriteItem(item, value);
}
DWORD WriteExactText(QorGroup& group, ClientSideItem* item, const CString& text) {
    const std::string digits = ToUtf8(text);
    float value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    if (error != std::errc() || *end) return QOR_E_VALUE_OUT_OF_RANGE;
    return Write(group, item, VARIANT(value));
}
DWORD WriteCode(QorGroup& group, ClientSideItem* item, int code) {
    return Write(group, item, VARIANT(std::int16_t(code)));
}

float FlowCalFactorOf(const ClientSideItem* item) {
    constexpr std::size_t kFactorLength = 6;  // the temperature coefficient follows
    CString text;
    if (!item || item->GetValueText(text)) return 0;
    const std::string digits = ToUtf8(text.substr(0, kFactorLength));
    float factor = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), factor);
    return factor;
}
