#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <cstddef>

/// A file of bytes. Nothing throws: a read or write that fails is remembered until the next Open.
class CFile {
public:
    enum : UINT {
        modeRead = 0,
        modeWrite = 1,
        modeReadWrite = 2,
        modeCreate = 0x1000,      ///< or empty the one that exists
        modeNoTruncate = 0x2000,  ///< with modeCreate: keep the one that exists
    };
    CFile() = default;
    CFile(const CFile&) = delete;
    virtual ~CFile();

    /// False also for a file that is open for writing already, here or in another program of ours.
    virtual bool Open(const CString& path, UINT flags);
    bool Close();  ///< false when anything failed since Open
    bool IsOpen() const { return m_file >= 0; }
    bool HasFailed() const { return m_failed; }

    std::size_t Read(void* into, std::size_t most);  ///< less than `most` at the end
    bool Write(const void* bytes, std::size_t count);
    bool Flush();  ///< waits until the disk has it
    std::uint64_t GetPosition() const { return m_position; }
    std::uint64_t GetLength() const;
    void Seek(std::uint64_t position) { m_position = position; }
    void SeekToEnd() { Seek(GetLength()); }
    bool SetLength(std::uint64_t);

private:
    bool Check(bool succeeded);
    int m_file = -1;
    std::uint64_t m_position = 0;
    bool m_failed = false;
};
