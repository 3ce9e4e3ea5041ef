// What screens show over Modbus while the owner has entered no register number, and other registers than we assume hold
// the values.
#include "catalogue/standins.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/variableslots.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/batch/filler.h"
#include "client/views/monitoring/corediagnostics.h"
#include "client/views/monitoring/edprocessvars.h"
#include "client/views/monitoring/outputlevels.h"
#include "client/views/monitoring/ppivars.h"
#include "client/views/monitoring/processvars.h"
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/totalizer.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "tests/client/views/technician.h"
#include <algorithm>
#include <cmath>
#include <cwchar>
#include <utility>

namespace {
using namespace ProcessVarsDialog;

// Runs the program without register numbers against a transmitter that holds recognisable wrong
// values. A slot is one of the registers from 40751 + kFirstSlot to 40751 + kLastSlot, and its
// content says which variable it stands for. The program may borrow slots while it shows values,
// so each test also ends by comparing them with what they held before it.
class Unnumbered : public Technician {
protected:
    // Begin calls this once the transmitter exists and before the program starts, so `before`
    // contains no index that the program has written.
    void Prepare() override { before = Indexes(); }
    // Behave comes first because a test may leave the transmitter silent or refusing writes, and a
    // slot is given back by a write. The comparison waits until the base class has ended the
    // program, since an open screen may hold slots until then.
    void TearDown() override {
        transmitter->Behave();
        Technician::TearDown();
        EXPECT_EQ(Indexes(), before) << "the end of the program gives each slot back";
    }
    // entersNumbers must be false before ConnectTo, because Begin reads it there. The order
    // "strangers" goes in front of the test's own orders, which come on top of it.
    void Connect(int type, int revision, std::vector<std::string> orders = {}) {
        entersNumbers = false;
        SetPauseScale(0);
        orders.insert(orders.begin(), "strangers");
        ConnectTo({.type = type, .revision = revision, .clockRuns = false, .orders = std::move(orders)},
                  type == DeviceType::Pike ? ServicePort : ModbusRtu);
    }
    void Open(int command) {
        Choose(command);
        RunPending();
    }
    // Live means that a user would take the value as current. A stale, disabled or empty control
    // fails this even when it is in view.
    bool IsLive(int control) {
        const CWnd& c = *View()->GetDlgItem(control);
        return c.IsWindowVisible() && c.IsWindowEnabled() && !IsStale(c) && !See().text(control).empty();
    }
    // Liveness and value are checked in the same poll, so a right number that has gone stale
    // doesn't pass. The tolerance leaves room for rounding on the screen: for 0.252, a text of
    // 0.2515 passes and 0.255 doesn't.
    bool Shows(int control, double value) {
        return Wait([&] {
            return IsLive(control) && std::abs(std::wcstod(See().text(control).c_str(), nullptr) - value) < 0.002;
        });
    }
    /// Controls that show what the strangers hold.
    std::vector<int> Wrong() { return Wrong(*View()); }
    // A red lamp (state 0), a text that starts with 987.6 or the unit kg gives a stranger away.
    // Such a value may stand on the screen as long as it doesn't look current: "987.65" is listed
    // when it is live, and left out when its control is stale, disabled or hidden.
    static std::vector<int> Wrong(CWnd& screen) {
        std::vector<int> ids;
        for (CWnd* c : screen.Items()) {
            const auto* light = dynamic_cast<QorOnOffPic*>(c);
            const CString text = c->GetWindowText();
            const bool isWrong = light ? light->GetState() == 0 : text.starts_with(L"987.6") || text == L"kg";
            if (isWrong && c->IsWindowVisible() && c->IsWindowEnabled() && !IsStale(*c))
                ids.push_back(c->GetDlgCtrlID());
        }
        return ids;
    }
    struct Lamp {
        const char* where;
        int value, light;
    };
    // Unlike Wrong, this counts a red lamp even when it is hidden, disabled or stale, so a
    // comparison with the list also finds a lamp that lights out of turn.
    std::vector<int> RedLights() {
        std::vector<int> ids;
        for (CWnd* c : View()->Items())
            if (const auto* light = dynamic_cast<QorOnOffPic*>(c); light && light->GetState() == 0)
                ids.push_back(c->GetDlgCtrlID());
        return ids;
    }
    /// Each value lights its own lamp, and no other.
    void ExpectLamps(int command, std::initializer_list<Lamp> lamps) {
        Open(command);
        HurryView();
        for (const auto& [where, value, light] : lamps) {
            transmitter->Set(where, value);
            EXPECT_TRUE(Wait([&] { return RedLights() == std::vector{light}; })) << where << ' ' << value;
            // Cleared before the next entry, which may use another register. If 0x0010 stayed in
            // wbf30423 while wbf30424 got 0x0100, two lamps would be red and the comparison with a
            // list of one would fail.
            transmitter->Set(where, 0);
        }
    }
    void HurryView() { dynamic_cast<WinFormView&>(*View()).GetGroup()->SetUpdateRate(100); }
    // Slot 9, for example, is register w40760.
    int Index(int slot) { return int(transmitter->Number("w" + std::to_string(40751 + slot))); }
    std::vector<int> Indexes() {
        std::vector<int> all;
        for (int slot = kFirstSlot; slot <= kLastSlot; ++slot) all.push_back(Index(slot));
        return all;
    }
    std::vector<int> before;
};

struct Tour {
    const char* name;
    int type, revision;
    std::vector<std::string> orders = {};
};
struct EveryUnnumberedScreen : Unnumbered, testing::WithParamInterface<Tour> {};
}  // namespace

