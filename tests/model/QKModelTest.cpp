/*
 * Tests the models behind the controls: properties read by path, change events, JSON, lists and
 * undo. A small model with a value and a label serves as the example, and a log turns events into
 * text that can be compared in one go. The undo tests make edits with an UndoManager, then step
 * back and forth and compare the contents.
 */
#include "model/QKModel.h"

#include <gtest/gtest.h>

#include "model/QKCollection.h"

namespace {

class Knob : public QKModel {
public:
    explicit Knob(int value = 0) : QKModel({{"value", value}, {"label", "Gain"}}) {}
    Json::Value serializeToJson() const override {
        // "colour" is left out here but read below, so a colour from JSON stays in the model and
        // isn't stored again.
        return serializeJsonProperties({"value", "label"});
    }
    Result<void> deserializeJson(const Json::Value& json) override {
        // A missing label is an error, while a missing colour is accepted, as the JSON test shows.
        return deserialize(json, {"value", "label", "colour"}, *this);
    }
};

/// What a model had to say, one event after another: "change:value 1>2 ".
class Log {
public:
    QKModel::Callback callback(std::string prefix = "") {
        // One event makes one line: prefix, event, then the arguments as name=value, such as "b
        // change:value newValue=1 oldValue=". An empty value leaves nothing after the equals sign.
        // The function keeps a pointer to this log, so the log must outlive the registration; the
        // tests declare it first for that reason.
        return [this, prefix](const std::string& event, const QKValues& arguments) {
            text += prefix + event;
            for (const auto& [name, value] : arguments) {
                text += " " + name + "=" + (value.model() ? "model" : stringIn(value.plain()));
            }
            text += "\n";
        };
    }
    // Empties the log as well, so the next check sees just the events that follow.
    std::string take() { return std::exchange(text, ""); }

private:
    std::string text;
};

std::string valuesOf(const QKCollection& list) {
    std::string all;
    for (const QKValue& item : list.toArray()) all += stringIn(item.plain());
    return all;
}

}  // namespace

TEST(QKModel, readsPathsAndTellsOfEveryChange) {
    const auto knob = std::make_shared<Knob>(3);
    QKModel panel;
    panel.silentSet("knob", knob);
    panel.set("knob/value", 7);  // a key, no path
    // get and its kin follow the path into the knob, which still has 3; the 7 lies in the panel
    // under a key that contains a slash.
    EXPECT_EQ(panel.getInt("knob/value"), 3);
    EXPECT_FALSE(panel.get("missing/value"));
    // The label is text and not a model, so the path can't go on and the result is an empty value.
    EXPECT_FALSE(panel.get("knob/label/deeper"));
    knob->set("label", "4.5 dB");
    // The number at the start of the text counts and the unit behind it is dropped.
    EXPECT_EQ(panel.getFloat("knob/label"), 4.5f);

    Log log;
    Registration first = knob->onPropertyChange("value", log.callback("a "));
    // Setting the value it already has is still told, with 3 as both new and old value.
    knob->set("value", 3);
    knob->set("value", {});
    EXPECT_EQ(log.take(),
              "a change:value newValue=3 oldValue=3\na change:value newValue= oldValue=3\n");
    // Tells the listeners of 9, the new one included, but doesn't store it: the next change
    // reports an empty old value, left by the set to {} above.
    const auto second = knob->fireAndObserveOnPropertyChange("value", log.callback("b "), 9);
    EXPECT_EQ(log.take(), "a change:value newValue=9\nb change:value newValue=9\n");
    first.reset();
    knob->set("value", 1);
    EXPECT_EQ(log.take(), "b change:value newValue=1 oldValue=\n");
}

TEST(QKModel, storesAndReadsJson) {
    QKCollection knobs;
    const auto makeKnob = [](const Json::Value& element) -> QKValue {
        // An empty value means that the element is skipped, so the 5 in the list below makes no
        // knob.
        if (!element.isObject()) return {};
        return std::make_shared<Knob>();
    };
    const auto read = [&](const char* text) {
        return deserialize(*parseJson(text), knobs, makeKnob);
    };
    ASSERT_TRUE(read(R"({"items": [{"value": 1, "label": "A"}, 5, {"value": 2, "label": "B",
                         "colour": "red", "unknown": 1}]})"));
    EXPECT_EQ(formatJson(knobs.serializeToJson()),
              formatJson(*parseJson(R"({"items": [{"value": 1, "label": "A"},
                                                  {"value": 2, "label": "B"}]})")));
    EXPECT_EQ(knobs.at(1).model()->getStr("colour"), "red");
    // Without an array under "items" reading succeeds and leaves the list as it was, here with its
    // two knobs.
    for (const char* nothing : {"{}", "[]", "3", R"({"items": {"value": 1}})"}) {
        EXPECT_TRUE(read(nothing)) << nothing;
        EXPECT_EQ(knobs.length(), 2u);
    }
    const auto failed = read(R"({"items": [{"value": 1}]})");
    ASSERT_FALSE(failed);
    EXPECT_NE(failed.error().find("Knob, json has no prop `label`"), std::string::npos);

    QKModel panel({{"knob", std::make_shared<Knob>()}});
    // The knob within the panel is filled from the nested object, and "x", which the panel didn't
    // have, becomes a new property. The label is given, though empty, because a knob insists on
    // it.
    ASSERT_TRUE(
        panel.deserializeJson(*parseJson(R"({"knob": {"value": 4, "label": ""}, "x": 1})")));
    EXPECT_EQ(panel.getInt("knob/value"), 4);
    EXPECT_EQ(panel.getInt("x"), 1);
    const auto described = parseJson(panel.description());
    ASSERT_TRUE(described);
    EXPECT_EQ((*described)["x"], 1);
    // A model within a model is described by a string that itself holds JSON.
    EXPECT_EQ((*described)["knob"], panel.get("knob").model()->description());
    EXPECT_EQ(parseJson(knobs.description())->size(), 2u);
}

