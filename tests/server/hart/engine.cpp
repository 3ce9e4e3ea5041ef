/*
 * Drives server items against a simulated transmitter and checks both what a client gets and how
 * many requests that cost, as the difference of traffic().requests before and after. Most tests
 * start with Connect and then go through Write, Read and ValueOf; per-item results land in the
 * fixture's errors and states, where the next call replaces them. Misbehave makes the transmitter
 * refuse, delay or swallow replies. replyTime is static: tests cut it down where silence is
 * expected and raise it again before they need a real answer.
 */
#include "tests/server/hart/loopgate.h"
#include "platform/com/recentanswers.h"
#include "server/hart/tag.h"
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;
using testing::Each;
using testing::ElementsAre;

namespace {
// A response code from the transmitter is put into the second byte: code 7 makes kGood | 0x700,
// which is 0x00048700. The two differ in bit 30 alone and leave the top bit clear, so SUCCEEDED
// holds for both, and a test has to compare the exact value.
constexpr HRESULT kGood = 0x00048000, kNothing = 0x40048000;
constexpr WORD kStatusOnly = 0x50, kNotSent = 0x58;

const wchar_t *const kTag = L"Universal.C013_ReadTagDescriptorDate.strTag_Pck8",
                     *const kDescriptor = L"Universal.C013_ReadTagDescriptorDate.strDescriptor_Pck16",
                     *const kDamping = L"Common.C034_WritePVDampingValue.sfpPVDampingValue",
                     *const kUnits = L"Common.C035_WritePVRangeValues.byPVRngValUnitsCode",
                     *const kUpper = L"Common.C035_WritePVRangeValues.sfpPVUpperRangeValue",
                     *const kLower = L"Common.C035_WritePVRangeValues.sfpPVLowerRangeValue",
                     *const kNewAddress = L"Universal.C006_WritePollingAddress_Hart6.byPollingAddress",
                     *const kLoopCurrent = L"Universal.C006_WritePollingAddress_Hart6.byEnableLoopCurrentMode",
                     *const kPollAddress = L"Control.SC257_DevicePolling.strPollAddress_Str15",
                     *const kPollTag = L"Control.SC257_DevicePolling.strTag_Str8";
}  // namespace

TEST_F(LoopgateTest, FindsATransmitterByAddressAndByTag) {
    EXPECT_EQ(Items({kPollAddress})[0].tag->GetCache().quality, OPC_QUALITY_BAD) << "not read yet";
    Connect();
    EXPECT_EQ(ValueOf(kPollAddress), VARIANT(L"003:FT-101  ,36"));
    EXPECT_EQ(ValueOf(kTag), VARIANT(L"FT-101  "));

    // The tag is written without its padding and still matches the eight characters "FT-101  ".
    // After a search by tag the poll item shows 000 where the search by address showed 003.
    EXPECT_EQ(Write({kPollTag}, {L"FT-101"}), S_OK);
    EXPECT_EQ(ValueOf(kPollAddress), VARIANT(L"000:FT-101  ,36"));
    EXPECT_EQ(ValueOf(kTag), VARIANT(L"FT-101  "));

    // Only a plain number in range is an address: 16 and -1 lie outside it and 3x has something
    // left over. A refused text leaves the last result as it was, which the line after the loop
    // checks.
    for (const wchar_t* noAddress : {L"FT-101", L"16", L"-1", L"3x", L""})
        EXPECT_EQ(Write({kPollAddress}, {noAddress}), S_FALSE) << ToUtf8(noAddress);
    EXPECT_EQ(ValueOf(kPollAddress), VARIANT(L"000:FT-101  ,36"));
}

