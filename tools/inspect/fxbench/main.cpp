// What effects cost: nanoseconds per frame, times real time, the worst block in percent of its
// duration, and the cost in plain biquads timed in the same run.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <limits>
#include <numeric>
#include <vector>

#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"
#include "measure/arguments.h"
#include "measure/guitar.h"
#include "measure/plainBiquad.h"

namespace {

constexpr int kTurns = 20;

/// Keeps each block's best time: what is left is the effect's own work, not the machine's pauses.
class Stopwatch {
public:
    explicit Stopwatch(std::size_t blocks)
        : m_best(blocks, std::numeric_limits<double>::infinity()) {}

    template <class Work>
    void time(std::size_t block, Work&& work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        const std::chrono::duration<double, std::nano> taken =
            std::chrono::steady_clock::now() - start;
        m_best[block] = std::min(m_best[block], taken.count());
    }
    double mean() const {
        return std::accumulate(m_best.begin(), m_best.end(), 0.0) /
               static_cast<double>(m_best.size());
    }
    double worst() const { return *std::ranges::max_element(m_best); }

private:
    std::vector<double> m_best;  // ns
};

void measure(const std::string& key, const FxPlayer::Channels& guitar, int frames) {
    FxPlayer player(key, frames);
    player.setInPlace(true);
    player.settle();

    const std::size_t blocks = guitar[0].size() / static_cast<std::size_t>(frames);
    Stopwatch effect(blocks), biquad(blocks);
    std::vector<float> work(static_cast<std::size_t>(frames));
    float state[4] = {};
    for (int turn = 0; turn < kTurns; ++turn) {
        for (std::size_t i = 0; i < blocks; ++i) {
            player.load(guitar, i * static_cast<std::size_t>(frames), frames);
            std::ranges::copy(player.input(0), work.begin());
            effect.time(i, [&] { player.process(); });
            biquad.time(i, [&] { plainBiquad(work, state); });
        }
    }
    const double blockNs = 1e9 * frames / g_sampleRate;
    std::printf("%s\t%.1f\t%.0f\t%.2f\t%.1f\n", key.c_str(), effect.mean() / frames,
                blockNs / effect.mean(), 100.0 * effect.worst() / blockNs,
                effect.mean() / biquad.mean());
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, "fxbench [--rate HZ] [--block N] [KEY...]");
    int frames = 64;
    while (const auto option = arguments.nextOption()) {
        if (*option == "--rate") {
            g_sampleRate = static_cast<float>(arguments.wholeNumber(8000, 384000));
        } else if (*option == "--block") {
            frames = arguments.wholeNumber(1, 65536);
        } else {
            arguments.fail("unknown option " + *option);
        }
    }
    std::vector<std::string> keys;
    while (arguments.more()) {
        keys.push_back(arguments.next("a key"));
        if (!findEffect(keys.back())) arguments.fail("no effect has the key " + keys.back());
    }

    const FlushDenormals flush;
    FxPlayer::Channels guitar{testGuitar(g_sampleRate)};
    // Effects that spread their work over many blocks meet the same one at the same note each turn.
    const std::size_t round = 128 * static_cast<std::size_t>(frames);
    guitar[0].resize(std::max<std::size_t>(1, guitar[0].size() / round) * round);
    for (const std::string& key : keys.empty() ? listEffectKeys() : keys) {
        measure(key, guitar, frames);
    }
}
