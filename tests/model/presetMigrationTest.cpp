/*
 * Tests the migration of presets from older layouts to version 2.0. Presets are built from a short
 * text form, migrated with a simple maker of new blocks, and turned back into the same form for
 * comparison. Further tests look at the added noise gate, the reasons given for failures, and
 * documents of the wrong shape.
 */
#include "model/presetMigration.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

Json::Value json(const std::string& text) {
    const auto value = parseJson(text);
    EXPECT_TRUE(value) << value.error() << "\n" << text;
    // A text that can't be parsed fails the test above and gives null, so the caller can go on.
    return value ? *value : Json::Value();
}

/// A preset with these blocks, written as "id: 0=0.5 8=[]" with a parameter's id and value each.
Json::Value preset(const std::string& version, const std::vector<std::string>& blocks) {
    // The noise gate is there, if empty, so the cases are about the blocks alone.
    Json::Value made = json(R"({"data": {"sigPath": {"noisegate": {}, "blocks": {"items": []}}}})");
    made["meta"]["version"] = version;
    for (const std::string& text : blocks) {
        Json::Value block = json(R"({"isActive": true, "selected": "true", "params": []})");
        std::istringstream words(text);
        std::string word;
        words >> word;
        // The id is what stands before the colon.
        block["id"] = word.substr(0, word.find(':'));
        while (words >> word) {
            const std::size_t equals = word.find('=');
            Json::Value parameter;
            // stoi stops at the equals sign, so "10=0.25" gives 10.
            parameter["id"] = std::stoi(word);
            parameter["value"] = json(word.substr(equals + 1));
            block["params"].append(parameter);
        }
        made["data"]["sigPath"]["blocks"]["items"].append(block);
    }
    return made;
}

/// The blocks in the same form, with values to five digits.
std::vector<std::string> blocksOf(const Json::Value& preset) {
    std::vector<std::string> blocks;
    for (const Json::Value& block : preset["data"]["sigPath"]["blocks"]["items"]) {
        std::ostringstream text;
        text.precision(5);
        // A block without "isActive" reads as off, since null counts as false.
        text << stringIn(block["id"]) << (block["isActive"].asBool() ? ":" : ": off");
        for (const Json::Value& one : block["params"]) {
            text << " " << one["id"].asInt() << "=";
            if (one["value"].isArray()) {
                // Arrays are shown by their presence; what they contain isn't compared.
                text << "[]";
            } else {
                text << one["value"].asDouble();
            }
        }
        blocks.push_back(text.str());
    }
    return blocks;
}

/// Sixteen parameters that all stand at 0.25.
Json::Value newBlock(const std::string& id) {
    Json::Value block = json(R"({"selected": "false", "params": []})");
    block["id"] = id;
    // Values of 0.25 in a result show what came unchanged from a new block, as in the reverb that
    // follows an old transformer.
    for (int i = 0; i < 16; ++i) {
        block["params"].append(json("{\"id\": " + std::to_string(i) + ", \"value\": 0.25}"));
    }
    return block;
}

// The parameters of an old transformer, 0 to 8; the oldest case gains 9 and 10.
const std::string kNine = " 0=0 1=0 2=0 3=0 4=0 5=0 6=0 7=0 8=0";
const std::string kReverb =
    "olvex.reverb: off 0=0.25 1=0.25 2=0.25 3=0.25 4=0.25 5=0.25 6=0.25 7=0.25 8=0.25 9=0.25 "
    "10=0.25 11=0.25 12=0.25 13=0.25 14=0.25 15=0.25";
const std::string kCabEnd = " 10=0 11=0.75 12=1 13=0.8 14=0.5 15=0.1";

}  // namespace

