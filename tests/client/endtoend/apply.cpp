// Whatever the transmitter does around an Apply: the edited setting changes and its control cools, or the control stays
// hot with a message. No other setting ever changes.
#include "client/device/connection/identity.h"
#include "client/device/delivery/pause.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/views/configuration/preferences.h"
#include "shared/qorwidgets/qorbutton.h"
#include "tests/client/views/technician.h"
#include <algorithm>
#include <csignal>
#include <thread>

namespace {
using PreferencesDialog::PressureCompensation;
constexpr const char* kSetting = "b00082_EnableCoriolisPressureComp";  // over HART one field of a command of four

enum Moment { Before, AtFreshRead, AtWrite, AtReadBack };
struct Fault {
    const char* name;
    Misbehaviour how;
};
void PrintTo(const Fault& fault, std::ostream* out) { *out << fault.name; }
const Fault kFaults[] = {
    {"Busy", {.kind = Misbehaviour::Busy}},
    {"Silent", {.kind = Misbehaviour::Silence}},
    {"Late", {.kind = Misbehaviour::Late}},
    {"Refusing", {.kind = Misbehaviour::Code, .code = 3}},
};

class Applying : public Technician, public testing::WithParamInterface<std::tuple<Technician::Line, Fault>> {
protected:
    void SetUp() override { SetPauseScale(0); }
    bool IsHart() const { return std::get<Line>(GetParam()) == HartRs485; }
    QorButton& Box() { return *View()->Item<QorButton>(PressureCompensation); }
    /// The requests that read the setting: command 205, or its coil.
    Misbehaviour AtReads(Misbehaviour how, int after = 0) const {
        how.command = IsHart() ? 205 : 1;
        how.address = IsHart() ? -1 : 82;
        how.after = after;
        return how;
    }
    /// The screen takes no click before its first values, and the setting's own may come later.
    bool Tick() {
        const QorGroup* group = dynamic_cast<WinFormView&>(*View()).GetGroup();
        if (!group->FindItemByControl(PressureCompensation)->HasGoodValue()) return false;
        try {
            See().click(PressureCompensation);
            return true;
        } catch (const std::exception&) {
            return false;
        }
    }
    /// Until the subscription has met the fault once; its answer is on the way then.
    bool WaitForRead(const Misbehaviour& read) {
        transmitter->ForgetRequests();
        return Wait([&] {
            return std::ranges::any_of(transmitter->requests(), [&](auto& r) { return r.command == read.command; });
        });
    }
    void Try(Misbehaviour, Moment);
    /// Whether the control has cooled. Either way it has to tell the truth.
    bool ApplyAndCheck(const Snapshot& before) {
        See().click(PreferencesDialog::Apply);
        const std::vector<CString> told = TakeMessages();
        const std::size_t messages = told.size();
        const bool mayHaveArrived = told.back().find(L"may have taken") != CString::npos;
        EXPECT_TRUE(!mayHaveArrived || !transmitter->writes().empty()) << ToUtf8(told.back());
        EXPECT_TRUE(mayHaveArrived || told.back().find(L"No response") == CString::npos) << ToUtf8(told.back());
        const bool isSet = transmitter->Number(kSetting) != 0;
        EXPECT_EQ(messages, Box().IsHot() ? 2u : 1u) << "the question, and a failure once";
        EXPECT_TRUE(Box().GetCheck()) << "hot " << Box().IsHot() << ", set " << isSet;
        EXPECT_TRUE(Box().IsHot() || isSet);
        EXPECT_EQ(NamesOf(transmitter->ChangesSince(before)), std::vector<std::string>(isSet, kSetting));
        return !Box().IsHot();
    }
};
}  // namespace

void Applying::Try(Misbehaviour fault, Moment moment) {
    SCOPED_TRACE(moment);
    transmitter->Set(kSetting, 0);
    const Snapshot before = transmitter->snapshot();
    CloseAllViews();
    OpenScreen(L"Preferences");
    ASSERT_TRUE(Wait([&] { return Tick(); }));
    if (moment == Before) {
        transmitter->Misbehave(AtReads(fault));
        ASSERT_TRUE(WaitForRead(AtReads(fault)));
        CEvent().LockOrMessage(1000, WM_DATA_ARRIVED, WM_DATA_ARRIVED);
        RunPending();
        transmitter->Behave();
    }
    fault.writes = moment == AtWrite;
    if (moment == AtWrite) transmitter->Misbehave(fault);
    if (moment == AtFreshRead) transmitter->Misbehave(AtReads(fault));
    if (moment == AtReadBack) transmitter->Misbehave(AtReads(fault, IsHart()));
    transmitter->ForgetRequests();
    const bool isCool = ApplyAndCheck(before);
    if (moment != Before && fault.kind != Misbehaviour::Late) {  // a late answer may still be in time
        EXPECT_EQ(isCool, fault.times == 1);
        EXPECT_TRUE(isCool || moment != AtFreshRead || transmitter->writes().empty());
    }

    transmitter->Behave();
    EXPECT_TRUE(isCool || ApplyAndCheck(before)) << "the edit isn't lost, and the server asks again at once";
}

