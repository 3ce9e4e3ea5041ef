#pragma once

/// In place of a float's byte order that may have changed and couldn't be read since. No float is written meanwhile.
inline constexpr int kUnknownByteOrder = -1;
