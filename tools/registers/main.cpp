// The open and assumed registers, for the settings and for the owner's page.
#include "catalogue/registernumbers.h"
#include "catalogue/standins.h"
#include <bit>
#include <fstream>
#include <iostream>
#include <sstream>

// A file that can't be opened gives empty text, which Document and Check both treat as failure.
static std::string Content(const char* file) {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}
/// What is read in the register's place, on the models that have it.
static std::string StandInFor(std::string_view name) {
    for (const Model& m : kModels)
        if (const StandIn* s = FindStandIn(name, m)) {
            const std::string source = "`" + std::string(s->source) + "`";
            switch (s->meaning) {
                case StandIn::Same:
                    return source;
                case StandIn::Bit:
                    // The operand is a mask with the bit set: 0x10 gives bit 4.
                    return source + ", bit " + std::to_string(std::countr_zero(unsigned(s->operand)));
                case StandIn::Code:
                    return source + " is " + std::to_string(s->operand);
                case StandIn::TotalUnit:
                    return "by " + source;
                case StandIn::Slot:
                    return "a slot with variable " + std::to_string(s->operand);
            }
        }
    return {};
}
/// The page with its last section written anew; empty when it has no such section.
static std::string Renewed(const std::string& page) {
    constexpr std::string_view kHeading = "## The list\n";
    const std::size_t list = page.find(kHeading);
    // Everything from the heading on is replaced, so text after the list would be lost.
    if (list == std::string::npos) return {};
    std::ostringstream out;
    out << page.substr(0, list) << kHeading
        << "\n| Register | Use | Over HART | In its place | Meaning |\n|---|---|---|---|---|\n";
    // Indexed by r.use, so the order must be that of its enumeration.
    constexpr const char* kUses[] = {"read", "**written**", "read; number assumed"};
    for (const OpenRegister& r : OpenRegisters())
        out << "| `" << r.name << "` | " << kUses[r.use] << " | " << (r.where == OpenRegister::AlsoHart ? "yes" : "no")
            << " | " << StandInFor(r.name) << " | " << r.text << " |\n";
    return out.str();
}
static bool Document(const char* file) {
    // The page is complete before the stream below empties the file. If there is no such section,
    // the file isn't opened for writing at all.
    const std::string page = Renewed(Content(file));
    // Flushed so that a failed write shows in the result.
    return !page.empty() && (std::ofstream(file) << page).flush();
}
static bool Check(const char* file) {
    const std::string page = Content(file);
    // The test for empty text is needed: a missing file gives "", and so does Renewed for it,
    // which would count as equal.
    if (!page.empty() && page == Renewed(page)) return true;
    std::cerr << "The list of registers is out of date. Run: registers --document " << file << "\n";
    return false;
}

int main(int count, char** words) {
    const std::string_view verb = count > 1 ? words[1] : "";
    // Success is true in these functions but 0 as an exit code, hence the negations. A failure
    // gives 1, and a wrong call 2.
    if (verb == "--simulated" && count == 2) return !EnterSimulatedNumbers();
    if (verb == "--document" && count == 3) return !Document(words[2]);
    if (verb == "--check" && count == 3) return !Check(words[2]);
    std::cerr << "registers --simulated       enters the simulated transmitter's numbers in the settings\n"
                 "registers --document FILE   renews the list in docs/transmitter-data.md\n"
                 "registers --check FILE      fails when that list isn't the catalogue's\n";
    return 2;
}
