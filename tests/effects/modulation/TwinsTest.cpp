// Effects that share an engine and a panel still have a voice each.

#include "effects/echoes/playing.h"

namespace {

using namespace playing;
using Twins = playing::Test;

TEST_F(Twins, soundApartAtEqualRateAndDepth) {
    using Unit = std::pair<const char*, Values>;
    std::vector<std::pair<Unit, Unit>> pairs = {
        {{"OlvexMod2.RingMod", {}}, {"Ulvo2.MoogRingModulator", {}}},
        {{"Ulvo2.RotaryRack", {}}, {"Leslie01", {}}},
        {{"Ulvo2.Tremulator", {}}, {"Tremolo", {}}},
    };
    const char* vibes[] = {"MiniVibe", "VANTLE.MicroVibe", "Ulvo2.MicroVibe",
                           "UniVibe",  "VANTLE.UniVibe",   "Ulvo2.UniVibe"};
    // 0.7 becomes 0.609, which with a sweep wider by 2.3 / 2 reaches as far as 0.7 does on the
    // small ones.
    const Values asDeep = {{1, 0.7f * 2.0f / 2.3f}};  // the large ones sweep further
    // The three small ones meet each other and the three large ones, 12 pairs in all; two large
    // ones are not compared.
    for (int a = 0; a < 3; ++a) {
        for (int b = a + 1; b < 6; ++b)
            pairs.push_back({{vibes[a], {}}, {vibes[b], b < 3 ? Values() : asDeep}});
    }
    const Channels guitar{testGuitar(44100.0f)};
    for (const auto& [one, other] : pairs) {
        const auto heard = [&](const Unit& unit) {
            return player(unit.first, unit.second).play(guitar, 64)[0];
        };
        // -12 dB is about a sixteenth of the guitar's energy. Samples are compared one by one, so
        // a shift in time counts as a difference too.
        EXPECT_GT(powerDb(energyApart(heard(one), heard(other)) / energy(guitar[0])), -12.0)
            << one.first << " and " << other.first;
    }
}

}  // namespace
