// What screens take from the transmitter for a while. It is noted before it is taken, on the disk and in the server,
// and struck out when it is back. If the program ends before, the server gives it back, else whoever connects to the
// transmitter next.
#pragma once
#include "client/device/loans/loanfile.h"
#include <map>

class LoanBook {
public:
    /// Before they are taken, from the connected transmitter. Gives the first one's number; the others follow.
    LoanNumber Note(std::span<NotedLoan>);
    void Strike(std::span<const LoanNumber>);
    /// All notes about what has one of these names but `latest`, whoever has made them.
    void StrikeAbout(std::span<const CString> names, LoanNumber latest = 0);
    /// At the end of a connection: what still is noted waits for the next one.
    void Close(bool tellsServer);

    struct Left {
        LoanNumber number;  ///< 0: it was taken over the other protocol, and can't be given back over this one
        CString report, question;
    };
    /// By whoever was connected to this transmitter before, the latest first. What needs no question goes back at once.
    std::vector<Left> FindLeft();
    bool GiveBack(LoanNumber);

private:
    struct Entry {
        Loan loan;
        LoanFile file = {};
        bool isLeft = false;  // about which the user decides
    };
    void TellServer();
    std::map<LoanNumber, Entry> m_entries;
};
LoanBook& TheLoans();
