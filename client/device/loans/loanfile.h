// What is taken from a transmitter is noted in a file of its own. Its program keeps that locked as long as it owes the
// loan, and whoever gives it back deletes it: this program, a server or the next connection. What the disk can't take
// is remembered until this program ends.
#pragma once
#include "platform/base/file.h"
#include "platform/com/loans.h"
#include <memory>

struct NotedLoan {
    Loan loan;
    CString report = {}, question = {};  ///< to the user, before it is given back; empty: nobody asks
    CString about = {};                  ///< in English over both protocols; the latest note about it covers the others
    auto fields() { return std::tie(loan, report, question, about); }
};

/// Under QorGroupLock.
class LoanFile {
public:
    /// Those of all programs that are whole, the latest first.
    static std::vector<NotedLoan> ReadAll();

    void Write(const NotedLoan&);
    bool Flush() { return m_file->Flush(); }  ///< the disk has it, once it has LoanFolder() too
    /// False while its program lives, and when it has been given back.
    bool TakeOver(LoanNumber);
    static bool Exists(LoanNumber);
    static void Delete(LoanNumber);

private:
    std::unique_ptr<CFile> m_file = std::make_unique<CFile>();
};
