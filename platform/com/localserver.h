// A program that offers classes to other processes: how it is registered, and its life.
#pragma once
#include "platform/com/activation.h"

struct ServerClass {
    ComClass offered;
    CString progId;  ///< without version; the first version's own adds ".1"
    CString name;
    CString vendor;  ///< empty: the class isn't listed under one
    std::vector<GUID> categories;
};
struct LocalServer {
    GUID appId;
    CString name;
    CString executable;  ///< the name of the program's key under "AppID"
    std::vector<ServerClass> classes;
    DWORD timeOut = 5000;  ///< ms without an object until the program ends,
    DWORD pause = 1000;    ///< and how much later the process does
    /// Asks the clients to leave. Called when the process is told to end; it does so `timeOut` later at the latest.
    void (*requestShutdown)() = nullptr;
};

/// A server program's whole `main`: registers or unregisters when the command line says so, serves otherwise.
int RunServerProgram(const LocalServer&, int argc, char** argv);

enum class ServerCommand { Run, Register, Unregister };
ServerCommand ParseCommandLine(const std::string& arguments);
HRESULT RegisterServer(const LocalServer&, const CString& program);
HRESULT UnregisterServer(const LocalServer&);
int RunLocalServer(const LocalServer&);  ///< until idle

CString ClassKey(const CLSID&);  ///< the registry key of a class
