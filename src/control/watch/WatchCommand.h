#pragma once

#include <optional>
#include <string>

#include "core/formats/json.h"

/// A request of the watch, or a reply: one of nine record classes, sent as a keyed archive.
struct WatchCommand {
    std::string className = "QKBaseCommand";
    std::string groupName = "GROUP_BASE";
    std::string cmdID = "WATCH_CMDID_GENERAL";
    /// By their keys in the archive: numbers, bools, texts and lists of texts.
    Json::Value fields = {};

    /// The binary property list {"WATCH_COMMAND": the archive}.
    std::string payload() const;
    /// From a stranger. Nothing unless it is a record whose numbers are all finite.
    static std::optional<WatchCommand> fromPayload(std::string_view bytes);
};
