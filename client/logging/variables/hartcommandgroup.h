// The logged variables that one HART command answers for, as many at a time as its request has slots.
#pragma once
#include "client/logging/variables/protocolgroup.h"

class HartCommandGroup {
public:
    HartCommandGroup(QorGroup&, CDataLoggerDB&, const CString& commandPath);
    ~HartCommandGroup();  ///< its items leave the group
    static CString GetFirstItemId(CDataLoggerDB&, const CString& commandPath);

    bool AddVariable(VarBase&, int code);  ///< false when the transmitter doesn't answer for it
    void RemoveVariable(const VarBase&);
    bool IsEmpty() const { return m_members.empty(); }
    bool Refresh(const std::atomic<bool>& stop);

private:
    struct Slot {
        ClientSideItem *value = nullptr, *units = nullptr;
    };
    struct Member {
        VarBase* variable;
        int code;
    };
    bool Ask(std::span<const Member> batch);  // gives each its value and units code
    std::unique_ptr<HartCommand> m_command;
    std::vector<Slot> m_slots;      // none when the transmitter lacks the command
    std::vector<Member> m_members;  // the last added first
};
