#include "platform/base/text.h"
#include <cstdint>
#include <cstdio>

CString FromUtf8(std::string_view in) {
    CString out;
    out.reserve(in.size());
    for (std::size_t i = 0; i < in.size();) {
        const unsigned char lead = static_cast<unsigned char>(in[i]);
        const int more = lead < 0x80             ? 0
                         : (lead & 0xE0) == 0xC0 ? 1
                         : (lead & 0xF0) == 0xE0 ? 2
                         : (lead & 0xF8) == 0xF0 ? 3
                                                 : -1;
        std::uint32_t code = more > 0 ? lead & (0x3Fu >> more) : lead;
        bool good = more >= 0 && i + std::size_t(more) < in.size();
        for (int k = 1; good && k <= more; ++k) {
            const unsigned char next = static_cast<unsigned char>(in[i + std::size_t(k)]);
            good = (next & 0xC0) == 0x80;
            code = code << 6 | (next & 0x3F);
        }
        constexpr std::uint32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
        if (good) good = code >= kSmallest[more] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
        out += good ? wchar_t(code) : L'\xFFFD';
        i += good ? std::size_t(more) + 1 : 1;
    }
    return out;
}

std::string ToUtf8(std::wstring_view in) {
    std::string out;
    out.reserve(in.size());
    for (wchar_t wide : in) {
        std::uint32_t c = std::uint32_t(wide);
        if (c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) c = 0xFFFD;
        if (c < 0x80)
            out += char(c);
        else if (c < 0x800)
            out += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
        else if (c < 0x10000)
            out += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
        else
            out += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)),
                    char(0x80 | (c & 0x3F))};
    }
    return out;
}

static constexpr std::wstring_view kPlain = L"\n\r\t\"\\", kEscaped = L"nrt\"\\";
CString Escape(std::wstring_view in) {
    CString out;
    for (wchar_t c : in) {
        const std::size_t i = kPlain.find(c);
        if (i != kPlain.npos) out += L'\\';
        out += i == kPlain.npos ? c : kEscaped[i];
    }
    return out;
}
CString Unescape(std::wstring_view in) {
    CString out;
    for (std::size_t i = 0; i < in.size(); ++i) {
        const std::size_t found = in[i] == L'\\' && i + 1 < in.size() ? kEscaped.find(in[i + 1]) : kEscaped.npos;
        out += found == kEscaped.npos ? in[i] : kPlain[found];
        if (found != kEscaped.npos) ++i;
    }
    return out;
}

CString FillText(std::wstring_view text, std::initializer_list<CString> values) {
    CString out;
    std::size_t next = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != L'%') {
            out += text[i];
            continue;
        }
        if (i + 1 < text.size() && text[i + 1] == L'%') {
            out += L'%';
            ++i;
            continue;
        }
        std::size_t end = i + 1;
        while (end < text.size() && format::OneOf(text[end], L"0123456789.+-#lh")) ++end;
        const bool conversion = end < text.size() && format::OneOf(text[end], L"sdiuxXcfgGeE");
        const bool position = !conversion && i + 1 < text.size() && text[i + 1] >= L'1' && text[i + 1] <= L'9';
        const std::size_t which = position ? std::size_t(text[i + 1] - L'1') : next;
        if ((!conversion && !position) || which >= values.size()) {
            out += L'%';
            continue;
        }
        out += values.begin()[which];
        if (conversion) ++next;
        i = position ? i + 1 : end;
    }
    return out;
}

namespace format {
std::string Builder::NextPlace(char& conversion) {
    std::size_t i = 0;
    for (; m_left[i] != L'%' || m_left[i + 1] == L'%'; ++i) {
        m_out += m_left[i];
        if (m_left[i] == L'%') ++i;
    }
    std::string place = "%";
    for (++i; OneOf(m_left[i], L"0123456789.+- #"); ++i) place += char(m_left[i]);
    conversion = char(m_left[i]);
    m_left.remove_prefix(i + 1);
    return place;
}
template <class T>
static CString Print(const std::string& place, T value) {
    std::string text(std::size_t(std::snprintf(nullptr, 0, place.c_str(), value)), '\0');
    std::snprintf(text.data(), text.size() + 1, place.c_str(), value);
    return CString(text.begin(), text.end());
}
void Builder::Add(long long value, unsigned long long bits) {
    char conversion;
    const std::string place = NextPlace(conversion);
    if (conversion == 'c')
        m_out += wchar_t(value);
    else if (conversion == 'd')
        m_out += Print(place + "lld", value);
    else
        m_out += Print(place + "ll" + conversion, bits);
}
void Builder::Add(double value) {
    char conversion;
    const std::string place = NextPlace(conversion);
    m_out += Print(place + conversion, value);
}
void Builder::Add(std::wstring_view value) {
    char conversion;
    const std::string place = NextPlace(conversion);  // "%-8.4s": pads and cuts
    const std::size_t dot = place.find('.');
    if (dot != place.npos) value = value.substr(0, std::stoul("0" + place.substr(dot + 1)));
    const bool left = place.find('-') != place.npos;
    const std::size_t digits = place.find_first_of("123456789");
    const std::size_t width = digits < dot ? std::stoul(place.substr(digits)) : 0;
    const CString padding(width > value.size() ? width - value.size() : 0, L' ');
    m_out += left ? CString(value) + padding : padding + CString(value);
}
CString Builder::Finish() {
    for (std::size_t i = 0; i < m_left.size(); ++i) {
        m_out += m_left[i];
        if (m_left[i] == L'%') ++i;
    }
    return std::move(m_out);
}
}  // namespace format