TEST(QKCollection, tellsOfEveryEditAndTakesItBack) {
    QKCollection list;
    UndoManager undo;
    Log log;
    const Registration registrations[] = {
        list.on("add", log.callback()), list.on("remove", log.callback()),
        list.on("exchange", log.callback()), list.on("reset", log.callback())};
    // An edit, the contents after it, the contents after its undo, and the event it fires. An
    // undone remove("a") gives "bca", since the item comes back at the end, while an undone
    // removeAt(0) puts it back at its index.
    const std::tuple<std::function<void()>, const char*, const char*, const char*> kEdits[] = {
        {[&] { list.add("d", &undo); }, "abcd", "abc", "add index=3 item=d\n"},
        {[&] { list.addAt("d", 1, &undo); }, "adbc", "abc", "add index=1 item=d\n"},
        {[&] { list.removeAt(0, &undo); }, "bc", "abc", "remove index=0 item=a\n"},
        {[&] { list.remove("a", &undo); }, "bc", "bca", "remove index=0 item=a\n"},
        {[&] { list.exchange(2, 0, &undo); }, "cba", "abc", "exchange index1=2 index2=0\n"},
        {[&] { list.reset({"x"}, &undo); }, "x", "abc", "reset\n"},
    };
    for (const auto& [edit, after, undone, event] : kEdits) {
        SCOPED_TRACE(event);
        // Made without the UndoManager, so it leaves no step to undo. Its own "reset" event is
        // thrown away on the next line.
        list.reset({"a", "b", "c"});
        log.take();
        edit();
        EXPECT_EQ(log.take(), event);
        EXPECT_EQ(valuesOf(list), after);
        undo.undo();
        EXPECT_EQ(valuesOf(list), undone);
        undo.redo();
        EXPECT_EQ(valuesOf(list), after);
        // Undone a second time, to show that redo puts the step back on the undo side.
        undo.undo();
        EXPECT_EQ(valuesOf(list), undone);
        EXPECT_FALSE(undo.canUndo());
    }
    // The list is "abc" again after the last undo. An item it already holds is refused, as is
    // index 3 where the last is 2, and neither failure leaves a step.
    EXPECT_THROW(list.add("a", &undo), std::logic_error);
    EXPECT_THROW(list.removeAt(3, &undo), std::out_of_range);
    EXPECT_FALSE(undo.canUndo());
}

TEST(UndoManager, aTouchIsOneStep) {
    UndoManager undo;
    // On the heap, so that it can be destroyed below while the UndoManager still holds steps for
    // it.
    auto left = std::make_unique<Knob>(1);
    Knob right(10);
    const auto values = [&] { return std::pair(left->getInt("value"), right.getInt("value")); };
    const auto drag = [&](std::initializer_list<int> to) {
        undo.beginUndoGrouping();
        for (const int value : to) {
            left->set("value", value, &undo);
            right.set("value", 10 * value, &undo);
        }
        undo.endUndoGrouping();
    };
    // Six changes in one group: a single undo later goes from 4 and 40 straight to 1 and 10.
    drag({2, 3, 4});
    // Both values are already 4 and 40. If this left a step, the first undo below would still show
    // 5's predecessor but the second would stop at 4 and 40 again.
    drag({4});  // a touch that changes nothing
    drag({5});
    undo.endUndoGrouping();  // one too many
    undo.undo();
    EXPECT_EQ(values(), std::pair(4, 40));
    undo.undo();
    EXPECT_EQ(values(), std::pair(1, 10));
    EXPECT_FALSE(undo.canUndo());
    undo.redo();
    undo.redo();
    EXPECT_EQ(values(), std::pair(5, 50));
    EXPECT_FALSE(undo.canRedo());
    undo.undo();
    left->set("value", 8, &undo);  // a new way: the old one can't be redone
    EXPECT_FALSE(undo.canRedo());

    undo.beginUndoGrouping();
    left->set("value", 9, &undo);
    // Takes back the 9 although the group is still open, and the group's end then adds no step.
    undo.undo();  // while the finger is still down
    EXPECT_EQ(values(), std::pair(8, 40));
    undo.endUndoGrouping();

    left->set("new", 1, &undo);  // had no value: nothing to go back to
    left.reset();
    // Two steps are left: the change to 8, whose model is gone, and the first drag, which still
    // brings right from 40 back to 10. Had "new" made a step, two undos wouldn't get that far.
    undo.undo();
    undo.undo();
    EXPECT_EQ(right.getInt("value"), 10);
}