TEST_P(EveryUnnumberedScreen, ShowsNoWrongValueAsLive) {
    const Tour& tour = GetParam();
    ASSERT_NO_FATAL_FAILURE(Connect(tour.type, tour.revision, tour.orders));
    // Taken after connecting, so whatever connecting itself changes doesn't count against the
    // screens.
    const Snapshot settings = transmitter->snapshot();
    for (const int command : {ID_PROCESS_VARIABLES, ID_OUTPUT_LEVELS, ID_TOTALIZER_CONTROL, ID_API_TOTALIZER_CONTROL,
                              ID_ED_TOTALIZER_CONTROL, ID_API_PROCESS_VARIABLES, ID_ED_PROCESS_VARIABLES,
                              ID_DIAGNOSTIC_INFORMATION, ID_CORE_PROCESSOR_DIAGNOSTICS, ID_FINGER_PRINT, ID_PPI_SCREEN1,
                              ID_RUN_BATCHER, ID_BATCHER_INVENTORIES, ID_RUN_FILLER}) {
        // Models offer different screens, so a command that the menu disables is passed over and
        // doesn't fail.
        if (!Screen{app.GetMainFrame()}.menuEnabled(command)) continue;
        SCOPED_TRACE(command);
        Open(command);
        // An empty screen shows nothing wrong, so the check has to wait for answers. If 40
        // requests have been sent, it waits for 46, and each poll moves the clock on by 500 ms to
        // bring the scans sooner.
        const int scans = transmitter->traffic().requests + 6;
        EXPECT_TRUE(Wait([&] { return AdvanceClock(500), transmitter->traffic().requests >= scans; }));
        EXPECT_EQ(Wrong(), std::vector<int>());
        EXPECT_EQ(TakeMessages(), std::vector<CString>());
        See().shot((std::to_string(command) + tour.name).c_str());
        See().close();
        RunPending();
    }
    Open(ID_STATUS);
    QorPropertySheet& sheet = dynamic_cast<SheetView&>(*View()).GetSheet();
    // A property page gets its window when it is first activated, so every page is visited once
    // before the controls of any are examined.
    for (int page = 0; page < sheet.GetPageCount(); ++page) sheet.SetActivePage(page);
    const int scans = transmitter->traffic().requests + 4;
    EXPECT_TRUE(Wait([&] { return AdvanceClock(500), transmitter->traffic().requests >= scans; }));
    for (int page = 0; page < sheet.GetPageCount(); ++page) EXPECT_EQ(Wrong(*sheet.GetPage(page)), std::vector<int>());
    // Closing the views is what gives the slots back. The writes take a while, so the test waits
    // for them before it compares the settings.
    CloseAllViews();
    EXPECT_TRUE(Wait([&] { return Indexes() == before; })) << "each slot is given back";
    EXPECT_EQ(transmitter->ChangesSince(settings), SettingChanges());
}
// The name becomes the end of the test's name, where the framework accepts letters, digits and
// underscores, and also part of the screenshot's name.
INSTANTIATE_TEST_SUITE_P(Models, EveryUnnumberedScreen,
                         testing::Values(Tour{"Kavikc", 36, 50, {"set b00073 1"}}, Tour{"Tarn", 21, 37},
                                         Tour{"Fjorda", 52, 20, {"set b00073 1"}},
                                         Tour{"Pike", 65, 70, {"set b00072 1", "set wnc41251 251"}},
                                         Tour{"FjordFilling", 57, 20}),
                         [](const auto& tour) { return tour.param.name; });

