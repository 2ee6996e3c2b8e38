/*
 * Translates between a Figure and its word through one table, which is indexed by the enumerator's
 * value one way and searched the other way.
 */
#include "effects/Figure.h"

#include <algorithm>
#include <iterator>

namespace {

// clang-format off
constexpr const char* kWords[] = {
    "gate", "compressor", "boost", "overdrive", "distortion", "fuzz", "equaliser", "wah",
    "chorus", "flanger", "phaser", "rotary", "tremolo", "delay", "echo", "ping pong", "room", "hall", "plate", "spring",
    "reverb", "pitch sweep", "pitch dive", "octave pair", "octave stack", "octave below", "divider", "divider round",
    "harmony", "synth", "guitar body", "guitar string", "other",
    "cabinet 1", "cabinet 2", "cabinet 4",
    "clean", "crunch", "high gain", "bass", "acoustic",
};
// clang-format on
static_assert(std::size(kWords) == static_cast<std::size_t>(Figure::Acoustic) + 1);

}  // namespace

const char* wordOf(Figure figure) { return kWords[static_cast<std::size_t>(figure)]; }

Figure figureNamed(std::string_view word) {
    // Compares text, not pointers, and needs an exact match. The place found is the value: "boost"
    // stands at index 2, which is Figure::Boost.
    const auto found = std::ranges::find(kWords, word);
    return found == std::end(kWords) ? Figure::Other : static_cast<Figure>(found - kWords);
}
