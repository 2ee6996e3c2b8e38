#pragma once

#include <QUrl>
#include <filesystem>

#include "app/BackgroundJob.h"
#include "app/ContentSwitcher.h"

/// Posted when a song was handed over; its file is the setting kInitSong.
inline constexpr char kLoadSong[] = "Plugin.Vrill.LoadSong";
inline constexpr char kInitSong[] = "Plugin.Vrill.InitSong";
/// Posted when a file that was handed over isn't taken: "text" tells the player why.
inline constexpr char kFileRefused[] = "FileRefused";

/// Takes what the desktop or another program hands over. Main thread.
class LaunchUrls {
public:
    explicit LaunchUrls(ContentSwitcher& content) : m_content(content) {}

    /// Song files are copied in the background, and then played. False for what isn't ours.
    bool open(const QUrl& url);

    /// Sees every address first, and answers whether it brings an amp or a pedal.
    std::function<bool(const QUrl&)> importPack;
    /// Sees the others, and answers whether a sign-in in the browser has ended with it.
    std::function<bool(const QUrl&)> signIn;

private:
    bool openSong(const std::filesystem::path& file);

    ContentSwitcher& m_content;
    BackgroundJob m_copy;
};
