#include "screens/tuner/TunerSettings.h"

#include <algorithm>

#include "app/MainController.h"
#include "core/AppPreference.h"

namespace {

constexpr char kA4Hz[] = "Tuner.A4Calibration";
constexpr char kTemperament[] = "Tuner.Temperament";
constexpr char kTransposition[] = "Tuner.Transposition";
constexpr char kDamping[] = "Tuner.NiddleDamping";

int boundedSetting(const char* key, int initial, int lowest, int highest) {
    return std::clamp(AppPreference::intValueOf(key, initial), lowest, highest);
}

float boundedA4Hz(float hz) { return std::clamp(hz, 400.0f, 500.0f); }

}  // namespace

qreal TunerSettings::a4Hz() { return boundedA4Hz(AppPreference::floatValueOf(kA4Hz, 440.0f)); }
int TunerSettings::temperament() { return boundedSetting(kTemperament, 0, 0, 3); }
int TunerSettings::transposition() { return boundedSetting(kTransposition, 0, -6, 6); }
int TunerSettings::damping() { return boundedSetting(kDamping, 1, 0, 2); }

QString TunerSettings::summary() const {
    constexpr const char* kNames[] = {"equal", "Pythagorean", "meantone", "just"};
    const QString transposed =
        transposition() ? QString::asprintf(", %+d", transposition()).replace('-', "−") : "";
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
    Tuner& tuner = mainController().practice->tuner.tuner;
    tuner.SetReferenceFrequency(static_cast<float>(a4Hz()));
    tuner.SetTemperament(temperament());
    tuner.SetTransposition(transposition());
}

double TunerSettings::needleSpeed() {
    constexpr double kSpeeds[] = {0.4, 0.2, 0.1};
    return kSpeeds[damping()];
}
