/*
 * Reads and writes the controls of a panel, and works out which of them are shown and in what
 * order. Amp and pedal panels share one reader and one writer, which go by the keys of the
 * defaults; a flag from the constructor decides whether a control keeps its "order". That value
 * then feeds shows() and elementsInOrder(), where 0 counts as no order.
 */
#include "packs/documents/PanelModel.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr std::size_t kMostControls = 100;

std::vector<std::string> keysOf(const QKValues& defaults) {
    std::vector<std::string> keys;
    for (const auto& [key, value] : defaults) keys.push_back(key);
    return keys;
}

// Puts the collection among the defaults, so that keysOf() lists it and serializeToJson() writes
// the controls along with the look.
QKValues withElements(QKValues look) {
    look["elements"] = std::make_shared<QKCollection>();
    return look;
}

}  // namespace

ControlModel::ControlModel()
    : QKModel({{"type", ""},
               {"paramID", ""},
               {"indexID", Json::Value(Json::arrayValue)},
               {"res", ""},
               {"position", ""}}) {}

std::vector<std::string> ControlModel::blockIds() const {
    const Json::Value ids = get("indexID").plain();
    if (!ids.isArray()) return {stringIn(ids)};
    std::vector<std::string> texts;
    for (const Json::Value& id : ids) texts.push_back(stringIn(id));
    return texts;
}

Json::Value ControlModel::serializeToJson() const {
    auto keys = keysOf(defaults());
    keys.push_back("order");
    return serializeJsonProperties(keys);
}

Result<void> ControlModel::deserializeJson(const Json::Value& json) {
    return deserialize(json, keysOf(defaults()), *this);
}

// clang-format off
PanelModel::PanelModel()
    : PanelModel({{"templateId", ""}, {"panel", ""}, {"corner", ""}, {"cover", ""},
                  {"case_material", ""}, {"handler", ""}, {"brand", ""}}, false) {}

DistortionPanelModel::DistortionPanelModel()
    : PanelModel({{"font-family", ""}, {"panelStyle", ""}, {"Box", ""}, {"Control", ""},
                  {"showsKnobs", 2}}, true) {}
// clang-format on

PanelModel::PanelModel(QKValues look, bool isOrdered)
    : QKModel(withElements(std::move(look))), m_isOrdered(isOrdered) {}

Json::Value PanelModel::serializeToJson() const {
    return serializeJsonProperties(keysOf(defaults()));
}

Result<void> PanelModel::deserializeJson(const Json::Value& json) {
    const auto makeControl = [this](const Json::Value& element) {
        auto control = std::make_shared<ControlModel>();
        const Json::Value& order = member(element, "order");
        // The defaults of a control have no "order", so its own deserializeJson() doesn't ask for
        // it. It is set here, and only for panels that go by it.
        if (m_isOrdered && !order.isNull()) control->set("order", order);
        return control;
    };
    const Json::Value& elements = member(json, "elements");
    if (member(elements, "items").size() > kMostControls) {
        return Failure{"The panel has too many controls"};
    }
    // The controls go into a new collection, and the look is set after them, so a control that
    // can't be read leaves the panel unchanged.
    const auto fresh = std::make_shared<QKCollection>();
    if (auto read = deserialize(elements, *fresh, makeControl); !read) return read;
    for (const auto& [key, value] : defaults()) {
        if (key != "elements" && !member(json, key).isNull()) set(key, json[key]);
    }
    set("elements", fresh);
    return {};
}

std::map<int, std::string> PanelModel::turned() const {
    std::map<int, std::string> all;
    for (int i = 0; i < static_cast<int>(elements().length()); ++i) {
        const ControlModel& control = element(static_cast<std::size_t>(i));
        // With the blocks "a" and "b" and parameter 3, the text becomes "a b 3".
        for (const std::string& block : control.blockIds()) all[i] += block + ' ';
        all[i] += std::to_string(control.parameter());
    }
    return all;
}

std::vector<int> PanelModel::elementsInOrder() const {
    std::vector<int> places;
    for (std::size_t i = 0; i < elements().length(); ++i) {
        places.push_back(element(i).getInt("order"));
    }
    int next = 1;
    // The orders 0, 1, 0, all shown, become the places 2, 1, 3: the first control finds 1 taken,
    // the last finds 1 and 2 taken. The answer is then 1, 0, 2. A hidden control without an order
    // keeps place 0 and so sorts to the front.
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (places[i] != 0 || !shows(i)) continue;
        while (std::ranges::count(places, next) > 0) ++next;
        places[i] = next;
    }
    std::vector<int> numbers(places.size());
    std::iota(numbers.begin(), numbers.end(), 0);
    std::ranges::stable_sort(numbers, {},
                             [&](int i) { return places[static_cast<std::size_t>(i)]; });
    return numbers;
}

bool DistortionPanelModel::shows(std::size_t index) const {
    if (element(index).getInt("order") != 0) return true;
    int knobs = 0;  // without an order, up to this one
    // Counts by the stored orders, not by the places that elementsInOrder() is giving out. With
    // room for 2, the third knob without an order is hidden, and one with an order uses up no
    // room.
    for (std::size_t i = 0; i <= index; ++i) {
        if (element(i).getInt("order") == 0 && element(i).getStr("type") == "knob") ++knobs;
    }
    return element(index).getStr("type") == "knob" && knobs <= getInt("showsKnobs");
}
