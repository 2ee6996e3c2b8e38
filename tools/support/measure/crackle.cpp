#include "measure/crackle.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/fft/RealFft.h"
#include "measure/tone.h"

namespace {

constexpr float kRate = 44100.0f;
constexpr int kPeriod = 100;  // frames of the tone: what aliasing folds back falls on harmonics too
constexpr int kLog2Window = 11;
constexpr int kWindow = 1 << kLog2Window;  // 46 ms
constexpr std::size_t kHop = kWindow / 4;

/// How a control goes from end to end.
struct Pace {
    int steps;
    int stepFrames;
    int block;
};
constexpr Pace kFinger = {100, 704, 64};  // 16 ms a step: as often as a screen tells of a finger
constexpr Pace kEven = {8800, 8, 8};

std::vector<double> makeWindow() {
    std::vector<double> weights(kWindow);
    for (int i = 0; i < kWindow; ++i) {
        weights[static_cast<std::size_t>(i)] =
            blackmanHarris(2.0 * std::numbers::pi * i / kWindow);
    }
    return weights;
}

/// The power of a part of the sound.
struct Loudness {
    double all = 0.0;
    double treble = 0.0;   // from 1.5 kHz on, where the tone itself hides nothing
    double between = 0.0;  // of the treble, what belongs to no harmonic
};

Loudness listen(FftWorkArea& area, std::span<const float> sound) {
    constexpr double kHarmonic = static_cast<double>(kWindow) / kPeriod;  // bins
    constexpr double kNear = 6.0;
    constexpr int kTreble = static_cast<int>(1500.0 * kWindow / kRate);
    static const std::vector<double> window = makeWindow();
    std::vector<double> bins(kWindow);
    std::ranges::transform(window, sound, bins.begin(), std::multiplies<>());
    RealFft::transform(area, 1, bins.data());
    Loudness heard;
    for (int bin = 1; bin < kWindow / 2; ++bin) {
        const double* const wave = &bins[2 * static_cast<std::size_t>(bin)];
        const double power = wave[0] * wave[0] + wave[1] * wave[1];
        heard.all += power;
        if (bin < kTreble) continue;
        heard.treble += power;
        if (std::abs(std::remainder(bin, kHarmonic)) > kNear) heard.between += power;
    }
    return heard;
}

/// Swells in, so that no echo begins with a click of its own.
std::vector<float> swellingTone(int frames) {
    constexpr float kSwell = 8192.0f;
    std::vector<float> tone =
        sineTone(kRate / kPeriod, static_cast<float>(frames) / kRate, kRate, 0.25f);
    for (std::size_t i = 0; i < std::min<std::size_t>(kSwell, tone.size()); ++i) {
        const float angle = std::numbers::pi_v<float> * static_cast<float>(i) / kSwell;
        tone[i] *= 0.5f - 0.5f * std::cos(angle);
    }
    return tone;
}

FxPlayer::Channels turn(std::string_view key, int control, const Pace& pace) {
    constexpr int kBefore = 1 << 15;  // frames until the sound stands
    FxPlayer player(key);
    const ParameterRange range = player.fx().getParameterRange(control);
    player.fx().setParameter(control, range.values[0]);
    player.settle();

    static const FxPlayer::Channels tone{swellingTone(kBefore + 80000)};
    FxPlayer::Channels heard(static_cast<std::size_t>(player.channels()));
    std::size_t at = 0;
    const auto play = [&](int frames) {
        for (int done = 0; done < frames; done += pace.block) {
            player.load(tone, at, pace.block);
            player.process();
            at += static_cast<std::size_t>(pace.block);
            for (std::size_t c = 0; c < heard.size(); ++c) {
                const auto out = player.output(static_cast<int>(c));
                heard[c].insert(heard[c].end(), out.begin(), out.end());
            }
        }
    };
    play(kBefore);
    for (auto& channel : heard) channel.clear();
    for (int step = 1; step <= pace.steps; ++step) {
        const float way = static_cast<float>(step) / static_cast<float>(pace.steps);
        player.fx().setParameter(control, std::lerp(range.values[0], range.values[1], way));
        play(pace.stepFrames);
    }
    return heard;
}

/// The loudest moment, as a share of what would just be heard, and where in the sound it is.
std::pair<double, std::size_t> loudest(const FxPlayer::Channels& sound) {
    // Against silence, at the level of a stage piano; and between overtones, which hide noise.
    constexpr double kInSilence = 1e-7, kAmongOvertones = 3e-3;
    const auto area = FftWorkPool::get(kLog2Window);
    std::vector<std::pair<Loudness, std::size_t>> moments;
    double tone = 1e-12;
    for (const auto& channel : sound) {
        for (std::size_t i = 0; i + kWindow <= channel.size(); i += kHop) {
            moments.emplace_back(listen(*area, std::span(channel).subspan(i, kWindow)), i);
            tone = std::max(tone, moments.back().first.all);
        }
    }
    std::pair<double, std::size_t> most;
    for (const auto& [heard, at] : moments) {
        const double hidden = std::max(kInSilence * tone, kAmongOvertones * heard.treble);
        most = std::max(most, {heard.between / hidden, at + kWindow / 2});
    }
    return most;
}

float toDecibels(double power) { return static_cast<float>(10.0 * std::log10(power + 1e-10)); }

}  // namespace

bool isContinuous(const ParamRow& row) noexcept {
    const bool turns = row.control == Control::Knob || row.control == Control::CentredKnob ||
                       row.control == Control::Fader || row.control == Control::Treadle;
    return turns && row.stops.empty() && row.rangeType == 0;
}

Crackle crackleOf(std::string_view key, int control) {
    const auto [stepped, at] = loudest(turn(key, control, kFinger));
    Crackle crackle{.db = toDecibels(stepped),
                    .position = static_cast<float>(at) / (kFinger.steps * kFinger.stepFrames)};
    if (crackle.db > 0.0f) crackle.evenDb = toDecibels(loudest(turn(key, control, kEven)).first);
    return crackle;
}
