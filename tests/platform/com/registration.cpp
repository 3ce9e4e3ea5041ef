/*
 * Checks how a server program is told to register itself and what that leaves in the registry. The
 * first test gives command lines to ParseCommandLine; the second calls RegisterServer, reads the
 * keys back and then has UnregisterServer remove them. That one works on a TestRegistry, which has
 * to exist before the first key is written and whose whole text is searched at the end.
 */
#include "platform/com/localserver.h"
#include "tests/registry.h"
#include <gtest/gtest.h>

TEST(CommandLine, WordsAreFoundAsAWhole) {
    const struct {
        const char* line;
        ServerCommand command;
    } cases[] = {
        {"/RegServer", ServerCommand::Register},
        {"-x --regserver more", ServerCommand::Register},
        {"-UNREGSERVER\t/RegServer", ServerCommand::Unregister},
        {"/RegServers", ServerCommand::Run},
        {"-Reg Server", ServerCommand::Run},
        {"RegServer", ServerCommand::Run},
        {"", ServerCommand::Run},
    };
    // Case does not matter. The word needs a slash or a dash right before it and must end at a
    // blank, a tab or the end of the line, so /RegServers and "-Reg Server" both mean Run.
    for (const auto& c : cases) EXPECT_EQ(ParseCommandLine(c.line), c.command) << c.line;
}

TEST(Registration, WritesAllAndTakesItBack) {
    const TestRegistry registry;
    const LocalServer server{
        GUID("B0FA2E45-3372-4690-A5C5-58C5A0A2027B"),
        L"Local Server",
        L"Local.EXE",
        {{{GUID("9AB38956-9575-4608-904B-1D597B4B4EFB"), nullptr},
          L"QOR.Server3",
          L"Server 3",
          L"QOR",
          {GUID("63D5F430-CFE4-11D1-B2C8-0060083BA1FB")}},
         {{GUID("EE9FEEAE-4424-4E1C-AC14-1B91EFCF0E82"), nullptr}, L"QOR.Events3", L"Events", L"", {}}}};
    ASSERT_EQ(RegisterServer(server, L"/opt/a b/server"), S_OK);
    // A missing value reads as "-", so it can be told from an empty one.
    const auto text = [](const wchar_t* key, const wchar_t* name = L"") {
        return CRegKey(CString(L"HKEY_CLASSES_ROOT\\") + key).GetText(name).value_or(L"-");
    };
    const CString clsid = L"{9AB38956-9575-4608-904B-1D597B4B4EFB}", app = L"{B0FA2E45-3372-4690-A5C5-58C5A0A2027B}";
    EXPECT_EQ(text(L"QOR.Server3.1\\CLSID"), clsid);
    EXPECT_EQ(text(L"QOR.Server3\\CurVer"), L"QOR.Server3.1");
    EXPECT_EQ(text(L"QOR.Server3\\OPC\\Vendor"), L"QOR");
    EXPECT_EQ(text(L"QOR.Events3\\OPC\\Vendor"), L"-");
    EXPECT_EQ(text((L"CLSID\\" + clsid).c_str(), L"AppID"), app);
    EXPECT_EQ(text((L"CLSID\\" + clsid + L"\\LocalServer32").c_str()), L"/opt/a b/server");
    EXPECT_EQ(text(L"AppID\\Local.EXE", L"AppID"), app);
    EXPECT_NE(registry.Read().find("Implemented Categories\\{63D5F430-CFE4-11D1-B2C8-0060083BA1FB}"),
              std::string::npos);

    ASSERT_EQ(UnregisterServer(server), S_OK);
    EXPECT_EQ(registry.Read().find("QOR."), std::string::npos);
    // CLSID, AppID and category keys have a brace in their names, so no brace left means that none
    // of them is left.
    EXPECT_EQ(registry.Read().find("{"), std::string::npos);
}
