/*
 * Writes a file under a temporary name next to its target and renames it at the end, so that a
 * broken run leaves an earlier file untouched. Open picks the name, the owner writes, and Finish
 * or Leave closes; Discard deletes the draft instead.
 */
#include "client/transfer/text/draftfile.h"
#include "platform/base/folder.h"

namespace fs = std::filesystem;

bool DraftFile::Open(const CString& path, UINT encoding) {
    std::error_code error;
    m_place = FollowLinks(ToUtf8(path));
    const fs::file_status earlier = fs::status(m_place, error);
    // A rename asks for rights to the folder, not to the file it replaces, so a write-protected
    // target has to be refused here.
    if (fs::exists(earlier) && !(fs::is_regular_file(earlier) && CFile().Open(path, CFile::modeWrite))) return false;
    m_draft = m_place.native() + ".incomplete";
    // A name taken by a folder or a link leads to the next one, .incomplete2 and so on. If nothing
    // stands there, another number wouldn't help.
    for (int n = 2; !OpenDraft(encoding); ++n) {
        if (!fs::exists(fs::symlink_status(m_draft, error))) return false;
        m_draft = m_place.native() + ".incomplete" + std::to_string(n);
    }
    if (fs::exists(earlier)) fs::permissions(m_draft, earlier.permissions(), error);
    return true;
}

bool DraftFile::OpenDraft(UINT encoding) {
    std::error_code error;
    const fs::file_status there = fs::symlink_status(m_draft, error);
    return (!fs::exists(there) || fs::is_regular_file(there)) &&
           m_file.Open(GetPath(), CFile::modeCreate | CFile::modeReadWrite | encoding);
}

/// 8-bit text that would be taken for UTF-8 gets a form that has a signature.
void DraftFile::TellItsEncoding() {
    if (m_file.GetEncoding() != Encoding::CodePage || m_file.HasFailed()) return;
    std::string bytes(m_file.GetLength(), 0);
    m_file.Seek(0);
    m_file.Read(bytes.data(), bytes.size());
    const CString text = Decode(bytes, Encoding::CodePage);
    // The bytes C3 BC are two characters in the code page but one in UTF-8. Opening again empties
    // the draft, so the text must be in memory by now.
    if (text != Decode(bytes, EncodingOf(bytes)) && OpenDraft(CFileStream::writeUnicode)) m_file.WriteString(text);
}
bool DraftFile::Leave() {
    TellItsEncoding();
    m_file.Flush();
    return m_file.Close();
}
bool DraftFile::Finish(bool isComplete) {
    if (!Leave()) return false;
    std::error_code error;
    if (!isComplete && fs::exists(m_place, error)) return true;
    fs::rename(m_draft, m_place, error);
    // From here on GetPath and IsInPlace answer for the final name.
    if (!error) m_draft = m_place;
    return !error;
}

void DraftFile::Discard() {
    m_file.Close();
    std::error_code error;
    fs::remove(m_draft, error);
}
