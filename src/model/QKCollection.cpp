/*
 * Edits an ordered list, announces the edits and registers their inverses. Adding goes through
 * insert and removing through take, which change the list and then trigger the event. An inverse
 * is an ordinary edit with the same undo manager, so undoing registers an opposite step in turn.
 */
#include "model/QKCollection.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

void QKCollection::add(const QKValue& item, UndoManager* undo) {
    insert(item, length(), undo, [=, this] { remove(item, undo); });
}

void QKCollection::addAt(const QKValue& item, std::size_t index, UndoManager* undo) {
    // Undoes by index, while add undoes by item: at that moment the list is as it was right after
    // this edit.
    insert(item, index, undo, [=, this] { removeAt(index, undo); });
}

void QKCollection::remove(const QKValue& item, UndoManager* undo) {
    const auto index = indexOf(item);
    // An item that isn't there is no error: nothing is registered and no event comes.
    if (!index) return;
    // Has to come before take: the closure copies the item, and the reference may point into the
    // list itself.
    registerUndo(undo, [=, this] { add(item, undo); });
    take(*index);
}

void QKCollection::removeAt(std::size_t index, UndoManager* undo) {
    // at throws for a bad index while the closure is being made, so neither an undo step nor a
    // change is left behind.
    registerUndo(undo, [=, this, item = at(index)] { addAt(item, index, undo); });
    take(index);
}

void QKCollection::exchange(std::size_t first, std::size_t second, UndoManager* undo) {
    // Both indexes are checked before the swap, so a bad one changes nothing.
    std::swap(m_items.at(first), m_items.at(second));
    registerUndo(undo, [=, this] { exchange(second, first, undo); });
    trigger("exchange", {{"index1", first}, {"index2", second}});
}

void QKCollection::reset(const Items& items, UndoManager* undo) {
    const Items before = std::exchange(m_items, items);  // lives on during the event
    registerUndo(undo, [=, this] { reset(before, undo); });
    trigger("reset");
}

std::optional<std::size_t> QKCollection::indexOf(const QKValue& item) const {
    const auto found = std::ranges::find(m_items, item);
    if (found == m_items.end()) return std::nullopt;
    return static_cast<std::size_t>(found - m_items.begin());
}

std::string QKCollection::description() const {
    Json::Value text(Json::arrayValue);
    for (const QKValue& item : m_items) text.append(describe(item));
    return formatJson(text);
}

Json::Value QKCollection::serializeToJson() const {
    Json::Value json;
    json["items"] = Json::arrayValue;
    for (const QKValue& item : m_items) json["items"].append(toJson(item));
    return json;
}

void QKCollection::insert(const QKValue& item, std::size_t index, UndoManager* undo,
                          std::function<void()> inverse) {
    // Both checks come before registerUndo. Otherwise a refused item would leave an undo step that
    // removes something it never added.
    if (indexOf(item)) throw std::logic_error("not support reorder yet");
    // The length itself is allowed and appends: with 3 items, 0 to 3 will do.
    if (index > length()) throw std::out_of_range("QKCollection");
    registerUndo(undo, std::move(inverse));
    m_items.insert(m_items.begin() + static_cast<std::ptrdiff_t>(index), item);
    trigger("add", {{"item", item}, {"index", index}});
}

void QKCollection::take(std::size_t index) {
    const QKValue item = at(index);  // lives on during the event
    m_items.erase(m_items.begin() + static_cast<std::ptrdiff_t>(index));
    trigger("remove", {{"item", item}, {"index", index}});
}

// Without an "items" array the list stays as it is and that counts as success. Items are added
// without undo to those already there. If one can't be read, the ones before it stay in the list.
Result<void> deserialize(const Json::Value& json, QKCollection& to,
                         const std::function<QKValue(const Json::Value&)>& makeItem) {
    const Json::Value& elements = member(json, "items");
    if (!elements.isArray()) return {};
    for (const Json::Value& element : elements) {
        const QKValue item = makeItem(element);
        if (!item) continue;
        if (item.model()) {
            // Read before it is added, so that listeners to "add" meet a filled model.
            if (auto read = item.model()->deserializeJson(element); !read) return read;
        }
        to.add(item);
    }
    return {};
}
