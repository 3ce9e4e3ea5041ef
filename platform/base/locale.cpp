#include "platform/base/locale.h"
#include <algorithm>
#include <cstdlib>
#include <langinfo.h>
#include <locale.h>

namespace {
/// The system's own data for one of our two halves; null when that locale isn't installed.
struct SystemLocale {
    locale_t handle;
    SystemLocale(const std::string& name, int mask) : handle(newlocale(mask, name.c_str(), nullptr)) {}
    SystemLocale(const SystemLocale&) = delete;
    ~SystemLocale() {
        if (handle) freelocale(handle);
    }
    CString Text(nl_item item) const { return FromUtf8(nl_langinfo_l(item, handle)); }
};
std::string NameOf(const char* category) {
    for (const char* variable : {"LC_ALL", category, "LANG"})
        if (const char* value = std::getenv(variable); value && *value) return value;
    return "C";
}
bool IsPlain(const std::string& name) { return name == "C" || name == "POSIX" || name.starts_with("C."); }

Locale FromEnvironment() {
    Locale out;
    const std::string numbers = NameOf("LC_NUMERIC"), dates = NameOf("LC_TIME");
    if (numbers.starts_with("de")) out.numbers = Locale::German().numbers;
    if (dates.starts_with("de")) out.dates = Locale::German().dates;
    if (const SystemLocale s(numbers, LC_NUMERIC_MASK | LC_MONETARY_MASK); s.handle && !IsPlain(numbers))
        out.numbers = Locale::Numbers::FromSystem(s.Text(RADIXCHAR), s.Text(THOUSEP), s.Text(MON_THOUSANDS_SEP));
    if (const SystemLocale s(dates, LC_TIME_MASK); s.handle && !IsPlain(dates)) {
        out.dates.shortDate = Locale::Dates::ShortDateFromSystem(s.Text(D_FMT));
        if (!dates.starts_with("en_US") && !dates.starts_with("de")) out.dates.longDate = L"%A, %-d %B %Y";
        for (int i = 0; i < 7; ++i) out.dates.days[std::size_t(i)] = s.Text(DAY_1 + i);
        for (int i = 0; i < 12; ++i) out.dates.months[std::size_t(i)] = s.Text(MON_1 + i);
    }
    return out;
}

Locale& Current() {
    static auto* one = new Locale(FromEnvironment());
    return *one;
}

/// Rounds digits with an optional point to `decimals`, halves away from zero; no leading zeros but one.
void Round(std::string& whole, std::string& part, std::size_t decimals) {
    const bool up = part.size() > decimals && part[decimals] >= '5';
    part.resize(decimals, '0');
    std::string all = "0" + whole + part;
    if (up) {
        std::size_t i = all.size() - 1;
        while (all[i] == '9') all[i--] = '0';
        ++all[i];
    }
    whole = all.substr(0, all.size() - decimals);
    part = all.substr(all.size() - decimals);
    whole.erase(0, std::min(whole.find_first_not_of('0'), whole.size() - 1));
}
}  // namespace

Locale::Numbers Locale::Numbers::FromSystem(CString decimal, CString thousands, CString moneyThousands) {
    if (decimal != L"." && decimal != L",") return {};  // files of eight-bit text can't hold another
    Numbers out{std::move(decimal), std::move(thousands.empty() ? moneyThousands : thousands)};
    if (out.thousands.empty()) out.grouping = 0;
    return out;
}
CString Locale::Dates::ShortDateFromSystem(CString format) {
    for (std::size_t at = 0; (at = format.find(L'%', at)) != format.npos; at += 2) {
        if (format.compare(at, 2, L"%e") == 0) format.replace(at, 2, L"%-d");  // without its blank
        if (format.compare(at, 2, L"%y") == 0) format[at + 1] = L'Y';          // "26" may be 1926
        if (format.compare(at, 2, L"%-") == 0) ++at;
        if (at + 1 == format.size() || std::wstring_view(L"dmY").find(format[at + 1]) == CString::npos)
            return L"%Y-%m-%d";
    }
    return format;
}

Locale Locale::German() {
    return {{L",", L"."},
            {L"%d.%m.%Y",
             L"%A, %-d. %B %Y",
             {L"Sonntag", L"Montag", L"Dienstag", L"Mittwoch", L"Donnerstag", L"Freitag", L"Samstag"},
             {L"Januar", L"Februar", L"März", L"April", L"Mai", L"Juni", L"Juli", L"August", L"September", L"Oktober",
              L"November", L"Dezember"}}};
}
const Locale& UserLocale() { return Current(); }
void SetUserLocale(Locale l) { Current() = std::move(l); }

std::optional<CString> GetNumberFormat(std::wstring_view number, int decimals, const Locale::Numbers& form) {
    const bool minus = number.starts_with(L'-');
    if (minus) number.remove_prefix(1);
    const std::size_t point = std::min(number.find(L'.'), number.size());
    std::string whole(number.begin(), number.begin() + std::ptrdiff_t(point)), part;
    if (point < number.size()) part.assign(number.begin() + std::ptrdiff_t(point) + 1, number.end());
    if ((whole + part).empty() || number.find_first_not_of(L"0123456789.") != number.npos ||
        part.find('.') != part.npos || decimals < 0)
        return {};
    Round(whole, part, std::size_t(decimals));

    const bool zero = (whole + part).find_first_not_of('0') == std::string::npos;
    if (whole == "0" && !form.leadingZero && decimals > 0) whole.clear();
    CString out(whole.begin(), whole.end());
    if (form.grouping > 0)
        for (std::size_t i = whole.size(); i > std::size_t(form.grouping);)
            out.insert(i -= std::size_t(form.grouping), form.thousands);
    if (decimals > 0) out += form.decimal + CString(part.begin(), part.end());
    if (!minus || zero) return out;
    switch (form.negative) {
        case Locale::Numbers::Brackets:
            return L"(" + out + L")";
        case Locale::Numbers::Leading:
            return L"-" + out;
        case Locale::Numbers::LeadingSpace:
            return L"- " + out;
        case Locale::Numbers::Trailing:
            return out + L"-";
        case Locale::Numbers::TrailingSpace:
            return out + L" -";
    }
    return out;
}
