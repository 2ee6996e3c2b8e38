#include "app/settings/QKSettingsController.h"

#include <algorithm>
#include <cmath>

#include "app/settings/maskedSettings.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/debugOutput.h"
#include "core/text/numbers.h"

namespace {

SettingsDescription descriptionOf(const std::string& fileName) {
    auto description = readSettingsDescription(fileName);
    if (description) return std::move(*description);
    debugOutput(__FILE__, __LINE__, "%s", description.error().c_str());
    return {};
}

Json::Value valueOf(const SettingsRow& row) {
    if (row.kind == SettingsRow::Masked) return maskedSettings()[row.key];
    const Json::Value& stored = AppPreference::file().value(row.key);
    return stored.isNull() ? row.initial : stored;
}

std::string orElse(const std::function<std::string()>& code, const std::string& text) {
    return code ? code() : text;
}

/// As many decimals as a finger can tell apart.
std::string textOnSlider(const SettingsRow& row, double number) {
    return formatNumber(number, row.maximum - row.minimum < 10.0 ? 2 : 0) + row.unit;
}

}  // namespace

QKSettingsController::QKSettingsController(std::string fileName, const SettingsCode& code)
    : m_fileName(std::move(fileName)), m_code(code), m_description(descriptionOf(m_fileName)) {}

const SettingsRowCode& QKSettingsController::codeOf(const SettingsRow& row) const {
    static const SettingsRowCode none;
    const auto found = m_code.find(row.key);
    return found == m_code.end() ? none : found->second;
}

bool QKSettingsController::isShown(const SettingsRow& row) const {
    const auto& code = codeOf(row).isShown;
    return !code || code();
}

std::vector<SettingsChoice> QKSettingsController::choicesOf(const SettingsRow& row) const {
    const auto& code = codeOf(row).choices;
    return code ? code() : row.choices;
}

std::vector<SettingsCell> QKSettingsController::cells() const {
    std::vector<SettingsCell> cells;
    for (const SettingsRow& row : m_description.rows) {
        if (isShown(row)) cells.push_back(cellOf(row));
    }
    return cells;
}

SettingsCell QKSettingsController::cellOf(const SettingsRow& row) const {
    const SettingsRowCode& code = codeOf(row);
    SettingsCell cell{.row = &row - m_description.rows.data(),
                      .kind = row.kind,
                      .title = orElse(code.title, row.title),
                      .detail = orElse(code.detail, row.detail),
                      .icon = row.icon,
                      .file = row.file,
                      .text = orElse(code.text, row.text)};
    const Json::Value value = valueOf(row);
    switch (row.kind) {
        case SettingsRow::Switch: cell.on = boolIn(value); break;
        case SettingsRow::Text:
        case SettingsRow::Masked: cell.text = orElse(code.text, stringIn(value)); break;
        case SettingsRow::Slider: {
            const double number = std::clamp(numberIn(value), row.minimum, row.maximum);
            cell.position = (number - row.minimum) / (row.maximum - row.minimum);
            cell.text = textOnSlider(row, number);
            break;
        }
        case SettingsRow::Choice:
            for (const SettingsChoice& one : choicesOf(row)) {
                if (stringIn(one.value) == stringIn(value)) {
                    cell.choice = static_cast<int>(cell.choices.size());
                }
                cell.choices.push_back(one.title);
            }
            break;
        default: break;
    }
    return cell;
}

const SettingsRow* QKSettingsController::shownRow(std::ptrdiff_t row) const {
    const auto& rows = m_description.rows;
    return row >= 0 && row < std::ssize(rows) && isShown(rows[row]) ? &rows[row] : nullptr;
}

/// Null for what the row can't take.
Json::Value QKSettingsController::valueFor(const SettingsRow& row,
                                           const Json::Value& edited) const {
    switch (row.kind) {
        case SettingsRow::Switch: return boolIn(edited);
        case SettingsRow::Text:
        case SettingsRow::Masked: return stringIn(edited);
        case SettingsRow::Slider: {
            const double position = numberIn(edited);
            if (!std::isfinite(position)) return {};
            return std::lerp(row.minimum, row.maximum, std::clamp(position, 0.0, 1.0));
        }
        case SettingsRow::Choice: {
            const auto choices = choicesOf(row);
            const auto index = static_cast<std::size_t>(numberIn(edited));
            return index < choices.size() ? choices[index].value : Json::Value();
        }
        default: return {};
    }
}

void QKSettingsController::edit(std::ptrdiff_t at, const Json::Value& to) {
    const SettingsRow* row = shownRow(at);
    const Json::Value value = row ? valueFor(*row, to) : Json::Value();
    if (value.isNull() || value == valueOf(*row)) return;
    if (row->kind == SettingsRow::Masked) {
        maskedSettings()[row->key] = value.asString();
        return;
    }
    AppPreference::file().set(row->key, value);
    AppPreference::announce(row->key);
}

void QKSettingsController::tap(std::ptrdiff_t at) const {
    const SettingsRow* row = shownRow(at);
    if (row && codeOf(*row).tapped) codeOf(*row).tapped();
}
