/*
 * Checks the way from a descriptor such as SigPath.ToggleFx.Amp to its event and fixed parameters,
 * and the way of a state back to those who follow. Firing calls the event's first function. A
 * notification takes the state it is given, or asks the second function for it, and passes it to
 * the followers whose descriptors match the filter. Following lasts while the Registration is kept
 * and the event isn't registered anew.
 */
#include "core/events/EventManager.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <vector>

namespace {

/// Effects of two categories, as a chain registers them: the state is that of the category asked.
struct Chain {
    std::map<std::string, bool> isOn{{"Amp", true}, {"DLY", false}};
    std::vector<std::string> toggled;
    // Counts the questions, so that a test can tell one shared answer from one question per
    // follower.
    int asked = 0;

    void registerAt(EventManager& events) {
        events.addEventHandler(
            [this](const Json::Value& fixed, const Json::Value&) {
                toggled.push_back(fixed["category"].asString());
            },
            [this](const Json::Value& filter) -> Json::Value {
                ++asked;
                // A category that isn't in the map yet is added as off.
                return isOn[filter["category"].asString()];
            },
            "SigPath.ToggleFx");
    }
};

Json::Value category(const char* name) {
    Json::Value filter;
    filter["descriptor"] = "some effect";  // no descriptor has this key
    filter["category"] = name;
    return filter;
}

}  // namespace

TEST(EventManager, firesTheEventBehindADescriptorWithBothKindsOfParameters) {
    EventManager events;
    Chain chain;
    chain.registerAt(events);
    events.fireEventDescriptor("SigPath.ToggleFx.Amp");
    EXPECT_EQ(chain.toggled, std::vector<std::string>({"Amp"}));

    // Starts as 1, so that a null afterwards must have come from the handler: a descriptor outside
    // the table has no fixed parameters.
    Json::Value fixed = 1, fired;
    events.addEventHandler(
        [&](const Json::Value& a, const Json::Value& b) { fixed = a, fired = b; }, nullptr,
        "Not.In.The.Table");
    Json::Value param;
    param["value"] = 0.5;
    events.fireEventDescriptor("Not.In.The.Table", param);
    EXPECT_TRUE(fixed.isNull());
    EXPECT_EQ(fired, param);
    // The event has no function for its state, so the answer is null.
    EXPECT_TRUE(events.valueForEventDescriptor("Not.In.The.Table").isNull());
    // Nothing to check but that firing an unknown event does no harm.
    events.fireEventDescriptor("Not.Registered");
}

TEST(EventManager, tellsAStateOnlyToDescriptorsThatItConcerns) {
    EventManager events;
    Chain chain;
    chain.registerAt(events);
    std::vector<std::string> seen;
    const auto follow = [&](const std::string& descriptor) {
        return events.registerCallbackHandler(
            [&seen, descriptor](const Json::Value& state) {
                // "SigPath.ToggleFx." has 17 characters, which leaves "Amp" or "DLY".
                seen.push_back(descriptor.substr(17) + (state.asBool() ? " on" : " off"));
            },
            descriptor);
    };
    const Registration amp = follow("SigPath.ToggleFx.Amp");
    Registration delay = follow("SigPath.ToggleFx.DLY");

    // Only keys that both sides have are compared: the filter's "descriptor" is ignored, while its
    // category leaves out Amp.
    events.notifyStateChanged("SigPath.ToggleFx", category("DLY"), true);
    EXPECT_EQ(seen, std::vector<std::string>({"DLY on"}));
    seen.clear();
    events.notifyStateChanged("SigPath.ToggleFx");  // asks once, through the first
    // DLY is off in the chain, yet it is told "on": the one answer, asked for Amp, goes to both.
    EXPECT_EQ(seen, std::vector<std::string>({"Amp on", "DLY on"}));
    EXPECT_EQ(chain.asked, 1);

    seen.clear();
    delay.reset();
    // An empty filter concerns every follower, and the given state is passed on without asking.
    // DLY has left, so only Amp hears it.
    events.notifyStateChanged("SigPath.ToggleFx", {}, false);
    EXPECT_EQ(seen, std::vector<std::string>({"Amp off"}));
}

TEST(EventManager, registeringAgainForgetsWhoFollowed) {
    EventManager events;
    int calls = 0;
    const auto count = [&calls](const Json::Value&) { ++calls; };
    // Follows before the event exists. Registering the event drops this follower, although its
    // Registration is still held.
    const Registration early = events.registerCallbackHandler(count, "Metronome.Toggle");
    events.addEventHandler(nullptr, nullptr, "Metronome.Toggle");
    events.notifyStateChanged("Metronome.Toggle", {}, true);
    EXPECT_EQ(calls, 0);

    const Registration inTime = events.registerCallbackHandler(count, "Metronome.Toggle");
    events.notifyStateChanged("Metronome.Toggle", {}, true);
    EXPECT_EQ(calls, 1);
    events.addEventHandler(nullptr, nullptr, "Metronome.Toggle");
    events.notifyStateChanged("Metronome.Toggle", {}, true);
    EXPECT_EQ(calls, 1);
}

TEST(EventManager, aHandlerMayReplaceItsOwnEvent) {
    EventManager events;
    std::string calls;
    events.addEventHandler(
        [&events, &calls, mark = std::string("a long enough text to live on the heap")](auto&,
                                                                                        auto&) {
            events.addEventHandler(nullptr, nullptr, "Self");
            calls = mark;
        },
        nullptr, "Self");
    events.fireEventDescriptor("Self");
    EXPECT_EQ(calls, "a long enough text to live on the heap");
}

TEST(EventManager, looksAgainForATableThatWasMissing) {
    EventManager events;
    // Without the table a descriptor counts as its own event name. That failure must not be
    // remembered, as the same manager has to find the table once the variable is gone.
    setenv("VOXARI_RESOURCES", "/nowhere", 1);
    EXPECT_EQ(events.detailOfEventDescriptor("SigPath.ToggleFx.Amp").eventName(),
              "SigPath.ToggleFx.Amp");
    unsetenv("VOXARI_RESOURCES");
    EXPECT_EQ(events.detailOfEventDescriptor("SigPath.ToggleFx.Amp").eventName(),
              "SigPath.ToggleFx");
    // Goes through the whole table, so a row of another type fails with its name.
    for (const std::string& name : events.descriptorDetails().getMemberNames()) {
        const std::string type = events.detailOfEventDescriptor(name).type();
        EXPECT_TRUE(type == "toggle" || type == "action" || type == "float") << name;
    }
}
