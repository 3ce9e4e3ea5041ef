// The open and assumed registers, for the settings and for the owner's page.
#include "catalogue/registernumbers.h"
#include <fstream>
#include <iostream>
#include <sstream>

/// Writes the page's last section anew.
static bool Document(const char* file) {
    constexpr std::string_view kHeading = "## The list\n";
    std::ostringstream page;
    page << std::ifstream(file).rdbuf();
    const std::size_t list = page.str().find(kHeading);
    if (list == std::string::npos) return false;
    std::ofstream out(file);
    out << page.str().substr(0, list) << kHeading << "\n| Register | Use | Over HART | Meaning |\n|---|---|---|---|\n";
    constexpr const char* kUses[] = {"read", "**written**", "read; number assumed"};
    for (const OpenRegister& r : OpenRegisters())
        out << "| `" << r.name << "` | " << kUses[r.use] << " | " << (r.where == OpenRegister::AlsoHart ? "yes" : "no")
            << " | " << r.text << " |\n";
    return bool(out.flush());
}

int main(int count, char** words) {
    const std::string_view verb = count > 1 ? words[1] : "";
    if (verb == "--simulated" && count == 2) return !EnterSimulatedNumbers();
    if (verb == "--document" && count == 3) return !Document(words[2]);
    std::cerr << "registers --simulated       enters the simulated transmitter's numbers in the settings\n"
                 "registers --document FILE   renews the list in docs/transmitter-data.md\n";
    return 2;
}