TEST_F(LoopgateTest, KnowsWhereAReplyRepeatsItsRequest) {
    const auto places = [&](const wchar_t* command) {
        std::string text;
        const auto* node = configuration.GetAddressSpace()->FindBranch(L"COM1.Common." + CString(command));
        // Each entry is the offset in the request, a sign and the offset in the reply; "~" marks a
        // float. So "1=6" means that byte 1 of the request comes back as byte 6 of the reply.
        for (const auto& f : dynamic_cast<const CLoopgateCommand&>(*node).GetReplyMarks().repeated)
            text += std::to_string(f.inRequest) + (f.isFloat ? "~" : "=") + std::to_string(f.inReply) + " ";
        return text;
    };
    // Each variable takes 6 bytes in this reply, so the four codes come back at 0, 6, 12 and 18.
    // In C035 below, the floats stand at 1 and 5 because each takes four bytes.
    EXPECT_EQ(places(L"C033_ReadTransmitterVars"), "0=0 1=6 2=12 3=18 ");
    EXPECT_EQ(places(L"C054_ReadTransmitterVarInfo"), "0=0 ");
    EXPECT_EQ(places(L"C035_WritePVRangeValues"), "0=0 1~1 5~5 ");
}

TEST_F(LoopgateTest, ServesEveryFieldThatATransmitterHas) {
    Connect();
    for (const wchar_t* branch : {L"Universal", L"Common", L"Specific_KavikC"})
        for (const auto& child :
             configuration.GetAddressSpace()->FindBranch(L"COM1." + CString(branch))->GetChildren()) {
            const auto& command = dynamic_cast<const CLoopgateCommand&>(*child);
            if (!command.GetScan()) continue;
            std::vector<CString> readable, writeable;
            for (const auto& leaf : command.GetChildren()) {
                const auto& item = dynamic_cast<const CLoopgateDataItem&>(*leaf);
                // The first five characters are "COM1.", which the fixture's Read and Write expect
                // to be left out. A field with both rights goes into both lists.
                if (item.GetAccessRights() & OPC_READABLE) readable.push_back(item.GetItemID().substr(5));
                if (item.GetAccessRights() & OPC_WRITEABLE) writeable.push_back(item.GetItemID().substr(5));
            }
            SCOPED_TRACE(ToUtf8(command.GetName()));
            if (!writeable.empty()) {  // what the command shall tell about
                // All writeable fields go in one call, since a request is sent only when it is
                // complete. The value 1 is one that each of these fields accepts.
                EXPECT_EQ(Write(writeable, std::vector<VARIANT>(writeable.size(), 1)), S_OK);
                EXPECT_THAT(errors, Each(kGood));
            }
            EXPECT_EQ(Read(readable), S_OK);
            EXPECT_THAT(errors, Each(kGood));
            EXPECT_THAT(states, Each(testing::Field(&OPCITEMSTATE::wQuality, OPC_QUALITY_GOOD)));
        }
}

TEST_F(LoopgateTest, FieldsOfACommandTravelTogether) {
    Connect();
    // One read ahead of the count, so that requests only a first read may need don't show up in
    // the difference.
    ValueOf(kTag);
    const int before = transmitter.traffic().requests;
    // Three items, one of them twice, belong to one command and so cost a single request.
    EXPECT_EQ(Read({kTag, kDescriptor, kTag}), S_OK);
    EXPECT_EQ(states[0].vDataValue, states[2].vDataValue);
    EXPECT_EQ(transmitter.traffic().requests, before + 1);

    EXPECT_EQ(
        Read({L"Common.C033_ReadTransmitterVars.sfpDataValue0", L"Common.C033T1_ReadTransmitterVars.sfpDataValue0"}),
        E_FAIL);  // one command, two forms
    EXPECT_EQ(ReadDevice(scanner,
                         Items({L"Common.C033_ReadTransmitterVars.sfpDataValue0", kTag,
                                L"Common.C033T1_ReadTransmitterVars.sfpDataValue0"}),
                         states, errors),
              S_OK);  // other clients may have both in one group
    // Results keep the order of the items, although the tag stands between two forms of another
    // command.
    EXPECT_EQ(states.at(1).vDataValue, VARIANT(L"FT-101  "));
}