// Events are bits of one register: kDiscreteEvents[n] has 0x0100 << n, so 0x0800 belongs to n = 3.
// The filler's states are whole numbers instead. Read as bits, 5 (4 + 1) and 6 (4 + 2) would both
// light the lamp of 4 as well, which the exact list of red lamps would reveal.
TEST_F(Unnumbered, AnEnhancedCoresEventsAndAFillersStateLightTheirOwnLamps) {
    using OutputLevelsDialog::kDiscreteEvents, OutputLevelsDialog::kDiscreteOutputs;
    ASSERT_NO_FATAL_FAILURE(Connect(DeviceType::FjordFilling, 20));
    ExpectLamps(ID_OUTPUT_LEVELS, {{"wbf30423", 0x0010, kDiscreteOutputs[0].light},
                                   {"wbf30424", 0x0100, kDiscreteEvents[0].light},
                                   {"wbf30424", 0x0200, kDiscreteEvents[1].light},
                                   {"wbf30424", 0x0400, kDiscreteEvents[2].light},
                                   {"wbf30424", 0x0800, kDiscreteEvents[3].light},
                                   {"wbf30424", 0x1000, kDiscreteEvents[4].light}});
    ExpectLamps(ID_RUN_FILLER, {{"wnc31256", 4, FillerDialog::PurgeDelay},
                                {"wnc31256", 5, FillerDialog::Purging},
                                {"wnc31256", 6, FillerDialog::Cleaning},
                                {"b10228", 1, FillerDialog::StartNotOkay}});
}

// The third output is at 0x0100 and not at 0x0040, where a plain shift from the first two would
// look for it.
TEST_F(Unnumbered, APikesOutputsLightTheirOwnLampsAndItsCoreShowsTheLinesTemperature) {
    using OutputLevelsDialog::kDiscreteOutputs;
    ASSERT_NO_FATAL_FAILURE(Connect(DeviceType::Pike, 70, {"set w31202 40"}));
    ExpectLamps(ID_OUTPUT_LEVELS, {{"wbf30423", 0x0010, kDiscreteOutputs[0].light},
                                   {"wbf30423", 0x0020, kDiscreteOutputs[1].light},
                                   {"wbf30423", 0x0100, kDiscreteOutputs[2].light}});
    transmitter->Set("sfp30251", 12.5);
    Open(ID_CORE_PROCESSOR_DIAGNOSTICS);
    EXPECT_TRUE(Shows(CoreDiagnosticsDialog::LineTemperature, 12.5));
}

// Follows one slot from the program to another master. The program has to move to a different slot
// and leave the lost one alone, both while it reads and when it closes.
TEST_F(Unnumbered, ASlotShowsATotalUntilAnotherMasterTakesIt) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 44, {"hold 2 12.5", "hold 4 99.5", "set w40755 251", "set w40760 3"}));
    EXPECT_TRUE(Shows(MassTotal, 12.5) && Shows(MassInventory, 99.5));
    EXPECT_EQ(See().text(MassTotalUnit), L"g");
    EXPECT_FALSE(See().shown(TemplateWithAdvice::NumberAdvice));
    EXPECT_EQ(Index(9), 3) << "it may be read by another master";

    // For a variable that no slot holds, find returns the end and the result is kLastSlot + 1,
    // which the assertion below catches.
    const auto slotOf = [&](int variable) {
        const std::vector<int> indexes = Indexes();
        return kFirstSlot + int(std::ranges::find(indexes, variable) - indexes.begin());
    };
    const int slot = slotOf(Variable::MassTotal);
    ASSERT_LE(slot, kLastSlot);
    transmitter->Set("w" + std::to_string(40751 + slot), Variable::Temperature);
    // The new total proves that the value is read afresh: 12.5 could be left over from the old
    // slot.
    transmitter->Hold(Variable::MassTotal, 13.5);
    EXPECT_TRUE(Shows(MassTotal, 13.5)) << "from another slot";
    EXPECT_EQ(Index(slot), Variable::Temperature);
    CloseAllViews();
    // The other master's index is now the rightful content, so it replaces the old one in what
    // this test and TearDown expect at the end.
    before[std::size_t(slot - kFirstSlot)] = Variable::Temperature;
    EXPECT_TRUE(Wait([&] { return Indexes() == before; }));
}

