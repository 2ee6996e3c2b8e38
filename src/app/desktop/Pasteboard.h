#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "core/Result.h"

struct PasteboardItem {
    std::string type;  // a MIME type on the general pasteboard; a plain file name on a named one
    std::string data;
};

/// A place where programs leave data for each other.
class Pasteboard {
public:
    /// The desktop's clipboard, which holds one item of each type and dies with the program that
    /// filled it. Main thread only.
    static Pasteboard general() { return Pasteboard({}); }
    /// The folder "pasteboards/NAME" beside the program's own data, with a file "INDEX/TYPE" for
    /// each item. It outlives every program. Any thread.
    static Pasteboard named(const std::string& name);

    /// Replaces all that it holds, whole or not at all.
    Result<void> setItems(const std::vector<PasteboardItem>& items);
    void clear();

    bool has(const std::string& type) const;
    /// The first item of a type.
    std::optional<std::string> data(const std::string& type) const;
    /// All items of a type, in their order; none if one of them can't be read.
    std::vector<std::string> allData(const std::string& type) const;

private:
    explicit Pasteboard(std::optional<std::filesystem::path> folder)
        : m_folder(std::move(folder)) {}
    std::vector<std::filesystem::path> filesOf(const std::string& type) const;

    std::optional<std::filesystem::path> m_folder;  // none for the general one
};
