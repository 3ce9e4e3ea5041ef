/*
 * Holds a 128-bit id as two 64-bit halves and reads it from hexadecimal text, for literals at
 * compile time.
 */
#pragma once
#include <compare>
#include <cstdint>
#include <string_view>

struct GUID {
    std::uint64_t hi = 0, lo = 0;
    constexpr GUID() = default;
    consteval GUID(const char (&text)[37]) : GUID(Parse(text)) {}
    /// With or without braces; digits beyond 32 are ignored.
    static constexpr GUID Parse(std::string_view text) {
        GUID g;
        int n = 0;
        for (char c : text) {
            const int digit = c >= '0' && c <= '9'                 ? c - '0'
                              : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                                   : -1;
            // Hyphens and braces are skipped like any other character that is no digit.
            if (digit < 0 || n == 32) continue;
            // The first 16 digits fill hi, the rest lo; each moves the earlier ones up by four
            // bits.
            std::uint64_t& half = n++ < 16 ? g.hi : g.lo;
            half = half << 4 | std::uint64_t(digit);
        }
        return g;
    }
    bool operator==(const GUID&) const = default;
    auto operator<=>(const GUID&) const = default;
};
using CLSID = GUID;
using IID = GUID;
