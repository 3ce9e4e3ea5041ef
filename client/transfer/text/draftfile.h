#pragma once
#include "client/transfer/text/filestream.h"
#include <filesystem>

/// A file that is written beside its place, so that an earlier one is replaced only by a complete one.
class DraftFile {
public:
    DraftFile() = default;
    explicit DraftFile(CFileStream& file) : m_file(file) {}  ///< which its owner writes to, between Open and Finish
    /// What a killed program has left there is replaced. `encoding`: 8-bit, or CFileStream::writeUnicode.
    bool Open(const CString& path, UINT encoding = 0);
    bool WriteLine(const CString& line) { return m_file.WriteLine(line); }
    /// Closes it, and gives it its name if it is complete or replaces nothing. False: it could not be written.
    bool Finish(bool isComplete);
    bool Leave();  ///< closes it where it lies. False: it could not be written
    void Discard();
    CString GetPath() const { return FromUtf8(m_draft.native()); }  ///< where it lies now
    bool IsInPlace() const { return m_draft == m_place; }

private:
    bool OpenDraft(UINT encoding);
    void TellItsEncoding();
    CFileStream m_own;
    CFileStream& m_file = m_own;
    std::filesystem::path m_place, m_draft;
};
