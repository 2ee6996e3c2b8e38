// Plays the high E string from the 12th to the 24th fret through effects, and tells the loudest
// tone that nobody played: in dB of the loudest harmonic, its frequency, and the fret. Without keys
// it takes all amps and drives.

#include <cmath>
#include <cstdio>
#include <string_view>

#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"
#include "measure/arguments.h"
#include "measure/falseTones.h"
#include "measure/tone.h"

namespace {

constexpr float kPeak = 0.316f;  // -10 dBFS
constexpr float kSeconds = 1.5f;

struct Worst {
    // Far below what can be measured, so the first fret's tone replaces it.
    FalseTone tone{-1000.0, 0.0};
    int fret = 0;
};

// Reads g_sampleRate for the tones and for their analysis, so the caller must set the rate first.
// One player serves all 13 frets.
Worst worstOf(const EffectEntry& entry) {
    FxPlayer player(entry.key, 64);
    for (const auto& [parameter, value] : startValues(player.fx().parameterRows())) {
        player.fx().setParameter(parameter, value);
    }
    player.settle();
    Worst worst;
    for (int fret = 12; fret <= 24; ++fret) {
        // 329.63 Hz is the open string, and twelve frets double it: fret 12 gives 659.26 Hz, fret
        // 24 gives 1318.52 Hz.
        const float noteHz = 329.63f * std::exp2(static_cast<float>(fret) / 12.0f);
        const auto heard = player.play({sineTone(noteHz, kSeconds, g_sampleRate, kPeak)}, 64);
        const FalseTone tone = loudestFalseTone(heard[0], noteHz, g_sampleRate);
        // Only a louder tone replaces the worst, so of equals the lowest fret stays.
        if (tone.db > worst.tone.db) worst = {tone, fret};
    }
    return worst;
}

void measure(const EffectEntry& entry) {
    std::printf("%s\t%s\t%s", keyOf(entry.category), entry.key, entry.name);
    // Both rates go into one row, in the order of the header's columns. The global rate stays at
    // 32000 afterwards, which does no harm as each call sets it anew.
    for (const float rateHz : {44100.0f, 32000.0f}) {
        g_sampleRate = rateHz;
        const Worst worst = worstOf(entry);
        std::printf("\t%.1f\t%.0f\t%d", worst.tone.db, worst.tone.hz, worst.fret);
    }
    std::printf("\n");
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, "falsetones [KEY...]");
    std::vector<std::string> keys;
    while (arguments.more()) {
        keys.push_back(arguments.next("a key"));
        // All keys are checked before the header is printed, so a wrong one leaves no half table.
        // The loop below dereferences findEffect() on the strength of this.
        if (!findEffect(keys.back())) arguments.fail("no effect has the key " + keys.back());
    }
    // It has a name so that it lives until main ends and covers every measurement.
    const FlushDenormals flush;
    std::printf("category\tkey\tname\tdB at 44.1 kHz\tHz\tfret\tdB at 32 kHz\tHz\tfret\n");
    if (!keys.empty()) {
        for (const std::string& key : keys) measure(*findEffect(key));
        return 0;
    }
    for (const std::string& key : listEffectKeys()) {
        const EffectEntry& entry = *findEffect(key);
        // These tests hold only for the full list; an effect named by its key is measured whatever
        // its category.
        const bool isDriven = entry.category == Category::Amp || entry.category == Category::STOMP;
        if (entry.offered && isDriven) measure(entry);
    }
}
