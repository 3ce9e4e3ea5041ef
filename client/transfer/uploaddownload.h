/*
 * Numbers the dialog's controls, for its layout and its handlers alike.
 */
#pragma once

namespace TransferDialog {
enum : int {
    Browse = 1488,
    ItemCount = 1492,
    Progress = 1493,
    IncludeAddress = 2153,
    IncludeTrim = 2154,
    IncludeZeroOffset = 2155,
    FileLocation = 2636,
};
}