TEST_F(LoopgateTest, TheReplyToARequestServesOneReadUnlessSomethingCameBetween) {
    const wchar_t* const kAsked = L"Common.C033T1_ReadTransmitterVars.byVarCode0";
    const auto exchangesOfRead = [&](int variable) {
        const int before = transmitter.traffic().requests;
        EXPECT_EQ(ValueOf(kAsked).lVal, variable);
        return transmitter.traffic().requests - before;
    };
    Connect();
    // Writing this field sends the request at once, and its reply is kept for the next read. The
    // second write replaces the first, so the read gets 3 without an exchange; the read after that
    // has to ask again.
    Write({kAsked}, {1});
    Write({kAsked}, {3});
    EXPECT_EQ(exchangesOfRead(3), 0);
    EXPECT_EQ(exchangesOfRead(3), 1) << "it is used once";

    Write({kAsked}, {1});
    Write({kDamping}, {2.5f});
    EXPECT_EQ(exchangesOfRead(1), 1) << "a setting has changed";

    Write({kAsked}, {1});
    // The request for 3 is refused, so the kept reply is one for variable 1. Handing that out
    // would give a wrong value, and the read must ask itself.
    transmitter.Misbehave({.kind = Misbehaviour::Code, .code = 16, .times = 1});
    Write({kAsked}, {3});
    EXPECT_EQ(exchangesOfRead(3), 1) << "the last request has failed";
}

TEST_F(LoopgateTest, OneAnswerServesAllWhoWaitUnlessItsRequestWentOutBeforeAWrite) {
    using Query = CLoopgateCommandQuery;
    Connect();
    const auto tag = Items({kTag})[0].tag;
    auto& command = const_cast<CLoopgateCommand&>(dynamic_cast<const CLoopgateTag&>(*tag).GetCommand());
    const auto exchanges = [&](Query::Clock::time_point waitsSince) {
        const int before = transmitter.traffic().requests;
        const CLoopgateDevice& device = *command.GetDevice();
        Query query(command, false);
        // The query is run directly because it takes the time since which its caller has been
        // waiting; the item calls used elsewhere have no such argument.
        query.Execute(scanner.FindDeviceState(device).get(), scanner.FindSerialIO(*device.GetPort()).get(), {},
                      waitsSince);
        EXPECT_EQ(query.GetStatusCode(), kGood);
        return transmitter.traffic().requests - before;
    };
    // Taken before the first exchange, so the answer to that exchange is newer and serves the
    // second caller for nothing. A caller who starts waiting now finds the same answer too old.
    // After the damping write even the earlier caller has to ask, as the answer's request went out
    // before the change.
    const auto earlier = Query::Clock::now();
    EXPECT_EQ(exchanges(earlier), 1);
    EXPECT_EQ(exchanges(earlier), 0);
    EXPECT_EQ(exchanges(Query::Clock::now()), 1) << "it asked later";
    Write({kDamping}, {2.5f});
    EXPECT_EQ(exchanges(earlier), 1);
}

TEST_F(LoopgateTest, NothingIsAskedTwiceForOneThingUnlessSomethingWasWritten) {
    const wchar_t* const kAsked = L"Common.C033T1_ReadTransmitterVars.byVarCode0";
    const auto exchanges = [&](int variable) {
        const int before = transmitter.traffic().requests;
        Write({kAsked}, {variable});
        EXPECT_EQ(ValueOf(kAsked).lVal, variable);
        return transmitter.traffic().requests - before;
    };
    Connect();
    exchanges(1);
    // Answers count from the point where this object is made: variable 1 was asked just above, and
    // asking again still costs a request. From then on the replies for 1 and 3 are kept side by
    // side, and going back to either costs nothing until a setting is written.
    const AnswersSince begun;
    EXPECT_EQ(exchanges(1), 1) << "it was asked before";
    EXPECT_EQ(exchanges(3), 1);
    EXPECT_EQ(exchanges(1), 0);
    EXPECT_EQ(exchanges(3), 0);
    Write({kDamping}, {2.5f});
    EXPECT_EQ(exchanges(1), 1);
}

TEST_F(LoopgateTest, AnAnswerWaitsForItsReaderWhileTheStatusIsRead) {
    const wchar_t* const kAsked = L"Common.C033T1_ReadTransmitterVars.byVarCode0";
    const auto exchanges = [&](auto slowlyBetween) {
        const int before = transmitter.traffic().requests;
        Write({kAsked}, {1});
        // The delay hits the next request, which is the one slowlyBetween sends, so the kept
        // answer is over a second old when it is read.
        transmitter.Misbehave({.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(1100), .times = 1});
        slowlyBetween();
        EXPECT_EQ(ValueOf(kAsked).lVal, 1);
        return transmitter.traffic().requests - before;
    };
    Connect();
    // Two requests: the question and the status read, with none for the value. With a damping
    // write in between there are three, because the value has to be asked for again.
    EXPECT_EQ(exchanges([&] { Read({L"Common.C048_ReadAddlTransmitterStatus.byStatus00"}); }), 2);
    EXPECT_EQ(exchanges([&] { Write({kDamping}, {2.5f}); }), 3) << "it is older than the write";
}

