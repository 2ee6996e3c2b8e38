/*
 * Keeps the tuner's settings in AppPreference and holds no copy of its own. Getters read the store
 * each time and bound what they find. A setter stores its value and announces the key; tell() then
 * has apply() hand all settings to the tuner model, and emits changed. apply() is static, so each
 * TunerController can call it when it is made, without an instance of this class.
 */
#include "screens/tuner/TunerSettings.h"

#include <algorithm>

#include "app/MainController.h"
#include "core/AppPreference.h"

namespace {

constexpr char kA4Hz[] = "Tuner.A4Calibration";
constexpr char kTemperament[] = "Tuner.Temperament";
constexpr char kTransposition[] = "Tuner.Transposition";
constexpr char kDamping[] = "Tuner.NiddleDamping";

// A threshold with its key, its initial value and the model's setter, so that one loop can read or
// apply them all. The order in kThresholds is that of both lists, and gives the index that
// setThreshold() takes.
struct Threshold {
    const char* key;
    float initial;
    void (TunerModel::*set)(float value);

    // Bounded here because setThreshold() stores the value as it comes.
    float value() const {
        return std::clamp(AppPreference::floatValueOf(key, initial), 0.0f, 1.0f);
    }
};
// clang-format off
constexpr Threshold kThresholds[] = {
    {"Tuner.DetectionThreshold",       TunerModel::kDetectionThreshold,       &TunerModel::SetDetectionThreshold},
    {"Tuner.NoHarmonicThreshold",      TunerModel::kNoHarmonicThreshold,      &TunerModel::SetNoHarmonicThreshold},
    {"Tuner.ResetNoHarmonicThreshold", TunerModel::kResetNoHarmonicThreshold, &TunerModel::SetResetNoHarmonicThreshold},
};
// clang-format on

int boundedSetting(const char* key, int initial, int lowest, int highest) {
    // Whole numbers are bounded only on reading: store() writes them as given, so a damping stored
    // as 7 reads as 2.
    return std::clamp(AppPreference::intValueOf(key, initial), lowest, highest);
}

float boundedA4Hz(float hz) { return std::clamp(hz, 400.0f, 500.0f); }

}  // namespace

qreal TunerSettings::a4Hz() { return boundedA4Hz(AppPreference::floatValueOf(kA4Hz, 440.0f)); }
int TunerSettings::temperament() { return boundedSetting(kTemperament, 0, 0, 3); }
int TunerSettings::transposition() { return boundedSetting(kTransposition, 0, -6, 6); }
int TunerSettings::damping() { return boundedSetting(kDamping, 1, 0, 2); }

QList<qreal> TunerSettings::thresholds() {
    QList<qreal> values;
    for (const Threshold& threshold : kThresholds) values += threshold.value();
    return values;
}

QList<qreal> TunerSettings::initialThresholds() {
    QList<qreal> values;
    for (const Threshold& threshold : kThresholds) values += threshold.initial;
    return values;
}

QString TunerSettings::summary() const {
    constexpr const char* kNames[] = {"equal", "Pythagorean", "meantone", "just"};
    // A transposition of 3 adds ", +3", and 0 adds nothing. A hyphen is replaced by a real minus
    // sign.
    const QString transposed =
        transposition() ? QString::asprintf(", %+d", transposition()).replace('-', "−") : "";
    // temperament() lies within 0 to 3, which keeps the index inside the four names; another name
    // needs a higher bound there.
    return QString::asprintf("A = %.1f Hz, %s", a4Hz(), kNames[temperament()]) + transposed;
}

void TunerSettings::setA4Hz(qreal hz) {
    AppPreference::setFloatValue(boundedA4Hz(static_cast<float>(hz)), kA4Hz);
    AppPreference::announce(kA4Hz);
    tell();
}
void TunerSettings::setTemperament(int code) { store(kTemperament, code); }
void TunerSettings::setTransposition(int semitones) { store(kTransposition, semitones); }
void TunerSettings::setDamping(int code) { store(kDamping, code); }

void TunerSettings::setThreshold(int which, qreal value) {
    // An unknown index changes nothing and emits nothing.
    if (which < 0 || which >= std::ssize(kThresholds)) return;
    AppPreference::setFloatValue(static_cast<float>(value), kThresholds[which].key);
    AppPreference::announce(kThresholds[which].key);
    tell();
}

void TunerSettings::store(const char* key, int value) {
    AppPreference::setIntValue(value, key);
    AppPreference::announce(key);
    tell();
}

void TunerSettings::tell() {
    apply();
    emit changed();
}

void TunerSettings::apply() {
    const auto hz = static_cast<float>(a4Hz());
    // Writes the bounded pitch back, so that a stored 600 Hz becomes 500 for whoever reads the key
    // directly. If nothing is stored, the fallback equals hz and nothing is written.
    if (AppPreference::floatValueOf(kA4Hz, hz) != hz) AppPreference::setFloatValue(hz, kA4Hz);
    TunerModel& model = mainController().practice->tuner;
    for (const Threshold& threshold : kThresholds) (model.*threshold.set)(threshold.value());
    Tuner& tuner = model.tuner;
    tuner.SetReferenceFrequency(hz);
    tuner.SetTemperament(temperament());
    tuner.SetTransposition(transposition());
}

// A part of the distance that is left, not of the whole: with damping 1, a needle at 0 that heads
// for 10 cents stands at 2 after one update and at 3.6 after the next.
double TunerSettings::needleSpeed() {
    constexpr double kSpeeds[] = {0.4, 0.2, 0.1};
    return kSpeeds[damping()];
}
