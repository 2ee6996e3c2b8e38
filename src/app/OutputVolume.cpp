#include "app/OutputVolume.h"

#include <cmath>

#include "audio/render/volumeToDb.h"
#include "core/text/numbers.h"

void OutputVolume::setOutputVolumeToValue(float value) {
    m_engine.setVolume(value);
    changed.call();
}

float OutputVolume::volumeInDb() const { return volumeToDb(value()); }

std::string OutputVolume::text() const {
    const float db = volumeInDb();
    return (db < -0.05f ? "−" : "") + formatNumber(std::abs(db), 1) + " dB";
}
