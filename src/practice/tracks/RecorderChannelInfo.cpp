#include "practice/tracks/RecorderChannelInfo.h"

#include <algorithm>

#include "dsp/math/gain.h"

namespace {

/// A straight piece of the taper: dB = slope * position - offset.
struct Segment {
    float aboveDb;
    float abovePosition;
    float slope;
    float offset;
};
constexpr Segment kTaper[] = {
    {-10.0f, 0.55f, 44.44f, 34.44f},
    {-40.0f, 0.22f, 90.0f, 60.0f},
    {-60.0f, 0.1f, 166.6f, 76.6f},
    {-99.99f, 0.0f, 399.99f, 99.99f},
};

}  // namespace

float RecorderChannelInfo::gain(int channel) const noexcept {
    return volumechannel * std::min(1.0f, channel == 0 ? 1.0f - panchannel : 1.0f + panchannel);
}

bool isAudible(const RecorderChannels& channels, int track) noexcept {
    const bool anySolo = std::ranges::any_of(channels, &RecorderChannelInfo::Sdown);
    return !channels[track].Mdown && (!anySolo || channels[track].Sdown);
}

float faderPositionOf(float gain) noexcept {
    const float db = gainToDb(gain);
    for (const Segment& segment : kTaper) {
        if (db > segment.aboveDb) return std::min(1.0f, (db + segment.offset) / segment.slope);
    }
    return 0.0f;
}

float faderDbAt(float position) noexcept {
    for (const Segment& segment : kTaper) {
        if (position > segment.abovePosition) return segment.slope * position - segment.offset;
    }
    return kTaper[3].aboveDb;
}
