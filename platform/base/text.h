// Text is wide inside the program and UTF-8 outside of it.
#pragma once
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

using CString = std::wstring;

CString FromUtf8(std::string_view);  ///< a byte that isn't UTF-8 becomes U+FFFD
std::string ToUtf8(std::wstring_view);

/// Line feeds, tabs, quotes and backslashes as "\\n", "\\t", "\\\"" and "\\\\": one line of a text file.
CString Escape(std::wstring_view);
CString Unescape(std::wstring_view);

/// Puts values into a text that was loaded at run time, by position: "%s", "%d" and their kin take the next value,
/// "%1" to "%9" a certain one, "%%" is a per cent sign. A place without a value stays as it is written.
CString FillText(std::wstring_view loaded, std::initializer_list<CString> values);

namespace format {
enum class Kind { Integer, Number, Text };
template <class T>
consteval Kind KindOf() {
    using D = std::decay_t<T>;
    if constexpr (std::is_floating_point_v<D>)
        return Kind::Number;
    else if constexpr (std::is_integral_v<D>)
        return Kind::Integer;
    else {
        static_assert(std::is_convertible_v<D, std::wstring_view>, "numbers and wide texts only");
        return Kind::Text;
    }
}
[[noreturn]] inline void Bad(const char*) { throw 0; }  // not constexpr: reaching it ends the compilation
constexpr bool OneOf(wchar_t c, std::wstring_view set) { return set.find(c) != set.npos; }

/// A format literal, checked against its arguments while compiling.
template <class... A>
struct Literal {
    std::wstring_view text;
    template <std::size_t N>
    consteval Literal(const wchar_t (&t)[N]) : text(t, N - 1) {
        constexpr Kind kinds[] = {KindOf<A>()..., Kind::Text};
        std::size_t next = 0;
        for (std::size_t i = 0; i < text.size(); ++i) {
            if (text[i] != L'%') continue;
            if (++i < text.size() && text[i] == L'%') continue;
            while (i < text.size() && OneOf(text[i], L"0123456789.+- #")) ++i;
            if (i == text.size() || next == sizeof...(A)) Bad("more places than values");
            const Kind kind = kinds[next++];
            if (!OneOf(text[i], kind == Kind::Integer ? L"dxXuc" : kind == Kind::Number ? L"fgGeE" : L"s"))
                Bad("the value's type doesn't fit its place");
        }
        if (next != sizeof...(A)) Bad("more values than places");
    }
};
class Builder {
public:
    explicit Builder(std::wstring_view text) : m_left(text) {}
    void Add(long long value, unsigned long long bits);  ///< bits: as wide as the value's own type
    void Add(double value);
    void Add(std::wstring_view value);
    CString Finish();

private:
    std::string NextPlace(char& conversion);
    std::wstring_view m_left;
    CString m_out;
};
template <class T>
void AddTo(Builder& b, const T& v) {
    if constexpr (std::is_floating_point_v<T>)
        b.Add(double(v));
    else if constexpr (std::is_same_v<T, bool>)
        b.Add(v, v);
    else if constexpr (std::is_integral_v<T>)
        b.Add(static_cast<long long>(v), std::make_unsigned_t<T>(v));
    else
        b.Add(std::wstring_view(v));
}
}  // namespace format

/// printf's notation without its traps: the format is a literal, "%s" takes wide text, lengths ("%ld") aren't needed.
template <class... A>
CString Format(format::Literal<std::type_identity_t<A>...> literal, const A&... values) {
    format::Builder b(literal.text);
    (format::AddTo(b, values), ...);
    return b.Finish();
}
