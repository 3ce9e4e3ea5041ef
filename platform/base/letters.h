#pragma once
#include <algorithm>
#include <string_view>

// Only of A to Z: a country may pair letters in its own way ("i" and "İ" in Turkey).
constexpr wchar_t SmallLetter(wchar_t c) { return c >= L'A' && c <= L'Z' ? wchar_t(c + 32) : c; }
constexpr wchar_t CapitalLetter(wchar_t c) { return c >= L'a' && c <= L'z' ? wchar_t(c - 32) : c; }

/// Sorts names of which "Port" and "PORT" are the same.
struct BlindToCase {
    using is_transparent = void;
    bool operator()(std::wstring_view a, std::wstring_view b) const {
        return std::ranges::lexicographical_compare(a, b, {}, SmallLetter, SmallLetter);
    }
};
