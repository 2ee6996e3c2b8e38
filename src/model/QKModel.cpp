/*
 * Stores properties by key, tells listeners of changes and converts models to JSON and back.
 * Setting a value goes through innerSet, which stores it and then triggers the event of that
 * property. Values can be models themselves, so reading by path, describing and deserializing
 * descend into them. Undo steps are tied to the life of the model.
 */
#include "model/QKModel.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <typeinfo>

#include "core/text/numbers.h"

namespace {

std::string classNameOf(const QKModel& model) {
    const char* mangled = typeid(model).name();
    // The demangled name comes from malloc, hence free. If demangling fails, the mangled name has
    // to do.
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : mangled;
}

}  // namespace

// Goes down one level per slash: "a/b/c" gets "a" here and asks that model for "b/c". If a step on
// the way is missing or isn't a model, the result is an empty value.
QKValue QKModel::get(const std::string& path) const {
    const std::size_t slash = path.find('/');
    if (slash == path.npos) return stored(path);
    const QKValue inner = get(path.substr(0, slash));
    return inner.model() ? inner.model()->get(path.substr(slash + 1)) : QKValue();
}

QKValue QKModel::stored(const std::string& key) const {
    const auto found = m_properties.find(key);
    return found == m_properties.end() ? QKValue() : found->second;
}

int32_t QKModel::getInt(const std::string& path) const {
    return toInt(numberIn(get(path).plain()));
}

uint32_t QKModel::getUInt32(const std::string& path) const {
    constexpr double kMost = std::numeric_limits<uint32_t>::max();
    // Clamped before the cast, as casting a double outside the range is undefined: -1 gives 0, and
    // 5000000000 gives 4294967295.
    return static_cast<uint32_t>(std::clamp(numberIn(get(path).plain()), 0.0, kMost));
}

float QKModel::getFloat(const std::string& path) const {
    return static_cast<float>(numberIn(get(path).plain()));
}

void QKModel::set(const std::string& key, const QKValue& value, UndoManager* undo) {
    const QKValue current = undo ? get(key) : QKValue();
    // A key without a value so far gets no undo step, and neither does setting the same value
    // again. The event comes in both cases.
    if (current && current != value) {
        registerUndo(undo, [=, this] { set(key, current, undo); });
    }
    // stored returns a copy, so the old value lives on while listeners are told of it.
    innerSet(key, stored(key), value);
}

void QKModel::set(const QKValues& values) {
    for (const auto& [key, value] : values) set(key, value);
}

void QKModel::innerSet(const std::string& key, const QKValue& from, const QKValue& to) {
    // Stored before the event, so that a listener who reads the property finds the new value.
    silentSet(key, to);
    triggerPropertyChange(key, {{"oldValue", from}, {"newValue", to}});
}

Registration QKModel::on(const std::string& event, Callback callback) {
    return m_events[event].add(std::move(callback));
}

void QKModel::trigger(const std::string& event, const QKValues& arguments) {
    // Looks up with find, since the brackets would make an empty entry for every event that nobody
    // listens to.
    const auto found = m_events.find(event);
    if (found != m_events.end()) found->second.call(event, arguments);
}

Registration QKModel::onPropertyChange(const std::string& key, Callback callback) {
    return on(eventNameOfChangeProperty(key), std::move(callback));
}

void QKModel::triggerPropertyChange(const std::string& key, const QKValues& arguments) {
    trigger(eventNameOfChangeProperty(key), arguments);
}

// The event goes to whoever observes this key, not just to the new callback, and it has no
// "oldValue". The default is passed along in place of a missing value but isn't stored.
Registration QKModel::fireAndObserveOnPropertyChange(const std::string& key, Callback callback,
                                                     const QKValue& withDefault) {
    const QKValue value = get(key);
    Registration registration = onPropertyChange(key, std::move(callback));
    triggerPropertyChange(key, {{"newValue", value ? value : withDefault}});
    return registration;
}

std::string QKModel::description() const {
    Json::Value text(Json::objectValue);
    // An inner model appears as a string that holds its own description.
    for (const auto& [key, value] : m_properties) text[key] = describe(value);
    return formatJson(text);
}

// Goes by the keys of the JSON. Anything but an object is ignored without an error. After a
// failure, the properties set before it keep their new values.
Result<void> QKModel::deserializeJson(const Json::Value& json) {
    if (!json.isObject()) return {};
    for (const std::string& key : json.getMemberNames()) {
        // A model that is already there is filled in place rather than replaced, so its listeners
        // stay with it.
        QKModel* inner = get(key).model();
        if (!inner) {
            set(key, json[key]);
        } else if (auto read = inner->deserializeJson(json[key]); !read) {
            return read;
        }
    }
    return {};
}

Json::Value QKModel::serializeJsonProperties(const std::vector<std::string>& keys) const {
    Json::Value json(Json::objectValue);
    for (const std::string& key : keys) {
        // Keys whose value comes out as null are left out.
        if (Json::Value value = toJson(get(key)); !value.isNull()) json[key] = std::move(value);
    }
    return json;
}

void QKModel::registerUndo(UndoManager* undo, std::function<void()> inverse) {
    if (!undo) return;
    // The undo manager may outlive the model, and the inverse holds a bare pointer to it. Once
    // m_life has expired, the step does nothing.
    undo->registerUndo([inverse = std::move(inverse), life = std::weak_ptr(m_life)] {
        if (!life.expired()) inverse();
    });
}

Json::Value describe(const QKValue& value) {
    return value.model() ? value.model()->description() : value.plain();
}

Json::Value toJson(const QKValue& value) {
    return value.model() ? value.model()->serializeToJson() : value.plain();
}

// Goes by the given keys, unlike QKModel::deserializeJson, so others in the JSON are ignored. A
// null counts as missing.
Result<void> deserialize(const Json::Value& json, const std::vector<std::string>& keys,
                         QKModel& to) {
    for (const std::string& key : keys) {
        const Json::Value& value = member(json, key);
        // An inner model gets its part even if that is null, and decides itself whether this is an
        // error.
        if (QKModel* inner = to.get(key).model()) {
            if (auto read = inner->deserializeJson(value); !read) return read;
        } else if (!value.isNull()) {
            to.set(key, value);
        } else if (to.defaults().contains(key)) {
            return Failure{"for model " + classNameOf(to) + ", json has no prop `" + key + "`"};
        }
    }
    return {};
}
