#include "app/song/SongKnob.h"

#include <algorithm>
#include <cmath>

#include "song/CVrillModel.h"

namespace {

constexpr double kSemitones = CVrillModel::kMostSemitones;

// The pitch rests at each whole semitone over this part of the way to the next.
constexpr double kRest = 0.4;
// A finger that turns it further than this, just past half a semitone, goes by whole ones.
constexpr double kFineTurn = 0.52 / (2.0 * kSemitones);

double wayAt(double value) { return (2.0 * value - 1.0) * kSemitones; }

/// In tenths, as they are shown.
double semitonesAt(double value) {
    const double way = wayAt(value);
    const double whole = std::round(way);
    const double beyond = std::max(0.0, std::abs(way - whole) - 0.5 * kRest) / (1.0 - kRest);
    return std::round(10.0 * (whole + std::copysign(beyond, way - whole))) / 10.0;
}

double knobAt(double semitones) {
    const double whole = std::round(semitones), beyond = semitones - whole;
    const double rest = beyond == 0.0 ? 0.0 : std::copysign(0.5 * kRest, beyond);
    return ((whole + rest + beyond * (1.0 - kRest)) / kSemitones + 1.0) / 2.0;
}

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
    {"Pitch", &CVrillModel::pitch, &CVrillModel::setPitch, semitonesAt, knobAt, pitchText},
    {"Volume", &CVrillModel::volume, &CVrillModel::setVolume, [](double value) { return value; },
     [](double volume) { return volume; },
     [](double volume) { return QString::number(volume, 'f', 1); }},
};

}  // namespace

QString SongKnob::label() const { return kLaws[kind].label; }

/// Where it was turned to, or where the model's setting belongs.
qreal SongKnob::value() const {
    return setting() == m_turnedInto ? m_turnedTo : kLaws[kind].toKnob(setting());
}

QString SongKnob::text() const { return kLaws[kind].text(setting()); }

float SongKnob::setting() const { return (m_model.*kLaws[kind].get)(); }

void SongKnob::turnTo(qreal value) {
    constexpr double kSteps = 1e5;  // so that steps up and down come back to the very middle
    value = std::round(std::clamp(value, 0.0, 1.0) * kSteps) / kSteps;
    m_turnedTo = value;
    const bool isByWholes = kind == Pitch && std::abs(value - m_heldAt) > kFineTurn;
    m_turnedInto =
        static_cast<float>(isByWholes ? std::round(wayAt(value)) : kLaws[kind].fromKnob(value));
    (m_model.*kLaws[kind].set)(m_turnedInto);
    emit changed();
    emit turned();
}

void SongKnob::hold(bool isHeld) {
    m_heldAt = isHeld ? value() : qQNaN();
    if (!isHeld) m_turnedInto = qQNaN();
    emit changed();
}
