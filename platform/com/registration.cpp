/*
 * Writes and deletes the registry entries of a server program and serves as the common main
 * function of such programs. RunServerProgram joins the arguments, answers a request for help
 * itself and otherwise lets ParseCommandLine choose between running, registering and
 * unregistering. Both kinds of registry work go through Steps, which skips everything after the
 * first failure and keeps that result. What earlier steps have changed by then stays changed.
 */
#include "platform/base/registry.h"
#include "platform/com/localserver.h"
#include "platform/com/place.h"
#include <cstdio>
#include <filesystem>
#include <strings.h>

static const CString kRoot = L"HKEY_CLASSES_ROOT\\";

static CString Braced(const GUID& g) {
    CString text = FromUtf8(com::ToText(g));
    // The dashes go in from the back, so that none shifts the places still to come: 32 digits
    // become groups of 8, 4, 4, 4 and 12.
    for (std::size_t at : {20, 16, 12, 8}) text.insert(at, L"-");
    return L"{" + text + L"}";
}
static CString ApplicationKey(const LocalServer& s) { return kRoot + L"AppID\\" + Braced(s.appId); }
CString ClassKey(const CLSID& clsid) { return kRoot + L"CLSID\\" + Braced(clsid); }

namespace {
/// Does one step after the other until one fails.
struct Steps {
    HRESULT result = S_OK;
    Steps& Set(const CString& key, std::initializer_list<CRegKey::Value> values) {
        if (SUCCEEDED(result)) result = CRegKey(key).Set(values);
        return *this;
    }
    Steps& Set(const CString& key, const CString& text) { return Set(key, {{L"", text}}); }
    Steps& Delete(const CString& key) {
        if (SUCCEEDED(result)) result = CRegKey(key).DeleteTree();
        return *this;
    }
};
}  // namespace

static void Register(Steps& steps, const ServerClass& c, const LocalServer& server, const CString& program) {
    const CString clsid = Braced(c.offered.clsid), key = ClassKey(c.offered.clsid), version = c.progId + L".1";
    for (const CString& progId : {version, c.progId}) {
        steps.Set(kRoot + progId, c.name).Set(kRoot + progId + L"\\CLSID", clsid);
        if (!c.vendor.empty()) steps.Set(kRoot + progId + L"\\OPC\\Vendor", c.vendor);
    }
    // The class key is deleted before it is filled, so that subkeys of an earlier registration,
    // such as categories no longer listed, don't survive.
    steps.Set(kRoot + c.progId + L"\\CurVer", version)
        .Delete(key)
        .Set(key, {{L"", c.name}, {L"AppID", Braced(server.appId)}})
        .Set(key + L"\\ProgID", version)
        .Set(key + L"\\VersionIndependentProgID", c.progId)
        .Set(key + L"\\Programmable", {})
        .Set(key + L"\\LocalServer32", program);
    for (const GUID& category : c.categories) steps.Set(key + L"\\Implemented Categories\\" + Braced(category), {});
}

HRESULT RegisterServer(const LocalServer& server, const CString& program) {
    Steps steps;
    steps.Set(ApplicationKey(server), {{L"", server.name}, {L"RunAs", CString(L"Interactive User")}})
        .Set(kRoot + L"AppID\\" + server.executable, {{L"AppID", Braced(server.appId)}});
    for (const ServerClass& c : server.classes) Register(steps, c, server, program);
    return steps.result;
}
HRESULT UnregisterServer(const LocalServer& server) {
    Steps steps;
    // The application's own keys go last, after those of its classes. If a class fails, they stay.
    for (const ServerClass& c : server.classes)
        steps.Delete(ClassKey(c.offered.clsid)).Delete(kRoot + c.progId + L".1").Delete(kRoot + c.progId);
    steps.Delete(ApplicationKey(server)).Delete(kRoot + L"AppID\\" + server.executable);
    return steps.result;
}

ServerCommand ParseCommandLine(const std::string& arguments) {
    // Each dash or slash starts a word, even inside another one. With "--RegServer" the first
    // round reads "-RegServer", which matches nothing; the second starts at the other dash and
    // reads "RegServer". The first word that is known decides.
    for (std::size_t at = 0; (at = arguments.find_first_of("-/", at)) != std::string::npos;) {
        const std::size_t end = arguments.find_first_of(" \t", ++at);
        // Without a blank behind the word, end is npos; the difference is then still at least the
        // length of the rest, and substr stops at the end of the text.
        const std::string word = arguments.substr(at, end - at);
        if (strcasecmp(word.c_str(), "UnregServer") == 0) return ServerCommand::Unregister;
        if (strcasecmp(word.c_str(), "RegServer") == 0) return ServerCommand::Register;
    }
    return ServerCommand::Run;
}
int RunServerProgram(const LocalServer& server, int argc, char** argv) {
    std::string arguments;
    for (int i = 1; i < argc; ++i) arguments += std::string(i > 1 ? " " : "") + argv[i];
    const std::string name = std::filesystem::path(argv[0]).filename().string();
    if (arguments == "--help" || arguments == "-h") {
        std::printf(
            "%s serves the OPC clients of this user until the last one has gone. Clients start it by themselves, so "
            "it needs no options.\n--RegServer makes this program the one that they start, --UnregServer takes that "
            "back.\n",
            name.c_str());
        return 0;
    }
    const ServerCommand command = ParseCommandLine(arguments);
    // Unknown arguments only cause a message; the server runs all the same.
    if (command == ServerCommand::Run && !arguments.empty())
        std::fprintf(stderr,
                     "%s waits for clients. It doesn't know '%s'; its options are --help, --RegServer and "
                     "--UnregServer.\n",
                     name.c_str(), arguments.c_str());
    if (command == ServerCommand::Run) return RunLocalServer(server);
    // The link names the running program file itself, whatever argv[0] says, so clients get a full
    // path to start.
    const HRESULT h = command == ServerCommand::Unregister
                          ? UnregisterServer(server)
                          : RegisterServer(server, FromUtf8(std::filesystem::read_symlink("/proc/self/exe").string()));
    return FAILED(h) ? 1 : 0;  // an exit code has 8 bits, and those of a failure may all be 0
}
