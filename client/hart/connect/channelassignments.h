// What the output channels of a transmitter are used for. Part of the groups that ask for it.
#pragma once
#include "client/device/group/hartcommand.h"

class HartQorGroupFixDOHelper {
public:
    explicit HartQorGroupFixDOHelper(QorGroup& group) : m_group(group), m_channels(group) {}
    void AddChannelItems() { m_channels.AddItems(); }
    // From the device; -1 when that fails or the model has no such channel
    DWORD ReadChannelBAssignment(int* out) { return Read(m_channels["byChanAssignCodeB"], out); }
    DWORD ReadChannelCAssignment(int* out) { return Read(m_channels["byChanAssignCodeC"], out); }
    int GetChannelBAssignment() const { return m_group.ValueOf(m_channels["byChanAssignCodeB"]); }
    int GetChannelCAssignment() const { return m_group.ValueOf(m_channels["byChanAssignCodeC"]); }

private:
    DWORD Read(const ItemRef&, int* out);
    QorGroup& m_group;
    C210_ReadOutputChannelSetup m_channels;
};
