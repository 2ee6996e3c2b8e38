#pragma once

#include <utility>
#include <vector>

#include "core/threads/CppLock.h"
#include "engine/graph/Observable.h"

template <class Item>
class IVectorObserver : public IObserver {
public:
    virtual void OnItemWillInsert(int /*index*/, Item /*item*/) {}
    virtual void OnItemReplaced(int /*index*/, Item /*newItem*/) {}
    virtual void OnItemInserted(int /*index*/, Item /*item*/) {}
    virtual void OnItemRemoved(int /*index*/, Item /*removed*/) {}  // still alive
    virtual void OnItemsExchanged(int /*first*/, int /*second*/) {}
};

template <class Item>
class ObservableVector;

/// A list that the main thread edits while the audio thread walks through it. The lock is held only
/// to put the edited list in place; observers are told, and items deleted, without it. Indexes are
/// the caller's care.
template <class T>
class ObservableVector<T*> : public Observable<IVectorObserver<T*>> {
public:
    virtual void Replace(int index, T* item, bool keepOld) {
        T* old = m_items[static_cast<std::size_t>(index)];
        change([&](auto& items) { items[static_cast<std::size_t>(index)] = item; });
        this->notify(&Observer::OnItemReplaced, index, item);
        if (!keepOld) discard(old);
    }
    /// `index` = count appends.
    virtual void Insert(int index, T* item) {
        this->notify(&Observer::OnItemWillInsert, index, item);
        change([&](auto& items) { items.insert(items.begin() + index, item); });
        this->notify(&Observer::OnItemInserted, index, item);
    }
    virtual void Remove(int index) {
        T* old = m_items[static_cast<std::size_t>(index)];
        change([&](auto& items) { items.erase(items.begin() + index); });
        this->notify(&Observer::OnItemRemoved, index, old);
        discard(old);
    }
    virtual void Exchange(int first, int second) {
        if (first == second) return;
        change([&](auto& items) {
            std::swap(items[static_cast<std::size_t>(first)],
                      items[static_cast<std::size_t>(second)]);
        });
        this->notify(&Observer::OnItemsExchanged, first, second);
    }

    /// For the main thread; the audio thread holds the lock while it looks.
    const std::vector<T*>& items() const noexcept { return m_items; }

    bool ownsItems = false;  // deletes what is removed or replaced

protected:
    /// After every edit, before the observers hear of it.
    virtual void OnListChanged() {}
    /// An item that has left the list.
    virtual void discard(T* item) {
        if (ownsItems) delete item;
    }

    /// `edit` works on a copy of the list.
    template <class Edit>
    void change(const Edit& edit) {
        std::vector<T*> items = m_items;
        edit(items);
        {
            const ScopeLock held(m_lock);
            m_items.swap(items);
        }
        OnListChanged();
    }

    CppLock m_lock;

private:
    using Observer = IVectorObserver<T*>;

    std::vector<T*> m_items;
};
