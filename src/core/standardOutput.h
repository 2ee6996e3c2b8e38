#pragma once

/// As printf. Any thread but the audio thread.
[[gnu::format(printf, 1, 2)]] void printOut(const char* format, ...);

/// While this lives, printOut never waits and never ends the program: a thread of its own writes,
/// and what a paused terminal or a closed pipe doesn't take is dropped. There is one at most.
class BackgroundOutput {
public:
    BackgroundOutput();
    /// Waits a moment for the last lines.
    ~BackgroundOutput();
    BackgroundOutput(const BackgroundOutput&) = delete;
    BackgroundOutput& operator=(const BackgroundOutput&) = delete;
};
