// A server's program: how it is registered, and its two classes.
#pragma once
#include "platform/com/localserver.h"
#include "platform/opc/eventserver.h"
#include "server/core/component.h"
#include "server/core/loankeeper.h"

// Its constructor takes no arguments and passes on the class ID of S, so that each server has a
// class of its own to register.
template <class S>
class CServerOf : public CLoanKeeper {
public:
    CServerOf() : CLoanKeeper(S::classID) {}
};
template <class S>
class CEventServerOf : public COPCEventServer {
public:
    CEventServerOf() : COPCEventServer(S::eventClassID) {}
};

// The component categories by which OPC clients find the servers of each specification.
inline constexpr GUID CATID_OPCDAServer10{"63D5F430-CFE4-11D1-B2C8-0060083BA1FB"},
    CATID_OPCDAServer20{"63D5F432-CFE4-11D1-B2C8-0060083BA1FB"},
    CATID_OPCAEServer10{"58E13251-AC87-11D1-84D5-00608CB8A7E9"};

// Derives the names from S: a componentName of X gives names that end in XServer3 and
// XEventServer3, and the program file XLocalServer.EXE. Changing componentName therefore changes
// what clients look the servers up by.
template <class S>
LocalServer DescribeProgram() {
    const CString name = S::componentName, product = CString(L"QOR ") + S::protocol + L" OPC ";
    const ServerClass dataAccess{ClassOf<CServerOf<S>>(S::classID),
                                 L"QOR." + name + L"Server3",
                                 product + L"Server 3",
                                 L"QOR",
                                 {CATID_OPCDAServer10, CATID_OPCDAServer20}};
    const ServerClass events{ClassOf<CEventServerOf<S>>(S::eventClassID),
                             L"QOR." + name + L"EventServer3",
                             product + L"Event Server",
                             {},
                             {CATID_OPCAEServer10}};
    LocalServer server{S::appID, product + L"Local Server", name + L"LocalServer.EXE", {dataAccess, events}};
    server.requestShutdown = &COPCServerBase::RequestShutdown;
    return server;
}

template <class S>
int RunProgram(int argc, char** argv) {
    // Has to outlive the run: RunServerProgram returns before it is destroyed.
    CModuleOf<S> module;
    return RunServerProgram(DescribeProgram<S>(), argc, argv);
}
