#include "catalogue/actingregisters.h"
#include "catalogue/hartstops.h"
#include "catalogue/modbuscatalogue.h"
#include "catalogue/registernumbers.h"
#include "catalogue/standins.h"
#include <algorithm>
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
        const HartRow& row = formsOf(c.set).back();
        EXPECT_EQ(sizeOf(row.request), c.request) << row.name;
        EXPECT_EQ(sizeOf(row.response), c.response) << row.name;
    }
}

TEST(HartCatalogue, ACommandHasTheFormOfModelAndRevision) {
    using enum HartSet;
    using namespace DeviceType;
    const struct {
        HartSet command;
        int type, revision, fields;
    } cases[] = {{C131_ReadStaticDataSetupParameters, Kavikc, 25, 5},
                 {C131_ReadStaticDataSetupParameters, Kavikc, 44, 7},
                 {C131_ReadStaticDataSetupParameters, Kavikc, 45, 8},
                 {C131_ReadStaticDataSetupParameters, Tarn, 29, 8},
                 {C135_WriteFrequencyOutputFactors, Kavikc, 25, 6},
                 {C135_WriteFrequencyOutputFactors, Kavikc, 30, 8},
                 {C135_WriteFrequencyOutputFactors, Quilla, 10, 7},
                 {C135_WriteFrequencyOutputFactors, Fjorda, 14, 7},
                 {C204_WritePressCompFactors, Kavikc, 29, 4},
                 {C204_WritePressCompFactors, Kavikc, 30, 7},
                 {C204_WritePressCompFactors, Tarn, 29, 6},
                 {C204_WritePressCompFactors, Quilla, 10, 7},
                 {C206_WriteDensityCoefForHighFlow, Tarn, 29, 2},
                 {C206_WriteDensityCoefForHighFlow, Tarn, 30, 1},
                 {C220_ReadLocalDisplayOptionSetup, Kavikc, 44, 23},
                 {C220_ReadLocalDisplayOptionSetup, Kavikc, 45, 30},
                 {C220_ReadLocalDisplayOptionSetup, Fjorda, 20, 27},
                 {C221_WriteLocalDisplayOptionSetup, Fjorda, 20, 27},
                 {C223_WriteRS485DigitalCommSetupParameters, Larki, 39, 4},
                 {C223_WriteRS485DigitalCommSetupParameters, Larki, 40, 5}};
    for (auto& c : cases) {
        const HartRow* form = formOf(c.command, factsOf(c.type, c.revision));
        ASSERT_TRUE(form) << modelOf(c.type)->name;
        int fields = 0;
        eachField(form->isRead() ? form->response : form->request, c.type, [&](const HartField&) { ++fields; });
        EXPECT_EQ(fields, c.fields) << form->name << " of " << modelOf(c.type)->name << " " << c.revision;
    }
    EXPECT_FALSE(formOf(C217_WriteAPIConfiguration, factsOf(Fjorda, 20)));
}

TEST(HartCatalogue, ANumberIsOneCommandForATransmitter) {
    for (const Model& m : kModels)
        for (const int revision : revisionsOfForms(m)) {
            std::map<int, std::string_view> names;
            eachCommand([&](std::span<const HartRow> forms) {
                const HartRow* form = formOf(forms, factsOf(m.type, revision));
                if (!form || form->number() == 33 || form->number() == 62 || form->number() == 186) return;
                const auto [known, isNew] = names.emplace(form->number(), form->name);
                EXPECT_TRUE(isNew) << m.name << " " << revision << ": " << form->name << ", " << known->second;
            });
        }
}

TEST(HartCatalogue, SettingsAndStopsMayBeSentTwice) {
    const struct {
        HartSet command;
        int code;
        bool acts;
    } cases[] = {
        {HartSet::C053_WriteTransmitterVarUnits, 1, false},   {HartSet::C052_SetTransmitterVarZero, 0, true},
        {HartSet::C146_TotalizerControl, 2, false},           {HartSet::C146_TotalizerControl, 1, true},
        {HartSet::C245_WriteMeterVerificationData, 0, false}, {HartSet::C245_WriteMeterVerificationData, 1, true}};
    for (const auto& [command, code, acts] : cases)
        EXPECT_EQ(ActsOnEachWrite(formsOf(command).back(), std::uint8_t(code)), acts) << formsOf(command).back().name;
}

TEST(ModbusCatalogue, WhatResetsCalibratesOrStartsIsNeverSentTwice) {
    for (const std::string_view acting :
         {"b00005_PerformAutoFlowZero", "b00039_SaveFactoryCalFingerprint", "b00040_ResetFingerprintStatistics",
          "b00062_ResetLifetimeTempStats", "b00249_ResetAllEDCurveInformation", "w42801_TriggerStatusCode", "b00106",
          "b0xxxx_ResetAllTotals", "b0xxxx_RunTotalizers", "sfp4xxxx_TrimMilliamp1At4mA",
          "b0xxxx_CalibrateDensityPoint1"})
        EXPECT_TRUE(ActsOnEachWrite(acting)) << acting;
    for (const std::string_view setting : {"wnc42619_TotalizerResetOptionCode_CT", "sfp41189_MAO1TrimConstant_4mA",
                                           "b00094_EnableDisplayTotalizerReset", "sfp4xxxx_FixedMilliamp1", "b00107"})
        EXPECT_FALSE(ActsOnEachWrite(setting)) << setting;
}

TEST(ModbusCatalogue, NoTwoVariablesShareASlot) {
    std::map<int, std::set<int>> variables;  // by slot
    for (const OpenRegister& r : OpenRegisters())
        if (const StandIn* s = FindStandIn(r.name, *modelOf(DeviceType::Kavikc)); s && s->slot)
            variables[s->slot].insert(s->operand);
    EXPECT_EQ(variables.size(), std::size_t(kLastSlot - kFirstSlot + 1));
    for (const auto& [slot, own] : variables) EXPECT_EQ(own.size(), 1u) << slot;
}

TEST(ModbusCatalogue, RegistersAreSortedAndDescribeThemselves) {
    EXPECT_TRUE(std::is_sorted(std::begin(kRegisters), std::end(kRegisters)));  // names in code are looked up
    std::set<std::string_view> names;
    for (std::string_view name : kRegisters) {
        EXPECT_TRUE(names.insert(name).second) << name;
        const RegisterFacts f = registerFacts(name);
        EXPECT_TRUE(f.table == 0 || f.table == 1 || f.table == 3 || f.table == 4) << name;
        EXPECT_EQ(f.type == ModbusType::Bool, f.table < 2) << name;
        EXPECT_EQ(f.type == ModbusType::String, f.length > 0) << name;
    }
}
