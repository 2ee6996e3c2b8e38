#pragma once

#include <functional>

/// When the display server goes away, Qt calls exit() from the middle of its work, which would
/// destroy what the sound and the window still use. While this lives, such an exit calls back on
/// the main thread, and the program then ends without destroying anything. There is one.
class LostDisplay {
public:
    explicit LostDisplay(std::function<void()> onLoss);
    ~LostDisplay();
    LostDisplay(const LostDisplay&) = delete;
    LostDisplay& operator=(const LostDisplay&) = delete;
};
