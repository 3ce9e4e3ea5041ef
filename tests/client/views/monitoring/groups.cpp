#include "tests/client/connectedtest.h"

namespace {
template <class Group>
std::unique_ptr<QorGroup> Make() {
    return Group::CreateGroup();
}
using LiveValues = ConnectedTest;
}  // namespace

/// A field or register that the client database doesn't know of would leave its control grey.
TEST_F(LiveValues, EveryValueHasItsItem) {
    const struct {
        const char* name;
        std::unique_ptr<QorGroup> (*make)();
        int type;
    } kinds[] = {
        {"Veyra", Make<ProcessVarsVeyraGroup>, 41},   {"Tarn", Make<ProcessVarsTarnGroup>, 21},
        {"Sorn", Make<ProcessVarsSornGroup>, 30},     {"Wend", Make<ProcessVarsWendGroup>, 7},
        {"Moss", Make<ProcessVarsMossGroup>, 65},     {"diagnostics", Make<DiagnosticInfoGroup>, 41},
        {"petroleum", Make<ApiProcessVarsGroup>, 41}, {"display", Make<PpiVarsScreen5PikeGroup>, 65},
    };
    for (const bool hart : {false, true})
        for (const auto& kind : kinds) {
            const bool speaksHartOnly = kind.type == 30 || kind.type == 7;
            if (speaksHartOnly && !hart) continue;
            SCOPED_TRACE(std::string(kind.name) + (hart ? " HART" : " Modbus"));
            const int revision = kind.type == 21 ? 37 : 65;
            Connect(kind.type, revision, hart);
            ASSERT_EQ(session.GetClientDatabase()->Open(kind.type, revision), 0u);
            const auto group = kind.make();
            ASSERT_TRUE(group);
            EXPECT_EQ(group->GetDisabledControls(), std::vector<int>());
            EXPECT_EQ(group->Start({}, WM_DATA_ARRIVED, true), 0u);
        }
}