TEST_P(Applying, ChangesTheEditedSettingOrSaysWhyNot) {
    const auto [line, fault] = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, line));
    transmitter->Scramble();
    for (const Moment moment : {Before, AtFreshRead, AtWrite, AtReadBack}) {
        if (moment == AtFreshRead && !IsHart()) continue;  // a coil is written alone
        Try(fault.how, moment);
        if (Misbehaviour once = fault.how; once.kind == Misbehaviour::Busy && moment != Before) {
            once.times = 1;
            Try(once, moment);
        }
    }
}
static std::string NameOf(const testing::TestParamInfo<Applying::ParamType>& c) {
    return std::string(std::get<0>(c.param) == Technician::HartRs485 ? "Hart" : "Modbus") + std::get<1>(c.param).name;
}
static auto OverBothProtocols(const auto& faults) {
    return testing::Combine(testing::Values(Technician::ModbusRtu, Technician::HartRs485), testing::ValuesIn(faults));
}
INSTANTIATE_TEST_SUITE_P(, Applying, OverBothProtocols(kFaults), NameOf);

// ---- Faults after which the connection is over

namespace {
const Fault kMoments[] = {{"Before", {}},
                          {"AtWrite", {.kind = Misbehaviour::Silence, .writes = true}},
                          {"AtReadBack", {.kind = Misbehaviour::Silence}}};

struct Losing : Applying {
    void SetUp() override {
        Applying::SetUp();
        ASSERT_NO_FATAL_FAILURE(ConnectTo({.link = registry.folder() / "line"}, std::get<Line>(GetParam())));
        transmitter->Set(kSetting, 0);
        CloseAllViews();
        OpenScreen(L"Preferences");
        ASSERT_TRUE(Wait([&] { return Tick(); }));
    }
    const Misbehaviour& Silence() const { return std::get<Fault>(GetParam()).how; }
    bool IsBefore() const { return Silence().kind == Misbehaviour::None; }
    bool HasMetTheSilence() const {
        const std::vector<ReceivedRequest> requests = transmitter->requests();
        return std::ranges::any_of(requests, &ReceivedRequest::writes) && requests.back().writes == Silence().writes;
    }
    /// Applies; `blow` comes before it, or while the write or the read after it waits for its answer.
    void ApplyAround(const std::function<void()>& blow) {
        transmitter->Misbehave(Silence().writes ? Silence() : AtReads(Silence(), IsHart()));
        transmitter->ForgetRequests();
        if (IsBefore()) blow();
        const std::jthread during([&](std::stop_token stop) {
            if (IsBefore()) return;
            while (!HasMetTheSilence() && !stop.stop_requested()) CEvent().Lock(5);
            blow();
        });
        See().click(PreferencesDialog::Apply);
    }
};
}  // namespace

TEST_P(Losing, TheServerLeavesTheControlHot) {
    const Snapshot before = transmitter->snapshot();
    ApplyAround([&] { SignalServer(SIGKILL); });
    const auto messages = TakeMessages();
    ASSERT_EQ(messages.size(), 2u);
    const bool hasScanMetIt = !IsBefore() && transmitter->writes().empty();  // then the Apply ended sooner
    EXPECT_TRUE(hasScanMetIt || messages[1].find(L"The OPC server has ended") != CString::npos) << ToUtf8(messages[1]);
    EXPECT_TRUE(Box().IsHot());
    for (const std::string& name : NamesOf(transmitter->ChangesSince(before))) EXPECT_EQ(name, kSetting);
}

TEST_P(Losing, TheTransmitterLeavesTheNextOneAlone) {
    if (!IsBefore()) ApplyAround([] {});  // the cable is pulled, and the user tries again when it is in
    TakeMessages();
    Exchange({.tag = "SECOND", .deviceId = 77});
    const Snapshot before = transmitter->snapshot();
    OutlastTrust();  // the first one may have been recognised since
    ASSERT_TRUE(Wait([&] {
        if (View() && !IsAnotherTransmitter()) See().click(PreferencesDialog::Apply);
        EXPECT_TRUE(!View() || Box().IsHot());
        return !app.GetTransmitter();
    }));
    EXPECT_TRUE(std::ranges::any_of(TakeMessages(), [](auto& m) { return m.starts_with(L"Another transmitter"); }));
    EXPECT_TRUE(transmitter->writes().empty());
    EXPECT_EQ(NamesOf(transmitter->ChangesSince(before)), std::vector<std::string>());
}
INSTANTIATE_TEST_SUITE_P(, Losing, OverBothProtocols(kMoments), NameOf);
