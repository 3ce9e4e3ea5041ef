#pragma once
#include "client/device/group/group.h"
#include "platform/com/loans.h"
#include <functional>
#include <map>

/// While it lives, this thread's groups change nothing: what they would write is noted. They read as ever.
class Rehearsal {
public:
    Rehearsal();
    Rehearsal(const Rehearsal&) = delete;
    ~Rehearsal();
    const Loan::Fields& GetWrites() const { return m_writes; }

    static Rehearsal* UnderWay();
    void NoteWrite(const QorGroup::Items&);
    void NoteCopy(const CString& field, const CString& source) { m_sources[field] = source; }

private:
    Rehearsal* const m_outer;
    std::map<CString, CString> m_sources;  // by the field that goes along unchanged
    Loan::Fields m_writes;
};

/// By which the transmitter shows that something is taken.
struct LoanSign {
    const ClientSideItem* item;  ///< null: the one that is written to give it back
    VARIANT value;
    DWORD mask = 0;  ///< 0: the whole item
    bool isMeasured = false;
};
/// What `giveBack` would write; it isn't carried out. Fails with it.
DWORD DescribeLoan(std::span<const LoanSign>, const std::function<DWORD()>& giveBack, Loan&);
