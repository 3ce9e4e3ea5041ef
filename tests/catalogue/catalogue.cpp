#include "catalogue/hartcatalogue.h"
#include "catalogue/modbuscatalogue.h"
#include <gtest/gtest.h>
#include <map>
#include <set>

TEST(HartCatalogue, EveryFieldHasATypeAndItsOwnBytes) {
    for (const HartRow& row : kHartRows)
        for (std::string_view list : {row.request, row.response}) {
            std::map<int, std::string> bytes;
            eachField(list, [&](const HartField& f) {
                if (f.stem.empty() || f.stem == "byNoParms") return;
                EXPECT_NE(f.type, Wire::None) << row.name << "." << f.stem;
                for (int i = 0; i < f.length; ++i)
                    EXPECT_TRUE(bytes.emplace(f.offset + i, f.name()).second) << row.name << "." << f.name();
            });
        }
}

// Lengths of requests and replies as the published commands have them.
TEST(HartCatalogue, PublishedCommandsHaveTheirLength) {
    const struct {
        HartSet set;
        int request, response;
    } cases[] = {{HartSet::C000_ReadUniqueID, 0, 12},
                 {HartSet::C001_ReadPrimaryVar, 0, 5},
                 {HartSet::C003_ReadDynVarsAndPVCurrent, 0, 24},
                 {HartSet::C012_ReadMessage, 0, 24},
                 {HartSet::C013_ReadTagDescriptorDate, 0, 21},
                 {HartSet::C014_ReadPVSensorInfo, 0, 16},
                 {HartSet::C015_ReadPVOutputInfo, 0, 17},
                 {HartSet::C033_ReadTransmitterVars, 4, 24},
                 {HartSet::C035_WritePVRangeValues, 9, 0},
                 {HartSet::C048_ReadAddlTransmitterStatus, 0, 25},
                 {HartSet::C054_ReadTransmitterVarInfo, 1, 21}};
    for (auto& c : cases) {
        const HartRow& row = rowsOf(c.set).back();
        EXPECT_EQ(sizeOf(row.request), c.request) << row.name;
        EXPECT_EQ(sizeOf(row.response), c.response) << row.name;
    }
}

TEST(HartCatalogue, RowsOfASetFollowTheModel) {
    const auto fields = [](HartSet set, int type, int revision) {
        int n = 0;
        eachField(rowFor(rowsOf(set), factsOf(type, revision)).response, type, [&](const HartField&) { ++n; });
        return n;
    };
    EXPECT_EQ(fields(HartSet::C131_ReadStaticDataSetupParameters, 36, 45), 7);
    EXPECT_EQ(fields(HartSet::C131_ReadStaticDataSetupParameters, 21, 36), 8);
    EXPECT_EQ(fields(HartSet::C136_ReadFrequencyOutputFactors, 36, 45), 8);  // with the mode code
    EXPECT_EQ(fields(HartSet::C136_ReadFrequencyOutputFactors, 52, 45), 7);
}

TEST(ModbusCatalogue, RegistersAreSortedAndDescribeThemselves) {
    EXPECT_TRUE(std::is_sorted(std::begin(kRegisters), std::end(kRegisters)));  // names in code are looked up
    std::set<std::string_view> names;
    for (std::string_view name : kRegisters) {
        EXPECT_TRUE(names.insert(name).second) << name;
        const RegisterFacts f = registerFacts(name);
        EXPECT_TRUE(f.table == 0 || f.table == 1 || f.table == 3 || f.table == 4) << name;
        EXPECT_EQ(f.type == 1, f.table < 2) << name;
        EXPECT_EQ(f.type == 16, f.length > 0) << name;
    }
}