// Each case gives a version, the blocks before and the blocks after. Some show what must stay: at
// 1.8 an eq with 1=0 is kept, while at 1.1 its first 1=0 becomes 0.3 and the repeated one stays 0.
// A cab with a single parameter is kept too, while fuller ones become cab2.
TEST(PresetMigration, bringsEveryOldLayoutToTheNewOne) {
    const struct {
        const char* version;
        // Where CabAMCombine is split in two, several old values equal their own ids, so the
        // result tells where they came from: 12 and 18 move to 0 and 6 of the IRLoader, 6 and 10
        // to 4 and 8 of toneMatching. Parameters come out sorted by id, except that 100 follows 8
        // in the first split and 0 in the second.
        std::vector<std::string> before, after;
    } kCases[] = {
        {"1.10",  // counts as 1.1
         {"olvex.eq1: 0=1 1=0.5", "olvex.transformer:" + kNine, "olvex.eq: 1=0 1=0", "olvex.x:"},
         {"olvex.eq1: 0=1 1=0.5", "olvex.transformer:" + kNine + " 9=0 10=0", kReverb,
          "olvex.eq: 1=0.3 1=0", "olvex.x:"}},
        {"1.8", {"olvex.eq: 1=0"}, {"olvex.eq: 1=0"}},
        {"1.8", {"olvex.transformer:" + kNine + " 11=1"}, {"olvex.transformer:" + kNine + " 11=1"}},
        {"1.6",
         {"olvex.IRLoader: 0=1 8=[] 7=1", "olvex.toneMatching: 1=1 0=[] 2=1"},
         {"olvex.IRLoader: 0=1 7=1 8=-1 9=[]", "olvex.toneMatching: 0=[] 1=1 2=1 9=-1"}},
        {"1.6",
         {"olvex.cab: 0=1", "olvex.cab: 0=0.3 1=0 2=0.2 3=0.5 4=0.5"},
         {"olvex.cab: 0=1",
          "olvex.cab2: 0=0.3 1=0 2=0.6 3=0 4=0.001 5=0.75 6=0 7=0.4999 8=0.5 "
          "9=0.0475" +
              kCabEnd}},
        {"1.6",
         {"olvex.cab: 1=1 3=1 4=0.5"},
         {"olvex.cab2: 0=0 1=0 2=0.5 3=0 4=0.004 5=0.75 6=0 7=0.57175 8=0.5 9=0.29037" + kCabEnd}},
        {"1.6",
         {"olvex.CabAMCombine: 0=[] 100=0.3 3=0.5 4=0.5 6=6 10=10 12=12 18=18 11=1 50=1"},
         {"olvex.IRLoader: 0=12 6=18 7=1 8=-1",
          "olvex.toneMatching: 0=[] 4=6 8=10 100=0.4 1=1 2=1 3=1 9=-1"}},
        {"1.6",
         {"olvex.CabAMCombine: 0=[] 100=0.3 3=0.5 4=0.5 2=0.2 12=12"},
         {"olvex.cab2: 0=0.3 1=0 2=0.6 3=0 4=0.001 5=0.75 6=0 7=0.4999 8=0.5 9=0.0475" + kCabEnd,
          "olvex.toneMatching: 0=[] 100=0.4 1=1 2=1 3=1 9=-1"}},
    };
    // The whole list is compared, so a wrong order of blocks or of parameters fails as well.
    for (const auto& [version, before, after] : kCases) {
        SCOPED_TRACE(version + (" " + before[0]));
        const Json::Value old = preset(version, before);
        EXPECT_TRUE(canMigratePreset(old));
        const auto migrated = migratePreset(old, newBlock);
        ASSERT_TRUE(migrated) << migrated.error();
        EXPECT_EQ(blocksOf(*migrated), after);
        EXPECT_EQ((*migrated)["meta"]["version"], "2.0");
        // A migrated preset must not be taken for an old one, or it would be changed again on the
        // next load.
        EXPECT_FALSE(canMigratePreset(*migrated));
    }
}

TEST(PresetMigration, addsANoiseGateAndKeepsTheRest) {
    // The keys "template", "controlPanel" and "other" play no part in the migration and must come
    // through unchanged.
    const Json::Value old = json(R"({"template": [1], "data": {"controlPanel": {"a": 1},
        "sigPath": {"other": 2, "blocks": {"items": [{"id": "olvex.reverb"}]}}}})");
    const auto migrated = migratePreset(old, newBlock);
    ASSERT_TRUE(migrated);
    Json::Value expected = old;  // without "meta" there is nowhere to put the version
    // The gate that a preset without one is given, with its three starting values.
    expected["data"]["sigPath"]["noisegate"] = json(R"({"id": "olvex.noisegate", "isActive": true,
        "name": "Untitled", "selected": "false", "params": [{"id": 0, "value": 0.06},
        {"id": 1, "value": 0.16}, {"id": 2, "value": 1.0}]})");
    // Compared as formatted text, so any key added or lost elsewhere fails the test.
    EXPECT_EQ(formatJson(*migrated), formatJson(expected));
}

TEST(PresetMigration, saysWhyItFails) {
    const auto reason = [](const char* version, const std::vector<std::string>& blocks) {
        const auto migrated = migratePreset(preset(version, blocks), newBlock);
        return migrated ? "none" : migrated.error();
    };
    EXPECT_EQ(reason("1.5", {}),
              "There is no Transformer block in signal path. "
              "Please check your preset to correct this issue.");
    // Nine parameters in the first transformer, and 9 + 2 in the second; the message names the
    // count of the second.
    EXPECT_NE(
        reason("1.6", {"olvex.transformer:" + kNine, "olvex.transformer:" + kNine + " 9=0 10=0"})
            .find("11 parameters"),
        std::string::npos);
    EXPECT_NE(reason("1.6", {"olvex.toneMatching: 1=1"}), "none");
    // A maker that has no block to give. The migration has to fail then instead of putting null
    // into the chain.
    const auto noEffects = [](const std::string&) { return Json::Value(); };
    EXPECT_FALSE(migratePreset(preset("1.6", {"olvex.cab:"}), noEffects));
}

TEST(PresetMigration, hostileDocumentsDoNoHarm) {
    for (const char* text :
         {"3", "[]", "{}", R"({"meta": 1, "data": []})", R"({"meta": {"version": [2]}})",
          R"({"data": {"sigPath": 5}})", R"({"data": {"sigPath": {"blocks": {"items": {}}}}})",
          R"({"data": {"sigPath": {"blocks": {"items": [1, null, {"id": 2}, {"id": "olvex.cab",
              "params": 7}, {"id": "olvex.reverb"}, {"id": "olvex.CabAMCombine", "params": [3]},
              {"id": "olvex.eq", "params": [{"id": "1"}, {"id": 1e300}, {"id": 1, "value": []}]},
              {"id": "olvex.transformer", "params": {}}]}}}})"}) {
        const Json::Value document = json(text);
        // Wrong parts within an object are put up with, so the result depends just on whether the
        // document is an object at all.
        EXPECT_EQ(static_cast<bool>(migratePreset(document, newBlock)), document.isObject())
            << text;
    }
}
