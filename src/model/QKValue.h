#pragma once

#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "core/formats/json.h"

class QKModel;

/// What a property holds: a plain value (number, text, list...), another model, or nothing.
class QKValue {
public:
    QKValue() = default;
    template <class Plain>
    requires std::constructible_from<Json::Value, Plain> QKValue(Plain&& plain)
        : m_plain(std::forward<Plain>(plain)) {}
    template <class Model>
    requires std::convertible_to<Model*, QKModel*> QKValue(std::shared_ptr<Model> model)
        : m_model(std::move(model)) {}

    /// Whether there is anything.
    explicit operator bool() const { return m_model || !m_plain.isNull(); }
    /// Null for a model.
    const Json::Value& plain() const { return m_plain; }
    /// Null for a plain value.
    QKModel* model() const { return m_model.get(); }
    template <class Model>
    std::shared_ptr<Model> as() const {
        return std::dynamic_pointer_cast<Model>(m_model);
    }

    /// Numbers are equal whatever their type; models only to themselves.
    friend bool operator==(const QKValue& a, const QKValue& b) {
        if (a.m_plain.isNumeric() && b.m_plain.isNumeric()) {
            return a.m_plain.asDouble() == b.m_plain.asDouble();
        }
        return a.m_model == b.m_model && a.m_plain == b.m_plain;
    }

private:
    Json::Value m_plain;
    std::shared_ptr<QKModel> m_model;
};

/// Values by name: the properties of a model, or what an event has to say.
using QKValues = std::map<std::string, QKValue>;
