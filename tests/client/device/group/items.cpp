/*
 * Checks how a single item without a group takes in readings, deliveries and typed text, and what
 * it then hands out. Holding prepares an item by a good read, and the type of that read governs
 * how later text and typed reads are treated. Deliveries carry a time stamp, so several tests
 * choose the stamps to decide whether news counts as newer or older than what the item holds.
 * FitToField is checked apart from the items, by field names alone.
 */
#include "client/device/group/fieldlimits.h"
#include "client/device/group/item.h"
#include "shared/qorfault/textroom.h"
#include "tests/client/devicetest.h"
#include <cmath>

struct Items : DeviceTest {
    // An empty VARIANT gives an item that was read but has no data, which the
    // QOR_E_ITEM_HAS_NO_DATA checks rely on.
    static std::unique_ptr<ClientSideItem> Holding(const VARIANT& v) {
        std::unique_ptr<ClientSideItem> item(new ClientSideItem(nullptr, L"temp"));
        item->StoreRead(v, OPC_QUALITY_GOOD, {1, 0});
        return item;
    }
};

// The stored value only lends its type. 40000 is a number, but above the 32767 of a 16-bit
// integer, so it is refused rather than wrapped; the blank after -12 does no harm.
TEST_F(Items, TextIsWhollyAValueOfTheItemsTypeOrRefused) {
    const struct {
        VARIANT type;
        const wchar_t* text;
        VARIANT expected;  // empty: refused
    } cases[] = {
        {VARIANT(std::int16_t(0)), L"-12 ", VARIANT(std::int16_t(-12))},
        {VARIANT(std::int16_t(0)), L"40000", {}},
        {VARIANT(0), L"2147483647", VARIANT(2147483647)},
        {VARIANT(0), L"12a", {}},
        {VARIANT(0), L"1.5", {}},
        {VARIANT(0), L"", {}},
        {VARIANT(0u), L"4294967295", VARIANT(4294967295u)},
        {VARIANT(0u), L"-1", {}},
        {VARIANT(0.f), L"0.25", VARIANT(0.25f)},
        {VARIANT(0.f), L"0,25", {}},
        {VARIANT(0.f), L"1e99", {}},
        {VARIANT(0.f), L"fast", {}},
        {VARIANT(false), L"1", VARIANT(true)},
        {VARIANT(L""), L"FT 7", VARIANT(L"FT 7")},
    };
    for (const auto& c : cases) {
        const auto item = Holding(c.type);
        EXPECT_EQ(item->SetText(c.text), c.expected.vt == VT_EMPTY ? QOR_E_VALUE_OUT_OF_RANGE : 0) << ToUtf8(c.text);
        // For a refused text the expected value is empty, so this also proves that no half-read
        // number is left as a request.
        EXPECT_EQ(item->GetRequestedValue(), c.expected) << ToUtf8(c.text);
    }
    EXPECT_EQ(Holding({})->SetText(L"1"), QOR_E_ITEM_HAS_NO_DATA);
}

TEST_F(Items, WhatAFieldCannotHoldIsRefused) {
    const struct {
        const wchar_t* id;
        VARIANT value;
        DWORD result;
        // Rows without a fourth entry expect the value to stay as it was, also when it is refused.
        VARIANT sent = value;
    } cases[] = {
        {L"COM1.Set.C0.byCode", VARIANT(255), 0},
        {L"COM1.Set.C0.byCode", VARIANT(std::int16_t(-1)), QOR_E_NUMBER_DOES_NOT_FIT},
        {L"COM1.Set.C0.p_byCode", Argument(259).value, QOR_E_NUMBER_DOES_NOT_FIT},
        {L"COM1.Set.C0.wCount", VARIANT(65535), 0},
        {L"COM1.Set.C0.dwNumber", VARIANT(1 << 24), QOR_E_NUMBER_DOES_NOT_FIT},
        {L"COM1.Set.C0.strTag_Pck8", VARIANT(L"ft-101_a  "), 0, VARIANT(L"FT-101_A  ")},
        {L"COM1.Set.C0.strTag_Pck8", VARIANT(L"FT-101-NORTH"), TextTooLong(8)},
        {L"COM1.Set.C0.strTag_Pck8", VARIANT(L"A{1}"), QOR_E_CHARACTER_NOT_ALLOWED},
        {L"COM1.Set.C0.strUnit_Str4", VARIANT(L"m\u00B3/h"), 0},
        {L"GenericPort.GenericVeyra.str40068_Tag_Str8", VARIANT(L"ft-101-no"), TextTooLong(8)},
        {L"GenericPort.GenericVeyra.str40068_Tag_Str8", VARIANT(L"\u03A9"), QOR_E_CHARACTER_NOT_ALLOWED},
        {L"COM1.Control.SC256_SerialPort.strFileName_Str4", VARIANT(L"COM12"), 0},
    };
    // Each case is copied because FitToField changes the value in place: ft-101_a becomes
    // FT-101_A. Its two trailing blanks don't count towards the limit of 8, while the nine
    // characters of ft-101-no are too many.
    for (auto c : cases) {
        EXPECT_EQ(FitToField(c.id, c.value), c.result) << ToUtf8(c.id);
        EXPECT_EQ(c.value, c.sent) << ToUtf8(c.id);
    }
}

