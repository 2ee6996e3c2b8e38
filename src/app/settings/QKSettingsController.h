#pragma once

#include "app/settings/SettingsCode.h"

/// A row as it is to be shown now.
struct SettingsCell {
    std::ptrdiff_t row;  // in the description, where some rows aren't shown
    SettingsRow::Kind kind;
    std::string title;
    std::string detail;
    std::string icon;
    std::string file;
    std::string text;  // what is written in it, or stands at its end
    bool on = false;
    double position = 0.0;  // of a slider, 0 to 1
    std::vector<std::string> choices = {};
    int choice = -1;  // -1: the setting has a value that can't be chosen

    bool operator==(const SettingsCell&) const = default;
};

/// One pane of settings. It reads and writes the settings themselves; whoever follows one is told
/// of every edit. Main thread.
class QKSettingsController {
public:
    /// A file that can't be read gives an empty pane. The code outlives it.
    QKSettingsController(std::string fileName, const SettingsCode& code);

    const std::string& settingFileName() const { return m_fileName; }
    const std::string& title() const { return m_description.title; }
    /// The rows that are shown, from the top.
    std::vector<SettingsCell> cells() const;

    // By the row of a cell: those that are shown may be others by now.

    /// The player has edited it: a switch to true or false, a slider to its position, a text, a
    /// choice to its index.
    void edit(std::ptrdiff_t row, const Json::Value& to);
    /// A button or an info row was tapped.
    void tap(std::ptrdiff_t row) const;

private:
    const SettingsRowCode& codeOf(const SettingsRow& row) const;
    bool isShown(const SettingsRow& row) const;
    /// Null for a row that isn't shown.
    const SettingsRow* shownRow(std::ptrdiff_t row) const;
    std::vector<SettingsChoice> choicesOf(const SettingsRow& row) const;
    SettingsCell cellOf(const SettingsRow& row) const;
    Json::Value valueFor(const SettingsRow& row, const Json::Value& edited) const;

    const std::string m_fileName;
    const SettingsCode& m_code;
    SettingsDescription m_description;
};
