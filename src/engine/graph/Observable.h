#pragma once

#include <functional>
#include <set>
#include <vector>

/// Whoever wants to hear from something observable.
class IObserver {
public:
    virtual void OnObservableWillDie() {}
    virtual ~IObserver() = default;
};

/// Those who want to hear from an object, each once. They are called in the order of their
/// addresses, on the thread that made the change. One may leave, or make another leave, while it is
/// called.
template <class Observer>
class Observable {
public:
    Observable() = default;
    Observable(const Observable&) = delete;
    Observable& operator=(const Observable&) = delete;
    virtual ~Observable() { notify(&Observer::OnObservableWillDie); }

    void addObserver(Observer* observer) { m_observers.insert(observer); }
    /// False when it wasn't there.
    bool removeObserver(Observer* observer) { return m_observers.erase(observer) > 0; }

protected:
    template <class Method, class... Args>
    void notify(Method method, const Args&... args) {
        for (Observer* observer : std::vector(m_observers.begin(), m_observers.end())) {
            if (m_observers.contains(observer)) std::invoke(method, *observer, args...);
        }
    }

private:
    std::set<Observer*> m_observers;
};
