#pragma once

#include <vector>

#include "app/ContentSwitcher.h"
#include "app/OutputVolume.h"

/// Posted when the tuner is to come or go on the stage screen, which has its own.
inline constexpr char kToggleStageTuner[] = "LiveView.ToggleTuner";

/// What foot controllers, MIDI and other programs can do with the application as a whole: the
/// events "Main.Volume" and "Tuner.Toggle", and commands in system-exclusive messages. It also
/// follows "ShowCloudNavigationView" and "DismissCloudNavigationView".
class MainEvents {
public:
    MainEvents(OutputVolume& volume, ContentSwitcher& content);
    ~MainEvents();
    MainEvents(const MainEvents&) = delete;
    MainEvents& operator=(const MainEvents&) = delete;

private:
    void toggleTuner(int how);

    ContentSwitcher& m_content;
    std::vector<Registration> m_observers;
};