// Slot 2 (40753 = 40751 + 2) holds the mass total before the program starts, so the program can
// share it without writing. Having shared it mustn't make the slot look like one of the program's
// own, free for another variable.
TEST_F(Unnumbered, ASlotThatWasOnlySharedIsntFree) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 44, {"set w40753 2"}));
    CloseAllViews();
    const StandIn total{"", StandIn::Slot, {}, Variable::MassTotal}, zero{"", StandIn::Slot, {}, Variable::LiveZero};
    const QorGroupLock noStatusBetween;
    const auto take = [](const StandIn& wanted) { return VariableSlots::Take(std::array{&wanted}, true).value()[0]; };
    EXPECT_EQ(take(total)->number, kFirstSlot);
    // Taking this slot for the live zero would overwrite an index that someone else relies on.
    EXPECT_NE(take(zero)->number, kFirstSlot) << "where the plant's host reads the total";
}

TEST_F(Unnumbered, WithoutASlotTheAssumedRegistersValueDoesntLookLive) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 44));
    CloseAllViews();
    // Giving a slot back is a write too, so it has to be over before writes are refused.
    ASSERT_TRUE(Wait([&] { return Indexes() == before; }));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true});
    Open(ID_PROCESS_VARIABLES);
    // Reads still work, so the mass flow is live. The total must have some text before the next
    // check, or an empty control would pass it for the wrong reason.
    EXPECT_TRUE(Shows(MassFlow, 250) && Wait([&] { return !See().text(MassTotal).empty(); }));
    EXPECT_FALSE(IsLive(MassTotal));
    EXPECT_TRUE(See().shown(TemplateWithAdvice::NumberAdvice));
}

// In a silence the screen must open without asking for a slot, and must take one by itself once
// the transmitter answers again.
TEST_F(Unnumbered, NobodyWaitsForASlotInASilence) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 44));
    ASSERT_TRUE(Wait([&] { return IsLive(MassTotal); }));
    // True when no request was sent since the previous poll. With 40 requests sent, the first call
    // compares 0 with 40 and fails, and the next one succeeds if the count is still 40.
    const auto isQuiet = [this, seen = 0]() mutable {
        const int before = std::exchange(seen, transmitter->traffic().requests);
        return before == seen;
    };
    ASSERT_TRUE(Wait(isQuiet)) << "else the first status would keep the screen from closing";
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    // The list then starts with what closing and reopening the screen send, and no request in it
    // may begin at the first slot.
    transmitter->ForgetRequests();
    CloseAllViews();
    Open(ID_PROCESS_VARIABLES);
    for (const ReceivedRequest& r : transmitter->requests()) EXPECT_NE(r.first, 40751 + kFirstSlot);
    EXPECT_FALSE(IsLive(MassTotal));
    transmitter->Behave();
    transmitter->Hold(Variable::MassTotal, 13.5);
    EXPECT_TRUE(Shows(MassTotal, 13.5));
}

TEST_F(Unnumbered, ASlotIsGivenBackAtTheEndThoughTheTransmitterWasSilentAMomentAgo) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 44));
    ASSERT_TRUE(Wait([&] { return IsLive(MassTotal); }));
    ASSERT_NE(Indexes(), before);
    // Notes a loss although the transmitter answers. The slots are compared without a wait, so
    // they must be back by the time the disconnect command returns.
    CurrentGuard()->NoteLoss();
    Choose(ID_DISCONNECT);
    EXPECT_EQ(Indexes(), before);
}

TEST_F(Unnumbered, TheEndOfAConnectionWaitsInASilenceToGiveASlotBack) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 44));
    ASSERT_TRUE(Wait([&] { return IsLive(MassTotal); }));
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    restoreNoticeMs = 100;
    // Has to be set up before the command, which doesn't return while the notice stands. The
    // transmitter recovers inside the handler, so the slots are given back with the notice still
    // open.
    ExpectDialog([&](CWnd& notice) {
        Screen{notice}.shot("slots");
        EXPECT_NE(Indexes(), before);
        transmitter->Behave();
        EXPECT_TRUE(Wait([&] { return Indexes() == before; }));
    });
    Choose(ID_DISCONNECT);
    EXPECT_EQ(Indexes(), before);
}