TEST_F(LoopgateTest, AWriteCountsWhenTheTransmitterHasConfirmedIt) {
    Connect();
    EXPECT_EQ(Write({kDamping}, {2.5f}), S_OK);
    EXPECT_THAT(errors, ElementsAre(kGood));
    EXPECT_EQ(transmitter.Number("sfpPVDampingValue"), 2.5);

    // The transmitter answers but refuses, so its code 7 shows in the result. Silence further down
    // has no code to show and gives plain kNothing.
    transmitter.Misbehave({.kind = Misbehaviour::Code, .code = 7});
    Write({kDamping}, {3.5f});
    EXPECT_THAT(errors, ElementsAre(kGood | 0x700));
    CLoopgateSerialIO::replyTime = 100;
    transmitter.Misbehave({.kind = Misbehaviour::Silence});
    Write({kDamping}, {3.5f});
    EXPECT_THAT(errors, ElementsAre(kNothing));
}

TEST_F(LoopgateTest, ARequestIsSentWholeOrNotAtAll) {
    Connect();
    ValueOf(kTag);
    const int before = transmitter.traffic().requests;
    // One bad value stops the whole request: its own item says why, and the others get E_FAIL
    // though nothing is wrong with them. In the next call 300 is too large for a byte.
    EXPECT_EQ(Write({kUnits, kUpper, kLower}, {75, 10.0f, L"low"}), S_FALSE);
    EXPECT_THAT(errors, ElementsAre(E_FAIL, E_FAIL, DISP_E_TYPEMISMATCH));
    EXPECT_EQ(Write({kUnits, kUpper, kLower}, {300, 10.0f, 1.0f}), S_FALSE);
    EXPECT_THAT(errors, ElementsAre(OPC_E_RANGE, E_FAIL, E_FAIL));
    // The upper value is still open, as the two refused calls left nothing behind. These two are
    // accepted but wait, hence kNothing and no request.
    Write({kUnits, kLower}, {75, 1.0f});  // what couldn't be placed doesn't complete them
    EXPECT_THAT(errors, Each(kNothing));
    EXPECT_EQ(transmitter.traffic().requests, before);

    EXPECT_EQ(Write({kUnits, kUpper, kLower}, {75, 10.0f, 1.0f}), S_OK);
    // Once the three are confirmed one field is enough: the lower value goes out again as 1.
    EXPECT_EQ(Write({kUpper}, {11.0f}), S_OK);  // the others as before
    EXPECT_THAT(errors, ElementsAre(kGood));
    EXPECT_EQ(transmitter.Number("sfpPVUpperRangeValue"), 11);
    EXPECT_EQ(transmitter.Number("sfpPVLowerRangeValue"), 1);
}

TEST_F(LoopgateTest, FieldsMayComeOneCallAtATime) {
    Connect();
    const auto oneByOne = [&](float upper) {
        // Two fields are only collected and give kNothing; the third completes the request, and
        // its result is the transmitter's answer.
        Write({kUnits}, {75});
        EXPECT_THAT(errors, ElementsAre(kNothing));
        Write({kUpper}, {upper});
        EXPECT_THAT(errors, ElementsAre(kNothing));
        Write({kLower}, {1.0f});
        return errors.at(0);
    };
    transmitter.Misbehave({.kind = Misbehaviour::Code, .code = 7, .command = 35, .times = 1});
    EXPECT_EQ(oneByOne(98), kGood | 0x700);
    // Had the refused round left its fields behind, the first write of this round would already
    // complete a request and not give kNothing.
    EXPECT_EQ(oneByOne(10), kGood);  // nothing was left of the refused one
    EXPECT_EQ(transmitter.Number("sfpPVUpperRangeValue"), 10);
}

