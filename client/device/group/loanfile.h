// Each program's own file of what it has taken from transmitters. No other one can open it while the program lives;
// afterwards the next one takes over what stands there.
#pragma once
#include "platform/base/file.h"
#include "platform/com/loans.h"
#include <map>

struct NotedLoan {
    Loan loan;
    CString question = {};  ///< to the user, before it is given back; empty: nobody asks
    auto fields() { return std::tie(loan, question); }
};

class LoanFile {
public:
    void TakeOver();  ///< from programs that live no more
    /// The disk has all of them when it returns. Gives the first one's number; the others follow.
    DWORD Add(std::span<const NotedLoan>);
    void Strike(std::span<const DWORD> numbers);
    const std::map<DWORD, NotedLoan>& GetAll() const { return m_loans; }

private:
    bool Open();
    CFile m_file;
    std::map<DWORD, NotedLoan> m_loans;
    DWORD m_last = 0;
};
