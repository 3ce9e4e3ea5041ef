// Frames in tests are written as on paper: "FF FF 86 ...".
#pragma once
#include "server/hart/frame.h"

/// "*5" repeats the byte before it; "ck" is the check byte over all bytes since the last preamble.
inline Bytes Hex(std::string_view text) {
    Bytes bytes;
    for (std::size_t i = 0; i + 1 < text.size(); i += 2) {
        if (text[i] == ' ') ++i;
        if (text[i] == '*') {
            bytes.insert(bytes.end(), std::size_t(text[i + 1] - '1'), BYTE(bytes.back()));
        } else if (text.substr(i, 2) == "ck") {
            std::size_t start = bytes.size();
            while (start > 0 && bytes[start - 1] != kPreamble) --start;
            bytes.push_back(XorCheckByte(std::span(bytes).subspan(start)));
        } else {
            bytes.push_back(BYTE(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
        }
    }
    return bytes;
}

/// The frame as it came, without preambles.
inline Bytes WireBytes(const HartFrameRecord& frame) {
    Bytes bytes;
    bytes.reserve(16 + frame.byteCount);
    bytes.push_back(frame.delimiter);
    bytes.insert(bytes.end(), frame.address.begin(), frame.address.begin() + std::ptrdiff_t(frame.AddressLength()));
    bytes.push_back(frame.command);
    bytes.push_back(frame.byteCount);
    bytes.insert(bytes.end(), frame.status.begin(), frame.status.begin() + std::ptrdiff_t(frame.StatusLength()));
    bytes.insert(bytes.end(), frame.Data().begin(), frame.Data().end());
    bytes.push_back(frame.check);
    return bytes;
}
