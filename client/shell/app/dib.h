// A device-independent bitmap: an info header, a colour table and pixels, as bitmap files hold them.
#pragma once
#include "platform/ui/picture.h"
#include <filesystem>

class CDib {
public:
    /// Says what is wrong with a bitmap that isn't one, and leaves the object empty.
    bool AttachMapFile(const std::filesystem::path&);
    void Empty() { *this = CDib(); }
    CPoint GetSize() const;                   ///< (0, 0) when empty
    std::vector<COLORREF> GetPixels() const;  ///< rows from the top
    bool Draw(CDC&, const CRect&) const;      ///< stretched; false when empty

private:
    /// As it stands in a file.
    struct Info {
        DWORD size = 40;
        LONG width = 0, height = 0;  ///< a negative height: rows from the top
        WORD planes = 1, bitCount = 0;
        DWORD compression = 0, imageSize = 0;
        LONG xPixelsPerMeter = 0, yPixelsPerMeter = 0;
        DWORD colorsUsed = 0, colorsImportant = 0;
    };
    static_assert(sizeof(Info) == 40);
    bool Take(std::span<const BYTE> info, std::span<const BYTE> bits);
    bool TakeFile(std::span<const BYTE>);
    std::size_t RowSize() const { return (std::size_t(m_info.width) * m_info.bitCount + 31) / 32 * 4; }
    std::vector<BYTE> Expand() const;

    Info m_info;
    std::vector<COLORREF> m_palette;
    std::vector<BYTE> m_bits;
};