TEST_F(Items, AnAnswerWithoutDataLeavesTheValue) {
    const auto item = Holding(VARIANT(1.5f));
    // The stamp is newer than that of the read, so the delivery isn't dropped as old: its quality
    // is taken, its 0 is not.
    item->Deliver(VARIANT(0.f), 0x50, {2, 0}, false);
    EXPECT_EQ(item->GetValue(), VARIANT(1.5f));
    EXPECT_FALSE(item->HasGoodValue());
}

TEST_F(Items, HalvesAreSwappedOnlyWhereTheyAreShownSo) {
    struct Swapped : Display {
        DWORD Show(Shown&) const override { return 0; }
        bool SwapsHalves() const override { return true; }
    };
    ClientSideItem plain(nullptr, L"a"), swapped(nullptr, L"b", Swapped{});
    for (ClientSideItem* item : {&plain, &swapped}) {
        item->StoreRead(VARIANT(0u), OPC_QUALITY_GOOD, {1, 0});
        item->SetText(L"305419896");  // 0x12345678
    }
    EXPECT_EQ(plain.GetRequestedValue(), VARIANT(0x12345678u));
    // The 16-bit halves 0x1234 and 0x5678 change places; the bytes within each half keep their
    // order.
    EXPECT_EQ(swapped.GetRequestedValue(), VARIANT(0x56781234u));
}

TEST_F(Items, TypedReadsTakeTheirTypesOnly) {
    int number = 7;
    DWORD bits = 7;
    EXPECT_EQ(Holding({})->GetLongValue(number), QOR_E_ITEM_HAS_NO_DATA);
    EXPECT_EQ(number, 0);
    // Set again because the empty item has just zeroed it; a wrong type must leave the caller's
    // variable alone.
    number = 7;
    EXPECT_EQ(Holding(VARIANT(5u))->GetLongValue(number), QOR_E_UNKNOWN_DATA_TYPE);
    EXPECT_EQ(number, 7);
    EXPECT_EQ(Holding(VARIANT(std::int16_t(-3)))->GetULongValue(bits), 0u);
    EXPECT_EQ(bits, DWORD(-3)) << "widened, not read beyond the value";
}

TEST_F(Items, ChangesAreSeenAsTheUserSeesThem) {
    // NaN is unequal even to itself, so a plain comparison would report a change at each delivery.
    const float nan = std::nanf("");
    const struct {
        const char* what;
        VARIANT before, now;
        WORD quality;
        bool changed;
    } cases[] = {
        {"same", VARIANT(1.f), VARIANT(1.f), OPC_QUALITY_GOOD, false},
        {"other value", VARIANT(1.f), VARIANT(2.f), OPC_QUALITY_GOOD, true},
        {"other quality", VARIANT(1.f), VARIANT(1.f), OPC_QUALITY_COMM_FAILURE, true},
        {"other type", VARIANT(1), VARIANT(1u), OPC_QUALITY_GOOD, true},
        {"still no number", VARIANT(nan), VARIANT(-nan), OPC_QUALITY_GOOD, false},
        {"a number again", VARIANT(nan), VARIANT(1.f), OPC_QUALITY_GOOD, true},
    };
    for (const auto& c : cases) {
        ClientSideItem item(nullptr, L"temp");
        item.Deliver(c.before, OPC_QUALITY_GOOD, {1, 0}, false);
        // The first delivery must not count as a change itself, so both marks are cleared before
        // the one under test.
        item.ClearFreshRead();
        item.SetChanged(false);
        item.Deliver(c.now, c.quality, {2, 0}, false);
        EXPECT_EQ(item.IsChanged(), c.changed) << c.what;
    }
}

TEST_F(Items, OldNewsAreDroppedAlsoAfterADeviceRead) {
    ClientSideItem item(nullptr, L"temp");
    item.Deliver(VARIANT(1), OPC_QUALITY_GOOD, {5, 0}, false);
    item.Deliver(VARIANT(2), OPC_QUALITY_GOOD, {4, 0}, false);
    EXPECT_EQ(item.GetValue(), VARIANT(1));
    item.StoreRead(VARIANT(3), OPC_QUALITY_GOOD, {9, 0});
    item.SetChanged(false);  // as before all news of the server
    // Stamp 8 is older than the read at 9, so the 4 is dropped. The item is still marked as
    // changed, since the 3 came by a read and no window has been told of it.
    item.Deliver(VARIANT(4), OPC_QUALITY_GOOD, {8, 0}, false);
    EXPECT_EQ(item.GetValue(), VARIANT(3)) << "a scan from before the write";
    EXPECT_TRUE(item.IsChanged()) << "what was read has not been shown yet";
}
