/*
 * Runs a table of conversions between variant types, comparing both the result code and the
 * converted value. Refused rows give no value, so they expect an empty variant.
 */
#include "platform/base/variant.h"
#include <bit>
#include <cmath>
#include <gtest/gtest.h>

TEST(VariantChangeType, ConvertsOrRefuses) {
    // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4. True is -1, as VARIANT_TRUE
    // has all bits set. A NaN keeps its bits when it travels as text, but 42C80000 is the ordinary
    // number 100 and is refused in that form.
    const struct {
        VARIANT from;
        VARTYPE type;
        HRESULT result;
        VARIANT to = {};
    } cases[] = {
        {L" 2.5 ", VT_I4, S_OK, 2},
        {3.5f, VT_I4, S_OK, 4},
        {L"1e3", VT_R4, S_OK, 1000.0f},
        {true, VT_I4, S_OK, -1},
        {255, VT_UI1, S_OK, std::uint8_t(255)},
        {256, VT_UI1, DISP_E_OVERFLOW},
        {-1, VT_UI4, DISP_E_OVERFLOW},
        {1e39, VT_R4, DISP_E_OVERFLOW},
        {std::nan(""), VT_I4, DISP_E_OVERFLOW},
        {L"", VT_R4, DISP_E_TYPEMISMATCH},
        {L"12 kg", VT_R4, DISP_E_TYPEMISMATCH},
        {L"1,5", VT_R4, DISP_E_TYPEMISMATCH},
        {L"nan", VT_R4, DISP_E_TYPEMISMATCH},
        {L"inf", VT_R8, DISP_E_TYPEMISMATCH},
        {std::bit_cast<float>(0x7F8142C8), VT_BSTR, S_OK, L"nan(7F8142C8)"},
        {L"nan(7F8142C8)", VT_R4, S_OK, std::bit_cast<float>(0x7F8142C8)},
        {L"nan(42C80000)", VT_R4, DISP_E_TYPEMISMATCH},
        {1000000.0f, VT_BSTR, S_OK, L"1000000"},
        {0.1f, VT_BSTR, S_OK, L"0.1"},
        {-2.5e-7, VT_BSTR, S_OK, L"-2.5e-07"},
        {4000000000u, VT_BSTR, S_OK, L"4000000000"},
        {VARIANT::Array(VT_R4, {1.0f, 2.0f}), VT_ARRAY | VT_I2, S_OK,
         VARIANT::Array(VT_I2, {std::int16_t(1), std::int16_t(2)})},
        {VARIANT::Array(VT_R4, {1.0f}), VT_R4, DISP_E_TYPEMISMATCH},
    };
    for (const auto& c : cases) {
        VARIANT to;
        // The pointer difference is the row's index, which tells a failing row apart.
        EXPECT_EQ(VariantChangeType(to, c.from, c.type), c.result) << &c - cases;
        EXPECT_EQ(to, c.to) << &c - cases << ": " << ToUtf8(to.bstrVal);
    }
}
