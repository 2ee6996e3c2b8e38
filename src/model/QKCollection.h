#pragma once

#include <optional>

#include "model/QKModel.h"

/// An ordered list of items, mostly models, each in it once. Tells of every edit: "add" and
/// "remove" with "item" and "index", "exchange" with "index1" and "index2", "reset". With an undo
/// manager, an edit can be taken back. An index outside the list throws std::out_of_range, an item
/// that is in it already std::logic_error.
class QKCollection : public QKModel {
public:
    using Items = std::vector<QKValue>;

    void add(const QKValue& item, UndoManager* undo = nullptr);
    void addAt(const QKValue& item, std::size_t index, UndoManager* undo = nullptr);
    /// Undoing this one puts the item at the end.
    void remove(const QKValue& item, UndoManager* undo = nullptr);
    void removeAt(std::size_t index, UndoManager* undo = nullptr);
    void exchange(std::size_t first, std::size_t second, UndoManager* undo = nullptr);
    void reset(const Items& items, UndoManager* undo = nullptr);

    std::size_t length() const { return m_items.size(); }
    const QKValue& at(std::size_t index) const { return m_items.at(index); }
    std::optional<std::size_t> indexOf(const QKValue& item) const;
    const Items& toArray() const { return m_items; }

    std::string description() const override;
    /// {"items": [...]}
    Json::Value serializeToJson() const override;

private:
    void insert(const QKValue& item, std::size_t index, UndoManager* undo,
                std::function<void()> inverse);
    void take(std::size_t index);

    Items m_items;
};

/// Makes an item for each element of "items" and lets it read the element. Elements for which the
/// factory has nothing are left out.
Result<void> deserialize(const Json::Value& json, QKCollection& to,
                         const std::function<QKValue(const Json::Value&)>& makeItem);
