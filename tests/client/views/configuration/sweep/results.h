// What one connection has found out, kept in a file until all are through: they run in several processes.
#pragma once
#include <string>
#include <vector>

struct Swept {
    std::string tab, pageClass;
    int control = 0;       ///< 0: the page was opened
    std::string settings;  ///< that it has changed, with blanks between; empty: it couldn't be edited
};
/// True for the first one to ask: in this process, or among all that share the folder $SWEEP_CLAIMS.
bool Claim(const std::string& task);
void ForgetResults(const std::string& connection);
void SaveResults(const std::string& connection, const std::vector<Swept>&);

struct Connection {
    std::string row, name;
};
/// Every class is reached, every control edited somewhere, and by both protocols in the same setting.
void CheckTogether(const std::vector<Connection>&);