TEST_F(LoopgateTest, AValueThatWasNotConfirmedIsNotSentAgain) {
    Connect();
    // Confirms a full set first, so that later writes of one field have values to fill in the
    // others from.
    EXPECT_EQ(Write({kUnits, kUpper, kLower}, {75, 10.0f, 1.0f}), S_OK);
    transmitter.Misbehave({.kind = Misbehaviour::Code, .code = 7});
    Write({kUpper}, {98.0f});
    EXPECT_THAT(errors, ElementsAre(kGood | 0x700));
    transmitter.Misbehave({.kind = Misbehaviour::Silence});
    CLoopgateSerialIO::replyTime = 100;
    Write({kUpper}, {99.0f});
    EXPECT_THAT(errors, ElementsAre(kNothing));
    CLoopgateSerialIO::replyTime = 10000;
    transmitter.Behave();
    // This request carries the upper value too. It must be the confirmed 10, not the refused 98 or
    // the unanswered 99.
    Write({kLower}, {2.0f});
    EXPECT_THAT(errors, ElementsAre(kGood));
    EXPECT_EQ(transmitter.Number("sfpPVUpperRangeValue"), 10);
    EXPECT_EQ(transmitter.Number("sfpPVLowerRangeValue"), 2);
}

TEST_F(LoopgateTest, AReadAsksForWhatWasWantedLast) {
    Connect();
    const wchar_t* variable = L"Common.C033T1_ReadTransmitterVars.byVarCode0";
    EXPECT_EQ(Write({variable}, {1}), S_OK);
    // The first request for 3 goes unanswered, and the reply before it was for variable 1. The
    // read at the end must bring 3 all the same.
    CLoopgateSerialIO::replyTime = 100;
    transmitter.Misbehave({.kind = Misbehaviour::Silence, .times = 1});
    Write({variable}, {3});  // variable 1 must not pass for it
    CLoopgateSerialIO::replyTime = 10000;
    EXPECT_EQ(ValueOf(variable), VARIANT(std::int16_t(3)));
}

TEST_F(LoopgateTest, QualitySaysWhatBecameOfARead) {
    Connect();
    const auto read = [&](Misbehaviour misbehaviour, const wchar_t* item = kTag) {
        transmitter.Misbehave(misbehaviour);
        Read({item});
        return std::tuple(states[0].wQuality, errors[0], states[0].vDataValue);
    };
    using M = Misbehaviour;
    EXPECT_EQ(read({}), std::tuple(OPC_QUALITY_GOOD, kGood, VARIANT(L"FT-101  ")));
    // A refusal comes without data, so the value is only a placeholder of the item's type, here
    // the text "0", and the quality says that just the status is real.
    EXPECT_EQ(read({.kind = M::Code, .code = 5}), std::tuple(kStatusOnly, kGood | 0x500, VARIANT(L"0")));
    // With the top bit set the code is a communication error: the bit is dropped, 0x82 leaves 2,
    // and the base becomes kNothing.
    EXPECT_EQ(read({.kind = M::Code, .code = 0x82}), std::tuple(kStatusOnly, kNothing | 0x200, VARIANT(L"0")));
    // No variable was chosen for this command, so there is no complete request to send, and a
    // healthy transmitter doesn't help.
    EXPECT_EQ(read({}, L"Common.C033_ReadTransmitterVars.sfpDataValue0"),
              std::tuple(kNotSent, kNothing, VARIANT(0.0f)));
    CLoopgateSerialIO::replyTime = 100;
    // A damaged reply counts as none, so the read has to run out of time; hence the short
    // replyTime.
    EXPECT_EQ(read({.kind = M::ChangedByte}), std::tuple(OPC_QUALITY_BAD, kNothing, VARIANT()));
}

