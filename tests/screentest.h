// For every test program that opens windows: one application for all its tests, without a display.
#pragma once
#include "platform/ui/testdriver.h"
#include <gtest/gtest.h>

class ScreenEnvironment : public testing::Environment {
    void SetUp() override { m_app = std::make_unique<TestApp>(); }
    void TearDown() override { m_app.reset(); }
    std::unique_ptr<TestApp> m_app;
};
inline testing::Environment* const g_screenEnvironment = testing::AddGlobalTestEnvironment(new ScreenEnvironment);

/// Every test starts without left-over windows, messages and failures.
class ScreenTest : public testing::Test {
protected:
    void TearDown() override {
        EXPECT_NO_THROW(RunPending());
        EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "nobody asked for these messages";
    }
};
