/*
 * Makes parameter sets for devices, either from a built-in table by device type or from a database
 * row. Both fill the same block, whose places the enum in the class names.
 */
#include "server/core/deviceparameters.h"
#include "platform/opc/tableloader.h"
#include <iterator>

namespace {
constexpr int kOptions = 21;  // columns that no request depends on
// The last entry is also taken for types that aren't listed.
constexpr CDeviceParameters::BlockA kBlocksA[] = {
    {1, 800, 800, 100, 100, 0, 0, 1, 1, 800, 100, 0, 0, 0},
    {2, 800, 800, 100, 100, 0, 0, 1, 1, 800, 100, 0, 0, 0},
    {3, 512, 512, 254, 254, 1, 1, 0, 0, 800, 60, 0, 0, 0},
    {4, 2000, 2000, 125, 125, 0, 0, 1, 1, 800, 100, -1, 0, 0},
    {5, 2000, 2000, 125, 125, 0, 0, 1, 1, 800, 100, -1, 32, 0},
    {7, 64, 64, 32, 4, 0, 0, 0, 0, 64, 32, 0, 0, 0},
    {6, 2000, 2000, 125, 125, 0, 0, 0, 0, 800, 100, 256, 0, 0},
    {9, 2000, 2000, 125, 125, 0, 0, 0, 0, 800, 100, 256, 0, 0},
    {10, 2000, 2000, 125, 125, 0, 0, 0, 0, 800, 100, 256, 0, 0},
    {11, 99, 99, 32, 32, 0, 0, 0, 0, 99, 32, 0, 0, 100},
    {8, 64, 64, 32, 4, 0, 0, 0, 0, 64, 32, 0, 0, 0},
};

// Place 0 of each entry is the device type. The order matters only for the last one: an unlisted
// type such as 12 gets the entry of type 8.
const CDeviceParameters::BlockA& Choose(LONG type) {
    for (const auto& block : kBlocksA)
        if (block[0] == type) return block;
    return *std::rbegin(kBlocksA);
}
}  // namespace

CDeviceParameters CDeviceParameters::BuiltinDeviceParameters(LONG deviceType) {
    CDeviceParameters parameters;
    // The two flags for the order of values stay false in a built-in set.
    parameters.m_a = Choose(deviceType);
    return parameters;
}

CDeviceParameters CDeviceParameters::CreateFromRecord(COPCRecord& row) {
    CDeviceParameters set;
    // Places 0 and 13 have no column here and stay 0, so such a set has a PageSize of 0.
    for (std::size_t i = 1; i <= 12; ++i) row.Read(set.m_a[i]);
    row.Skip(kOptions);
    row.Read(set.m_swapWords, set.m_reverseBits);
    return set;
}
