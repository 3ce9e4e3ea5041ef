/*
 * Keeps what the sweep of a connection has found in a text file of its own, so that connections
 * swept by different processes can be compared at the end. A sweep removes its old file first and
 * saves the new one when it is through; CheckTogether then reads the files back and judges them as
 * a whole. Full sweeps and those narrowed by $SWEEP use separate folders, so a partial run doesn't
 * overwrite the results of a full one.
 */
#include "tests/client/views/configuration/sweep/results.h"
#include "client/shell/screen/screens.h"
#include "tests/client/views/configuration/sweep/tables.h"
#include <filesystem>
#include <fstream>
#include <iomanip>

namespace {
std::filesystem::path FileOf(const std::string& connection) {
    return std::filesystem::path(SWEEP_RESULTS) / (AreAllChosen() ? "all" : "some") / connection;
}
// Tab, class and control end at the first blank, so they can't be empty or hold one; the quotes
// allow both for the settings. A missing file fails the test but yields an empty list, so the rest
// is still compared.
std::vector<Swept> Load(const std::string& connection) {
    std::ifstream in(FileOf(connection));
    EXPECT_TRUE(in) << connection << " hasn't been swept";
    std::vector<Swept> all;
    for (Swept s; in >> s.tab >> s.pageClass >> s.control >> std::quoted(s.settings);) all.push_back(s);
    return all;
}
void ExpectEveryClass(const std::set<std::string>& reached) {
    for (const auto& [screenClass, maker] : GetOfferedScreens()) {
        const std::string name(screenClass);
        if (name.starts_with("Config") && maker.dialog && !maker.view && !IsUnoffered(name) && IsChosen(name, name)) {
            EXPECT_TRUE(reached.count(name)) << "no row is offered " << name;
        }
    }
}
}  // namespace

bool Claim(const std::string& task) {
    static std::set<std::string> own;
    const char* folder = std::getenv("SWEEP_CLAIMS");
    if (!folder) return own.insert(task).second;
    std::filesystem::create_directories(folder);
    // True for the one process that makes the folder. One left from a former run counts as
    // claimed, so a new run needs an empty $SWEEP_CLAIMS.
    return std::filesystem::create_directory(std::filesystem::path(folder) / task);
}
void ForgetResults(const std::string& connection) { std::filesystem::remove(FileOf(connection)); }
void SaveResults(const std::string& connection, const std::vector<Swept>& all) {
    std::filesystem::create_directories(FileOf(connection).parent_path());
    std::ofstream out(FileOf(connection));
    for (const Swept& s : all)
        out << s.tab << ' ' << s.pageClass << ' ' << s.control << ' ' << std::quoted(s.settings) << '\n';
}

void CheckTogether(const std::vector<Connection>& connections) {
    std::set<std::string> reached;
    std::map<std::pair<std::string, int>, bool> isEdited;                    // by class and control
    std::map<std::tuple<std::string, std::string, int>, std::string> first;  // settings by row, tab and control
    for (const Connection& connection : connections)
        for (const Swept& s : Load(connection.name)) {
            const TabFacts& facts = FactsOf(FromUtf8(s.tab));
            reached.insert(s.pageClass);
            if (!s.control) continue;
            isEdited[{s.pageClass, s.control}] |= !s.settings.empty() || facts.uneditable.count(s.control) ||
                                                  facts.uneditableIn.count({s.pageClass, s.control});
            if (s.settings.empty() || facts.unlike.count(s.control)) continue;
            // The first connection of a row stores its settings and equals itself; the next is
            // compared with them. Empty ones were skipped above, so a control that one protocol
            // can't edit is no difference.
            EXPECT_EQ(first.try_emplace({connection.row, s.tab, s.control}, s.settings).first->second, s.settings)
                << "the protocols differ: " << connection.row << ", " << s.pageClass << ", control " << s.control;
        }
    ExpectEveryClass(reached);
    for (const auto& [key, edited] : isEdited)
        EXPECT_TRUE(edited) << "no row could edit control " << key.second << " of " << key.first;
}
