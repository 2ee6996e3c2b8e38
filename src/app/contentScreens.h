#pragma once

#include <algorithm>
#include <iterator>

/// What happens to the place where the player was.
enum class Visit {
    Stays,  // the next start begins here
    Brief,  // goBack() returns to the place before
    Whole,  // the same, and it covers rail and top bar
};

struct ContentScreen {
    int id;            // known to settings, foot controllers and other programs
    const char* name;  // "Chain" is drawn by ChainScreen.qml
    const char* icon;  // in the rail; screens without one are reached from others
    Visit visit;
    int place;  // id of the screen whose place in the rail is lit
};

enum ContentId : int {
    kChainScreen = 0,
    kSongScreen = 1,
    kLooperScreen = 2,
    kTracksScreen = 3,
    kTunerScreen = 4,
    kPresetsScreen = 5,
    kCloudScreen = 6,
    kLiveScreen = 7,
    kSettingsScreen = 8,
};

// clang-format off
/// All screens, in the order of the rail.
inline constexpr ContentScreen kContentScreens[] = {
    // id             name        icon        visit          place
    {kChainScreen,    "Chain",    "chain",    Visit::Stays,  kChainScreen},
    {kSongScreen,     "Song",     "song",     Visit::Stays,  kSongScreen},
    {kLooperScreen,   "Looper",   "looper",   Visit::Stays,  kLooperScreen},
    {kTracksScreen,   "Tracks",   "tracks",   Visit::Stays,  kTracksScreen},
    {kTunerScreen,    "Tuner",    "tuner",    Visit::Stays,  kTunerScreen},
    {kCloudScreen,    "Cloud",    "cloud",    Visit::Brief,  kCloudScreen},
    {kLiveScreen,     "Live",     "live",     Visit::Whole,  kLiveScreen},
    {kSettingsScreen, "Settings", "settings", Visit::Brief,  kSettingsScreen},
    {kPresetsScreen,  "Presets",  "",         Visit::Stays,  kChainScreen},
};
// clang-format on

/// Null for an id that no screen has.
constexpr const ContentScreen* contentScreen(int id) {
    const auto* row = std::ranges::find(kContentScreens, id, &ContentScreen::id);
    return row == std::end(kContentScreens) ? nullptr : row;
}
