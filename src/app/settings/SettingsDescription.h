#pragma once

#include <string>
#include <vector>

#include "core/formats/json.h"

/// One of several values of a setting.
struct SettingsChoice {
    std::string title;
    Json::Value value;
};

/// One row of a pane of settings.
struct SettingsRow {
    enum Kind {
        Group,   // a heading
        Switch,  // true or false
        Slider,  // a number between two others
        Text,    // what the player writes
        Masked,  // a password: shown as dots, and kept in memory only (maskedSettings.h)
        Choice,  // one of several values
        Button,  // does something
        Info,    // only tells
        Page,    // leads to another pane
    };

    Kind kind = Group;
    std::string key;  // of the setting; of the code behind the row
    std::string title;
    std::string detail;  // what it changes, in plain words
    std::string text;    // at the end of an info row
    std::string icon;
    std::string file;     // of a page
    Json::Value initial;  // holds until the player has chosen
    std::vector<SettingsChoice> choices;
    double minimum = 0.0;
    double maximum = 1.0;
    std::string unit;  // behind a slider's number
};

/// A pane of settings as a file describes it.
///
/// The files lie in resources/settings. One is an object with "Title" and "Rows", and a row an
/// object with "Type" (as above) and, where they make sense, "Key", "Title", "Detail", "Text",
/// "Icon", "File", "Default", "Choices" (pairs of title and value), "Minimum", "Maximum" and
/// "Unit".
struct SettingsDescription {
    std::string title;
    std::vector<SettingsRow> rows;
};

/// `name` has neither folder nor extension.
Result<SettingsDescription> readSettingsDescription(const std::string& name);
