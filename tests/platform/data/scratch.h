// A database of its own for each test.
#pragma once
#include "platform/data/database.h"
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

struct ScratchDatabase {
    std::filesystem::path file;
    CDatabase db;
    explicit ScratchDatabase(std::initializer_list<std::wstring_view> statements) {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        file = std::filesystem::path(testing::TempDir()) /
               (std::string(test->name()) + std::to_string(getpid()) + ".db");  // others may run the same test
        std::ofstream(file, std::ios::trunc).close();
        EXPECT_EQ(db.OpenFile(file), S_OK);
        db.ExecuteSQL(L"PRAGMA synchronous=OFF");  // nothing here must outlive a power cut
        for (std::wstring_view sql : statements) EXPECT_EQ(db.ExecuteSQL(sql), S_OK) << ToUtf8(sql);
    }
    ~ScratchDatabase() { std::filesystem::remove(file); }
};
