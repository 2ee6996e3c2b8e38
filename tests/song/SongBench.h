#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <numbers>

#include "engine/graph/BufferBank.h"
#include "measure/HeapWatch.h"
#include "measure/tone.h"
#include "media/TempFolder.h"
#include "media/wav.h"
#include "song/CVrillModel.h"

inline constexpr int kSongRates[] = {44100, 32000};  // one for each engine

inline float sineAt(double hz, double seconds) {
    return static_cast<float>(0.25 * std::sin(2.0 * std::numbers::pi * hz * seconds));
}

/// A song player without a clock, and what it has played.
class SongBench {
public:
    /// The song's sample at a time, on a channel.
    using Wave = std::function<float(double seconds, int channel)>;

    SongBench(int rateHz, double seconds, const Wave& wave) : rateHz(rateHz) {
        Sound song{rateHz, {2, std::vector<float>(frames(seconds))}};
        for (int c = 0; c < 2; ++c) {
            for (int i = 0; float& sample : song.channels[c])
                sample = wave(double(i++) / rateHz, c);
        }
        EXPECT_TRUE(writeWav(file, song));
        model.PushFormat(format, kAllChanged);
        model.loadSong(file);
        settle();
        EXPECT_TRUE(model.hasSong());
    }

    int frames(double seconds) const { return static_cast<int>(std::lround(seconds * rateHz)); }
    void settle() {
        model.waitForReadAhead();
        model.poll();
    }
    /// One block, whether the read-ahead is ready or not.
    void render() {
        for (int c = 0; c < 2; ++c) {
            m_in[c].resize(block);
            std::ranges::fill(m_in[c].span(), guitar[c]);
        }
        int written = 0;
        {
            const HeapWatch heap;
            written =
                model.Process({.channels = 2, .inputs = m_in.data(), .outputs = m_out.data()});
            heapUses += heap.uses();
        }
        for (int c = 0; c < 2; ++c) {
            std::ranges::copy((written ? m_out : m_in)[c].span(), std::back_inserter(heard[c]));
        }
    }
    void run(double seconds) {
        for (int done = 0; done < frames(seconds); done += block) {
            if (!model.isFed()) model.waitForReadAhead();
            render();
            model.poll();
        }
    }
    std::span<const float> last(double seconds, int channel = 0) const {
        return std::span(heard[channel]).last(frames(seconds));
    }

    const int rateHz;
    SystemParam format{.sampleRate = rateHz, .channels = 2, .routeType = RouteClass::Usb};
    int block = 256;
    std::array<float, 2> guitar = {};
    std::array<std::vector<float>, 2> heard;
    int heapUses = 0;
    const TempFolder folder;
    const std::filesystem::path file = folder / "song.wav";
    CVrillModel model;

private:
    BufferBank m_in;
    BufferBank m_out;
};

/// Of a sine of the same power, against the 0.25 of sineAt.
inline double levelDb(std::span<const float> sound) {
    double power = 1e-20;
    for (const float sample : sound) power += 2.0 * sample * sample / double(sound.size());
    return 10.0 * std::log10(power / (0.25 * 0.25));
}