TEST_F(LoopgateTest, ASilentTransmitterIsLeftAlone) {
    Connect();
    ValueOf(kTag);
    CLoopgateSerialIO::replyTime = 100;
    transmitter.Misbehave({.kind = Misbehaviour::Silence});
    // Three failed reads are the limit. Up to then the quality is BAD, as the line was tried;
    // after that it is COMM_FAILURE, and no request goes out.
    for (int i = 0; i < 3; ++i) {
        Read({kTag});
        EXPECT_EQ(states[0].wQuality, OPC_QUALITY_BAD);
    }
    const int before = transmitter.traffic().requests;
    Read({kTag});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_COMM_FAILURE);
    const wchar_t* const kInAnotherBranch = L"Common.C050_ReadDynVarAssignments.byPVCode";
    Read({kInAnotherBranch});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_COMM_FAILURE) << "it is the same transmitter";
    EXPECT_EQ(transmitter.traffic().requests, before);

    transmitter.Behave();
    CLoopgateSerialIO::replyTime = 10000;
    // Writing the address ends the pause, even with the same address as before. The write itself
    // sends nothing; the next read does.
    Write({L"Control.SC257_DevicePolling.byShortAddress"}, {3});
    EXPECT_EQ(transmitter.traffic().requests, before);
    EXPECT_EQ(ValueOf(kInAnotherBranch), VARIANT(std::int16_t(0))) << "asked at once";
    EXPECT_EQ(ValueOf(kTag), VARIANT(L"FT-101  "));
}

TEST_F(LoopgateTest, WhoIsTooBusyToSayWhoItIsIsNotSilent) {
    // Sets rate and address by hand in place of Connect, so that the first read still has to find
    // out who is there.
    Write({L"Control.SC256_SerialPort.dwBaudRate", L"Control.SC257_DevicePolling.byShortAddress"}, {38400, 3});
    transmitter.Misbehave({.kind = Misbehaviour::Busy});
    for (int i = 0; i < 4; ++i) {  // a silent one would be left alone by then
        Read({kTag});
        // A busy reply is still a reply: its code goes into the second byte, and the count towards
        // being left alone doesn't grow.
        EXPECT_EQ(errors[0], kAnswered | kBusy << 8);
    }
    transmitter.Behave();
    EXPECT_EQ(ValueOf(kTag), VARIANT(L"FT-101  "));
}

TEST_F(LoopgateTest, AnotherTransmitterTakesThePlaceOfTheFirst) {
    Connect();
    // Leaves one confirmed and one read value behind, so that there is something of the first
    // transmitter to forget.
    Write({kDamping}, {2.5f});
    ValueOf(kTag);
    Transmitter second({.pollingAddress = 5, .tag = "FT-202", .deviceId = 0x654321});
    SetPortFile(L"COM2", second.port());
    EXPECT_EQ(Write({L"Control.SC256_SerialPort.strFileName_Str4"}, {L"COM2"}), S_OK);
    Connect(5);
    EXPECT_EQ(ValueOf(kTag), VARIANT(L"FT-202  "));
    EXPECT_EQ(ValueOf(kDamping), VARIANT());  // that was the other one's
}

TEST_F(LoopgateTest, AWriteThatWaitedGoesToNoOtherTransmitter) {
    Connect();
    ValueOf(kTag);
    CLoopgateWriteOperation write(scanner);
    const auto items = Items({kDamping});
    // The plan is made while the first transmitter is connected and runs only after the second has
    // taken its place.
    ASSERT_EQ(write.SetUp(items), S_OK);
    const CLoopgateCommand& command = static_cast<CLoopgateTag&>(*items[0].tag).GetCommand();
    CLoopgateCommandQuery& query = *write.GetPlan().FindQuery(command);
    // These bytes are 2.5 as a big-endian IEEE float, 0x40200000, the value that the second
    // transmitter must not receive.
    EXPECT_EQ(query.SetValueBytes(*command.GetRequestFields().begin()->second, Bytes{0x40, 0x20, 0, 0}), S_OK);

    Transmitter second({.pollingAddress = 5, .deviceId = 0x654321});
    SetPortFile(L"COM2", second.port());
    Write({L"Control.SC256_SerialPort.strFileName_Str4"}, {L"COM2"});
    Connect(5);
    write.GetPlan().ExecutePorts(scanner, {}, {});
    // The query finds that its transmitter is gone and ends without sending.
    EXPECT_EQ(query.GetStatusCode(), kNothing);
    EXPECT_NE(second.Number("sfpPVDampingValue"), 2.5);
}

