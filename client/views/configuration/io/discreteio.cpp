// The tab "Discrete Input/Output": what the discrete outputs tell, and what the input does.
#include "client/views/configuration/io/discreteio.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/io/codes.h"

namespace {
using namespace DiscreteIODialog;
const ClientText IDS_CONFIG_DISCRETE_IO(10031, L"Configuration - Discrete Input/Output");

constexpr Line kFirst[] = {
    Row({1586, L"DO1 Assignment"}, codes(Assignment1, L"DiscreteOutput1AssignmentCode")),
    Row({1593, L"DO1 Polarity"}, codes(Polarity1, L"DOPolarityType")),
    Row({2420, L"DO1 Fault Action"}, codes(Fault1, L"DOFaultCode")),
};
// clang-format off
constexpr Line kFirstTwo[] = {
    Box(Box1, L"Discrete Output 1"), Use(kFirst), EndBox(),
    Box(Box2, L"Discrete Output 2"),
    Row({1588, L"DO2 Assignment"}, codes(Assignment2, L"DiscreteOutput2AssignmentCode")),
    Row({1595, L"DO2 Polarity"}, codes(Polarity2, L"DOPolarityType")),
    Row({2422, L"DO2 Fault Action"}, codes(Fault2, L"DOFaultCode")),
    EndBox(),
};
constexpr Line kChannels[] = {
    Box(OutputsBox, L"Discrete Output "), Use(kFirstTwo), EndBox(),
    Column(),
    Box(InputBox, L"Discrete Input"),
    Row({1591, L"DI Assignment"}, codes(InputAssignment, L"DiscreteInputAssignmentCode")),
    EndBox(),
    kPageButtons,
};
constexpr Line kPike[] = {
    Use(kFirstTwo),
    Box(Box3, L"Discrete Output 3"),
    Row({1597, L"DO3 Assignment"}, codes(Assignment3, L"DiscreteOutput3AssignmentCode")),
    Row({1601, L"DO3 Polarity"}, codes(Polarity3, L"DOPolarityType")),
    Row({2424, L"DO3 Fault Action"}, codes(Fault3, L"DOFaultCode")),
    EndBox(),
    kPageButtons,
};
// clang-format on
constexpr Line kFjorda[] = {Box(OutputsBox, L"Discrete Output "), Use(kFirst), EndBox(), kPageButtons};
constexpr const wchar_t* kCaption = L"Discrete Input/Output";
constexpr DialogTemplate kChannelsDialog{202, kCaption, kChannels}, kPikeDialog{277, kCaption, kPike},
    kFjordaDialog{312, kCaption, kFjorda};
}  // namespace

struct ConfigDiscreteIO : PageOf<ConfigDiscreteIOGroup> {
    ConfigDiscreteIO() : PageOf(kChannelsDialog, IDS_CONFIG_DISCRETE_IO) {}
    void UpdateControls() override {
        const bool hasFirst = group().GetChannelBAssignment() == ChannelType::DiscreteOutput,
                   hasSecond = group().GetChannelCAssignment() == ChannelType::DiscreteOutput,
                   hasInput = group().GetChannelCAssignment() == ChannelType::DiscreteInput;
        EnableIf(hasFirst, RowsOf({Box1, Assignment1, Polarity1, Fault1}));
        EnableIf(hasSecond, RowsOf({Box2, Assignment2, Polarity2, Fault2}));
        EnableIf(hasFirst || hasSecond, {OutputsBox});
        EnableIf(hasInput, RowsOf({InputBox, InputAssignment}));
        for (const int id : {Polarity1, Polarity2}) EnableIf(HasItem(id), RowsOf({id}));
        for (const int id : {Fault1, Fault2}) ShowIf(HasItem(id), RowsOf({id}));
        ShowIf(HasItem(InputAssignment), RowsOf({InputBox, InputAssignment}));
    }
};

struct ConfigDiscreteIOPike : PageOf<ConfigDiscreteIOPikeGroup> {
    ConfigDiscreteIOPike() : PageOf(kPikeDialog, IDS_CONFIG_DISCRETE_IO) {}
    void UpdateControls() override {
        for (const int id : {Polarity1, Polarity2, Polarity3, Fault1, Fault2, Fault3})
            ShowIf(HasItem(id), RowsOf({id}));
    }
};

struct ConfigDiscreteIOFjorda : PageOf<ConfigDiscreteIOFjordaGroup> {
    ConfigDiscreteIOFjorda() : PageOf(kFjordaDialog, IDS_CONFIG_DISCRETE_IO) {}
    void UpdateControls() override {
        EnableIf(group().GetChannelBAssignment() == ChannelType::DiscreteOutput,
                 RowsOf({OutputsBox, Assignment1, Polarity1, Fault1}));
    }
};

static const OfferScreen<ConfigDiscreteIO> kOffer("ConfigDiscreteIO");
static const OfferScreen<ConfigDiscreteIOPike> kOfferPike("ConfigDiscreteIOPike");
static const OfferScreen<ConfigDiscreteIOFjorda> kOfferFjorda("ConfigDiscreteIOFjorda");
