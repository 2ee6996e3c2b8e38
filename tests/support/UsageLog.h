#pragma once

#include <gtest/gtest.h>

#include <fstream>

#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/files/folders.h"
#include "support/TempHome.h"

/// Reads what the outside services have recorded since the test began.
class UsageLogTest : public testing::Test {
protected:
    UsageLogTest() { std::filesystem::remove(m_file); }
    ~UsageLogTest() override { secretSettings().set("Usage.Id", {}); }

    static void switchOn() { secretSettings().set("Usage.Id", "some id"); }

    /// Those of one receiver, or all.
    std::vector<Json::Value> lines(const std::string& receiver = "") const {
        std::ifstream file(m_file);
        std::vector<Json::Value> all;
        for (std::string text; std::getline(file, text);) {
            const Json::Value line = *parseJson(text);
            if (receiver.empty() || line["receiver"] == receiver) all.push_back(line);
        }
        return all;
    }
    /// The names of the events, and "screen NAME" for each page view, in their order.
    std::vector<std::string> events() const {
        std::vector<std::string> names;
        for (const Json::Value& line : lines("analytics")) {
            names.push_back(line["what"].asString());
            if (names.back() == "screen") {
                names.back().append(" ").append(line["details"]["name"].asString());
            }
        }
        return names;
    }

private:
    const std::filesystem::path m_file = statePath() / "services.jsonl";
};