TEST_F(LoopgateTest, WhatWasConfirmedCanBeRead) {
    Connect();
    // Nothing has been confirmed yet, so there is nothing to read. Later the confirmed 7 is served
    // from memory.
    EXPECT_EQ(Read({kNewAddress}), S_FALSE);
    Write({kNewAddress, kLoopCurrent}, {7, 1});
    const int before = transmitter.traffic().requests;
    EXPECT_EQ(ValueOf(kNewAddress), VARIANT(std::int16_t(7)));
    EXPECT_EQ(transmitter.traffic().requests, before);  // reading it must not write it again
    // The busy reply leaves open whether 8 was taken, so the earlier 7 must go as well.
    transmitter.Misbehave({.kind = Misbehaviour::Busy, .command = 6});
    Write({kNewAddress, kLoopCurrent}, {8, 1});
    EXPECT_EQ(ValueOf(kNewAddress), VARIANT()) << "who knows what holds now";
}

TEST_F(LoopgateTest, APortThatWasGivenUpIsFree) {
    Connect();
    ValueOf(kTag);
    transmitter.Misbehave({.kind = Misbehaviour::Silence});
    const int before = transmitter.traffic().requests;
    // Holds the port in a read that gets no answer. The loop below waits until the request is
    // really out, or the port might be given up before anyone used it.
    std::jthread reading([&] { ValueOf(kTag); });
    while (transmitter.traffic().requests == before) std::this_thread::sleep_for(1ms);
    const auto start = std::chrono::steady_clock::now();
    const auto givingUp = scanner.CreateWriteOperation();
    // A vector of its own, because the reading thread may be filling the fixture's results at the
    // same time.
    std::vector<HRESULT> results;
    givingUp->SetUp(Items({L"Control.SC256_SerialPort.strFileName_Str4"}));
    // An empty name gives the port up. That another CSerialPort can then open COM1 proves it,
    // since an open line is exclusive.
    EXPECT_EQ(givingUp->Write(std::vector<VARIANT>{L""}, results), S_OK);
    CSerialPort other;
    EXPECT_EQ(other.Open(L"COM1"), S_OK);
    EXPECT_LT(std::chrono::steady_clock::now() - start, 8s) << "it waited for the transmitter";
}

TEST_F(LoopgateTest, AQuestionCanBeEndedButNoChange) {
    Connect();
    ValueOf(kTag);
    transmitter.Misbehave({.kind = Misbehaviour::Silence});
    const int before = transmitter.traffic().requests;
    const auto start = std::chrono::steady_clock::now();
    std::stop_source end;
    // The stop is asked for only after the request went out, so it ends a wait for a reply and not
    // a call that never began.
    std::jthread leaving([&] {
        while (transmitter.traffic().requests == before) std::this_thread::sleep_for(1ms);
        end.request_stop();
    });
    const std::vector<VARIANT> variable{3}, damping{2.5f};
    const auto question = Items({L"Common.C054_ReadTransmitterVarInfo.byVarCode"});
    // Writing a variable code only asks something, so it may be abandoned with E_ABORT.
    EXPECT_EQ(WriteDevice(scanner, question, variable, errors, end.get_token()), E_ABORT);
    EXPECT_LT(std::chrono::steady_clock::now() - start, 8s) << "it waited for the transmitter";
    transmitter.Behave();
    // The token is already stopped here, yet the write runs to its end: a change has to be
    // confirmed or refused, not left open.
    EXPECT_EQ(WriteDevice(scanner, Items({kDamping}), damping, errors, end.get_token()), S_OK);
    EXPECT_EQ(transmitter.Number("sfpPVDampingValue"), 2.5);
}

