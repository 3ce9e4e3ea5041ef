/*
 * Connects the output-level dialogs with the device groups that fill them. The control numbers and
 * lamp tables are shared, so the view and the groups mean the same control by the same id.
 * IOutputLevels adds the uses of channels B and C, which the view asks for to decide what to show.
 * The aliases at the end pair each line of models with its group classes, which are merely
 * declared here.
 */
#pragma once
#include "catalogue/models.h"
#include "client/device/kinds/groupbase.h"

namespace OutputLevelsDialog {
enum Id : int {
    Milliamp1Level = 1277,
    Milliamp1Name = 1426,
    Milliamp1Value = 1279,
    Milliamp1Unit = 1291,
    Milliamp2Box = 1282,
    Milliamp2Level = 1283,
    Milliamp2Name = 1278,
    Milliamp2Value = 1285,
    Milliamp2Unit = 1292,
    FrequencyBox = 1287,
    FrequencyLevel = 1288,
    FrequencyName = 1289,
    FrequencyValue = 1290,
    FrequencyUnit = 1739,
    DiscreteEventsBox = 1114,
    DiscreteOutputsBox = 2025,
};
// Takes plain numbers and turns them into Id, so the tables below can be written without casts.
struct Lamp {
    Id caption, light, state;
    constexpr Lamp(int c, int l, int s) : caption(Id(c)), light(Id(l)), state(Id(s)) {}
};
inline constexpr Lamp kEvents[] = {{1112, 1342, 1115}, {1113, 1343, 1116}};  // each in a box of its own
// The first two lights have the same ids as those of kEvents, so a dialog can hold one of the two
// sets, not both. The state ids tell the sets apart.
inline constexpr Lamp kDiscreteEvents[] = {
    {1236, 1342, 2035}, {1237, 1343, 2036}, {1238, 1344, 2037}, {1239, 1345, 2038}, {1240, 1346, 2039}};
inline constexpr Lamp kDiscreteOutputs[] = {{2026, 2027, 2028}, {2029, 2030, 2031}, {2032, 2033, 2034}};
// Counts from the front of kDiscreteOutputs: a result of 2 means DO1 and DO2.
constexpr int CountDiscreteOutputs(int type) {
    return type == DeviceType::Pike ? 3 : type == DeviceType::Kavikc ? 2 : 1;
}
}  // namespace OutputLevelsDialog

struct IOutputLevels : GroupInterface {
    // -1 while it isn't known
    virtual int GetChannelBAssignment() { return kNotOffered; }
    virtual int GetChannelCAssignment() { return kNotOffered; }

protected:
    /// A channel that the transmitter doesn't have isn't one that hasn't been read yet.
    static int AssignmentOf(const ClientSideItem* channel) {
        // The null test must come first. Once the channel is there and not refused, its value is
        // passed on.
        return !channel || channel->IsRefused() ? kNotOffered : QorGroup::ValueOf(channel);
    }
};
inline constexpr KindFacts kOutputLevelsKind{L"OUTPUT_LEVELS", Modbus | Hart};
using OutputLevelsFjordaGroup =
    GroupOf<kOutputLevelsKind, IOutputLevels, class QorGroupOutputLevelsFjorda, class HartQorGroupOutputLevelsFjorda>;
using OutputLevelsKavikcGroup =
    GroupOf<kOutputLevelsKind, IOutputLevels, class QorGroupOutputLevelsKavikc, class HartQorGroupOutputLevelsKavikc>;
using OutputLevelsPikeGroup =
    GroupOf<kOutputLevelsKind, IOutputLevels, class QorGroupOutputLevelsPike, class HartQorGroupOutputLevelsPike>;
using OutputLevelsTarnGroup =
    GroupOf<kOutputLevelsKind, IOutputLevels, class QorGroupOutputLevelsTarn, class HartQorGroupOutputLevelsTarn>;
using OutputLevelsAnalogGroup =
    GroupOf<kOutputLevelsKind, IOutputLevels, class QorGroupOutputLevelsAnalog, class HartQorGroupOutputLevelsAnalog>;
using OutputLevelsSornGroup = GroupOf<kOutputLevelsKind, IOutputLevels, class HartQorGroupOutputLevelsSorn>;
using OutputLevelsWendGroup = GroupOf<kOutputLevelsKind, IOutputLevels, class HartQorGroupOutputLevelsWend>;
