#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "core/Result.h"
#include "core/events/Observers.h"
#include "model/QKValue.h"
#include "model/UndoManager.h"

/// An object whose state is a set of named properties. Every change is an event, "change:" and the
/// property's name, with "oldValue" and "newValue"; subclasses have events of their own. Main
/// thread.
class QKModel {
public:
    using Callback = std::function<void(const std::string& event, const QKValues& arguments)>;

    explicit QKModel(QKValues defaults = {})
        : m_defaults(std::move(defaults)), m_properties(m_defaults) {}
    virtual ~QKModel() = default;
    QKModel(const QKModel&) = delete;
    QKModel& operator=(const QKModel&) = delete;

    const QKValues& defaults() const { return m_defaults; }

    /// "sigPath/blocks" is the property "blocks" of the model "sigPath". Subclasses that keep a
    /// property elsewhere answer for it here.
    virtual QKValue get(const std::string& path) const;
    std::string getStr(const std::string& path) const { return stringIn(get(path).plain()); }
    int32_t getInt(const std::string& path) const;
    uint32_t getUInt32(const std::string& path) const;
    float getFloat(const std::string& path) const;
    bool getBool(const std::string& path) const { return boolIn(get(path).plain()); }

    /// Tells about the property even if the value is the same. The key is no path. With an undo
    /// manager, a value that replaces another one can be taken back.
    void set(const std::string& key, const QKValue& value, UndoManager* undo = nullptr);
    void set(const QKValues& values);
    void silentSet(const std::string& key, const QKValue& value) { m_properties[key] = value; }

    /// Calls back until the result is let go of.
    [[nodiscard]] Registration on(const std::string& event, Callback callback);
    void trigger(const std::string& event, const QKValues& arguments = {});
    static std::string eventNameOfChangeProperty(const std::string& key) { return "change:" + key; }
    [[nodiscard]] Registration onPropertyChange(const std::string& key, Callback callback);
    void triggerPropertyChange(const std::string& key, const QKValues& arguments);
    /// Tells everyone who follows the property, the new one too, of the value that it has now.
    [[nodiscard]] Registration fireAndObserveOnPropertyChange(const std::string& key,
                                                              Callback callback,
                                                              const QKValue& withDefault);

    /// A text for the log: its properties. Models among them describe themselves.
    virtual std::string description() const;

    /// Null for a model that isn't stored.
    virtual Json::Value serializeToJson() const { return {}; }
    /// Models inside this one read their own part.
    virtual Result<void> deserializeJson(const Json::Value& json);

protected:
    /// Every change comes through here. Overrides act on it, and call this one to store it.
    virtual void innerSet(const std::string& key, const QKValue& from, const QKValue& to);

    Json::Value serializeJsonProperties(const std::vector<std::string>& keys) const;

    /// Registers an inverse that is forgotten when this model dies first.
    void registerUndo(UndoManager* undo, std::function<void()> inverse);

private:
    QKValue stored(const std::string& key) const;

    const QKValues m_defaults;
    QKValues m_properties;
    std::map<std::string, Observers<std::string, QKValues>> m_events;
    const std::shared_ptr<bool> m_life = std::make_shared<bool>();
};

/// What a description says of a value.
Json::Value describe(const QKValue& value);

/// The JSON form of a value, or null if it has none.
Json::Value toJson(const QKValue& value);

/// Reads these properties from a JSON object. Fails at the first that has a default in the model,
/// but no value in the object.
Result<void> deserialize(const Json::Value& json, const std::vector<std::string>& keys,
                         QKModel& to);
