#include "app/song/SongKnob.h"

#include <algorithm>
#include <cmath>

#include "song/CVrillModel.h"

namespace {

constexpr double kSemitones = CVrillModel::kMostSemitones;

/// One decimal unless it is whole, and never "−0".
QString pitchText(double semitones) {
    const double tenths = std::round(10.0 * semitones);
    return (tenths < 0.0 ? "−" : "") + QString::number(std::abs(tenths) / 10.0);
}

struct Law {
    const char* label;
    float (CVrillModel::*get)() const;
    void (CVrillModel::*set)(float);
    double (*fromKnob)(double value);
    double (*toKnob)(double setting);
    QString (*text)(double setting);
};

// In the order of SongKnob::Kind. The speed falls by octaves to the left, and rises evenly to the
// right.
constexpr Law kLaws[] = {
    {"Speed", &CVrillModel::speed, &CVrillModel::setSpeed,
     [](double value) { return value < 0.5 ? std::exp2(4.0 * value - 2.0) : 2.0 * value; },
     [](double speed) { return speed < 1.0 ? (std::log2(speed) + 2.0) / 4.0 : speed / 2.0; },
     [](double speed) -> QString { return QString::number(speed, 'f', 2) + 'x'; }},
    {"Pitch", &CVrillModel::pitch, &CVrillModel::setPitch,
     [](double value) { return (2.0 * value - 1.0) * kSemitones; },
     [](double pitch) { return (pitch / kSemitones + 1.0) / 2.0; }, pitchText},
    {"Volume", &CVrillModel::volume, &CVrillModel::setVolume, [](double value) { return value; },
     [](double volume) { return volume; },
     [](double volume) { return QString::number(volume, 'f', 1); }},
};

}  // namespace

QString SongKnob::label() const { return kLaws[kind].label; }

qreal SongKnob::value() const { return kLaws[kind].toKnob((m_model.*kLaws[kind].get)()); }

QString SongKnob::text() const { return kLaws[kind].text((m_model.*kLaws[kind].get)()); }

void SongKnob::turnTo(qreal value) {
    constexpr double kSteps = 1e5;  // so that steps up and down come back to the very middle
    value = std::round(std::clamp(value, 0.0, 1.0) * kSteps) / kSteps;
    (m_model.*kLaws[kind].set)(static_cast<float>(kLaws[kind].fromKnob(value)));
    emit turned();
}
