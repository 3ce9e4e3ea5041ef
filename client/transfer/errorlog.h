#pragma once
#include "client/transfer/configfile.h"
#include "client/transfer/text/filestream.h"
#include "platform/base/message.h"

/// What went wrong in one transfer. The user is asked for its file when the first error comes. Notes alone need none.
class ErrorLog {
public:
    ErrorLog(HWND owner, CString proposedPath) : m_owner(owner), m_path(std::move(proposedPath)) {}
    void SetPlace(DWORD text, int number = 0);  ///< "Line 7"
    void Add(const CString& message) { LogError(m_place + L": " + message); }
    /// "Write failed for [name][value]". A secret's value is masked.
    void Failed(DWORD step, const ItemLine& line) { Failed(step, line.name, line); }
    void Failed(DWORD step, const CString& subject, const ItemLine&);
    void Failed(DWORD step, const CString& subject) { Add(TextOf(step, subject)); }
    static CString TextOf(DWORD step, const CString& subject);
    void LogError(const CString& message);
    void Note(const CString& message);
    void HeldOtherwise(const ItemLine& wanted, const CString& held);  ///< a note, unless it is a unit
    void OfferNotes();  ///< at the end, to the user who has no file of them yet
    bool IsEmpty() const { return m_isEmpty; }
    bool HasErrors() const { return m_hasErrors; }
    const CString& GetPath() const { return m_path; }
    const CString& GetUnwritten() const { return m_unwritten; }  ///< what the file didn't take

private:
    bool SaveWhereChosen();
    void WriteOut();

    const HWND m_owner;
    CString m_path, m_place, m_unwritten;
    CFileStream m_file;
    bool m_isEmpty = true, m_hasErrors = false;
};
