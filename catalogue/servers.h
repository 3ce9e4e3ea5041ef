// The two servers, as they know themselves and as the client finds them.
#pragma once
#include <string_view>

struct ServerIdentity {
    const char* program;
    const wchar_t* progId;  ///< of its data access class, as is `classId`
    std::string_view appId, classId;
};
inline constexpr ServerIdentity kLoopgate{"loopgate", L"QOR.LoopgateServer3", "B0FA2E45-3372-4690-A5C5-58C5A0A2027B",
                                          "9AB38956-9575-4608-904B-1D597B4B4EFB"},
    kBusgate{"busgate", L"QOR.BusgateServer3", "07493A45-1531-42F3-AF5D-540E1C25E425",
             "8FD2FC13-EA38-4543-844D-2C90F3C1D752"};

/// What the ids of busgate's items for registers begin with.
inline constexpr wchar_t kRegisterBranch[] = L"GenericPort.GenericVeyra.";
