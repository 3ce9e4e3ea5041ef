// The Data Access server object of both servers. When its client has gone without giving back what it took from the
// transmitter, it does that in its place.
#pragma once
#include "platform/com/loans.h"
#include "platform/opc/server.h"
#include <mutex>

/// Held while a line is turned to another transmitter, before its port's lock; and from the question who is there until
/// what the answer is good for has been written.
std::recursive_mutex& WhoIsThere();

class CLoanKeeper : public COPCServer, public ILoans {
public:
    using COPCServer::COPCServer;
    ~CLoanKeeper() override;
    HRESULT FinalConstruct();  ///< waits while something is given back: this client may set up another line

    HRESULT Keep(std::span<const Loan> all) override;
    HRESULT IsTaken(const Loan&) override;
    HRESULT GiveBack(const Loan&) override;

private:
    std::vector<Loan> m_loans;
};
