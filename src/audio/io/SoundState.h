#pragma once

#include <cstddef>

/// What the sound is doing, and what leads from one to the other.
enum class SoundState {
    Off,      // nobody wants sound
    Seeking,  // wanted, but there is no device yet
    Playing,
    Interrupted,  // the device went; the sound comes back with the next
    Resting,      // the window is minimised; the sound comes back with it
};
enum class SoundEvent {
    Start,
    Stop,
    Found,  // a device that is open
    Lost,   // the device went while it played
    Hide,   // the window was minimised, and nobody else listens
    Show,
};

constexpr SoundState afterEvent(SoundState state, SoundEvent event) {
    using enum SoundState;
    // clang-format off
    constexpr SoundState kNext[][6] = {
        //               Start    Stop         Found    Lost         Hide     Show
        /*Off*/         {Seeking, Off,         Off,     Off,         Resting, Off},
        /*Seeking*/     {Seeking, Off,         Playing, Seeking,     Resting, Seeking},
        /*Playing*/     {Playing, Off,         Playing, Interrupted, Resting, Playing},
        /*Interrupted*/ {Seeking, Interrupted, Playing, Interrupted, Resting, Interrupted},
        /*Resting*/     {Seeking, Resting,     Resting, Resting,     Resting, Seeking},
    };
    // clang-format on
    return kNext[static_cast<std::size_t>(state)][static_cast<std::size_t>(event)];
}

/// The property "active" of the audio I/O.
constexpr bool isActive(SoundState state) {
    return state == SoundState::Seeking || state == SoundState::Playing;
}