TEST_F(LoopgateTest, WhoHasJustAnsweredIsAskedAgainUntilHeIsSilent) {
    Connect();
    CLoopgateSerialIO::replyTime = 500;
    const CString flow = L"Universal.C003_ReadDynVarsAndPVCurrent.sfpPVDataValue";
    // One lost reply is hidden from the client, because the request is repeated within the same
    // read.
    transmitter.Misbehave({.kind = Misbehaviour::Silence, .times = 1});
    Read({flow});
    EXPECT_EQ(states.at(0).wQuality, OPC_QUALITY_GOOD);
    transmitter.Misbehave({.kind = Misbehaviour::Silence});
    // Clears the list so that it counts from here; the loop gives running totals. The first silent
    // read sends three requests, and the next, no longer following an answer, adds just one.
    transmitter.ForgetRequests();
    for (const unsigned asked : {3, 4}) {
        Read({flow});
        EXPECT_EQ(transmitter.requests().size(), asked);
    }
}

struct PacedTest : LoopgateTest {
    PacedTest() : LoopgateTest({.pollingAddress = 3, .paced = true, .moving = false}) {}
};
TEST_F(PacedTest, NobodyTalksIntoTheReplyToAReadThatWasGivenUp) {
    Connect();
    CLoopgateSerialIO::replyTime = 1000;
    const int before = transmitter.traffic().requests;
    std::stop_source end;
    std::jthread leaving([&] {
        while (transmitter.traffic().requests == before) std::this_thread::sleep_for(1ms);
        end.request_stop();
    });
    const auto status = Items({L"Specific_KavikC.C215_ReadAddlDiagnostic_GE5OR7.sfpDriveCurrent"});
    // Ends while the reply is still on its way. The next read has to get its own reply and not the
    // remains of this one.
    EXPECT_EQ(ReadDevice(scanner, status, states, errors, end.get_token()), E_ABORT);
    Read({L"Universal.C003_ReadDynVarsAndPVCurrent.sfpPVDataValue"});
    EXPECT_EQ(states.at(0).wQuality, OPC_QUALITY_GOOD);
}

class PluggedTest : public LoopgateTest {
protected:
    // The process number in the path keeps test runs at the same time from sharing a link.
    PluggedTest() : LoopgateTest({.pollingAddress = 3, .link = "/tmp/loopgate-test-" + std::to_string(getpid())}) {}
};
TEST_F(PluggedTest, AnAdapterMayComeAndGo) {
    transmitter.Unplug();  // not there when the server starts
    Read({kTag});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_COMM_FAILURE);
    transmitter.Plug();
    Connect();
    // Stores a confirmed value, whose disappearance later shows that the server has noticed the
    // loss.
    Write({kNewAddress, kLoopCurrent}, {3, 1});
    EXPECT_EQ(ValueOf(kNewAddress), VARIANT(std::int16_t(3)));
    transmitter.Unplug();
    const auto start = std::chrono::steady_clock::now();
    Read({kTag});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_COMM_FAILURE);
    EXPECT_LT(std::chrono::steady_clock::now() - start, 5s);
    // The loss may be noticed with some delay, so this polls up to 500 times with 10 ms between,
    // at least 5 s before it gives up.
    for (int i = 0; i < 500 && ValueOf(kNewAddress) != VARIANT(); ++i) std::this_thread::sleep_for(10ms);
    EXPECT_NE(states[0].wQuality, OPC_QUALITY_GOOD);
    transmitter.Plug();
    // No new Connect: the port comes back by itself, and the settings made before still hold.
    EXPECT_EQ(ValueOf(kTag), VARIANT(L"FT-101  "));
}

TEST_F(LoopgateTest, WorksOnAModemLine) {  // 1200 baud, as the port starts
    // The master waits 305 ms for a reply, whoever else keeps the machine busy: so it may need to ask again.
    for (int i = 0; i < 9 && Write({kPollAddress}, {L"3"}) != S_OK;) ++i;
    EXPECT_EQ(Write({L"Control.SC257_DevicePolling.byShortAddress"}, {3}), S_OK);
    // Both modes must work at this speed, and the change from one to the other happens on the open
    // port.
    for (const int primary : {1, 0}) {
        EXPECT_EQ(Write({L"Control.SC256_SerialPort.byTxModeCode"}, {primary}), S_OK);
        VARIANT tag;
        // An empty value means that no reply came in time, so up to nine reads are made before the
        // comparison.
        for (int i = 0; i < 9 && tag == VARIANT(); ++i) tag = ValueOf(kTag);
        EXPECT_EQ(tag, VARIANT(L"FT-101  "));
    }
}