TEST_F(Unnumbered, ASlotThatASilenceHasKeptIsGivenBackAfterTheNextConnection) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 44));
    ASSERT_TRUE(Wait([&] { return IsLive(MassTotal); }));
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    restoreNoticeMs = 100;
    ExpectDialog([](CWnd& notice) { Screen{notice}.click(IDCANCEL); });
    Choose(ID_DISCONNECT);
    // Cancelling leaves one message. It is taken here because TearDown accepts none.
    EXPECT_EQ(TakeMessages().size(), 1);
    transmitter->Behave();
    // Without this, a slot given back too early would let the rest pass and prove nothing about
    // the next connection.
    ASSERT_NE(Indexes(), before);
    Choose(ID_CONNECT);
    See().click(ConnectDialog::Connect);
    CloseAllViews();
    EXPECT_TRUE(Wait([&] { return Indexes() == before; }));
}

TEST_F(Unnumbered, AVariableOfEnhancedDensityWhoseSlotIsRefusedStaysEmptyUntilTheNextMode) {
    using EdProcessVarsDialog::RowOf;
    const int netMass = RowOf(Variable::EdNetMassFlow).value;
    ASSERT_NO_FATAL_FAILURE(Connect(36, 50, {"set w31202 40", "set b00073 1", "set w40759 3"}));
    // Just slot 8 (40759 - 40751) refuses its index. The standard volume flow still gets a slot
    // and shows 0.252, while the net mass flow goes without.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 40759});
    transmitter->Set("wnc40524_EnhancedDensityMode", 3);
    Open(ID_ED_PROCESS_VARIABLES);
    EXPECT_TRUE(Shows(RowOf(Variable::EdStandardVolumeFlow).value, 0.252));
    EXPECT_EQ(See().text(netMass), L"");
    EXPECT_FALSE(See().enabled(netMass));
    EXPECT_TRUE(See().shown(TemplateWithAdvice::NumberAdvice));
    transmitter->Behave();
    // A working transmitter isn't enough here: the change from mode 3 to 4 is what makes the
    // screen try again.
    transmitter->Set("wnc40524_EnhancedDensityMode", 4);
    EXPECT_TRUE(Shows(netMass, 50));
    EXPECT_FALSE(See().shown(TemplateWithAdvice::NumberAdvice));
}

TEST_F(Unnumbered, AnEnhancedCoresDensityIsReadWhereItPublishesIt) {
    ASSERT_NO_FATAL_FAILURE(Connect(52, 20, {"set b00073 1", "set wnc40524 3"}));
    CloseAllViews();
    ASSERT_TRUE(Wait([&] { return Indexes() == before; }));
    // Drops the writes that gave the earlier screen's slots back, so an empty list of writes at
    // the end means that the net mass flow needed no slot.
    transmitter->ForgetRequests();
    Open(ID_ED_TOTALIZER_CONTROL);
    EXPECT_TRUE(Shows(TotalizerDialog::kNetMass.flow.value, 50));
    EXPECT_TRUE(transmitter->writes().empty());
}

// The transmitter chooses the variable of this row, and the screen has to follow. A new name
// beside the old variable's number would be a wrong value that looks live.
TEST_F(Unnumbered, AVariableWhoseSlotWasRefusedStaysEmptyUntilAnotherIsChosen) {
    const PpiVarsDialog::Row& row = PpiVarsDialog::kRows[0][0];
    ASSERT_NO_FATAL_FAILURE(Connect(65, 70, {"set w31202 40", "set b00073 1", "set wnc41117 0"}));
    Open(ID_PPI_SCREEN1);
    HurryView();
    ASSERT_TRUE(Shows(row.value, 250));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true});
    transmitter->Set("wnc41117_DisplayProcessVariable1", Variable::EdDensityAtReference);
    // The name shows that the screen has noticed the change. Before that, the row would rightly
    // still show 250.
    ASSERT_TRUE(Wait([&] { return See().text(row.name) == L"ED: Density At Reference"; }));
    EXPECT_EQ(See().text(row.value), L"");
    EXPECT_TRUE(Wait([&] { return See().shown(TemplateWithAdvice::NumberAdvice); }));
    // Writes are still refused, so the mass flow comes back without needing a slot.
    transmitter->Set("wnc41117_DisplayProcessVariable1", Variable::MassFlow);
    EXPECT_TRUE(Shows(row.value, 250));
    EXPECT_FALSE(See().shown(TemplateWithAdvice::NumberAdvice));
}
