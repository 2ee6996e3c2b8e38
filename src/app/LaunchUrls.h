#pragma once

#include <QUrl>
#include <filesystem>

#include "app/ContentSwitcher.h"

/// Posted when a song was handed over; its file is the setting "Plugin.Vrill.InitSong".
inline constexpr char kLoadSong[] = "Plugin.Vrill.LoadSong";

/// Takes what the desktop or another program hands over. Main thread.
class LaunchUrls {
public:
    explicit LaunchUrls(ContentSwitcher& content) : m_content(content) {}

    /// Song files are copied and shown in the song player. False for what isn't ours.
    bool open(const QUrl& url);

private:
    bool openSong(const std::filesystem::path& file);

    ContentSwitcher& m_content;
};
