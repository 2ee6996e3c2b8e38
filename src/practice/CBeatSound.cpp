#include "practice/CBeatSound.h"

#include "core/debugOutput.h"
#include "media/AudioFileReader.h"

void CBeatSoundPreset::setSound(Sound sound, std::filesystem::path file) {
    m_sounds[sound].file = std::move(file);
    if (m_rateHz > 0) m_sounds[sound].load(m_rateHz);
}

void CBeatSoundPreset::setSampleRate(int rateHz) {
    m_rateHz = rateHz;
    for (CBeatSound& sound : m_sounds) sound.load(rateHz);
}

const AutoBuffer* CBeatSoundPreset::getSoundBuffer(Sound sound) const noexcept {
    const AutoBuffer& own = m_sounds[sound].buffer;
    const AutoBuffer& buffer = own.size > 0 ? own : m_sounds[Beat].buffer;
    return buffer.size > 0 ? &buffer : nullptr;
}

void CBeatSoundPreset::CBeatSound::load(int rateHz) {
    buffer.release();
    if (file.empty()) return;
    const auto reader = AudioFileReader::open(file, 1, rateHz);
    if (!reader) return debugOutput(__FILE__, __LINE__, "no click: %s", reader.error().c_str());
    buffer.resize((*reader)->getLength());
    for (int at = 0; at < buffer.size;) {
        float* to = buffer.buffer() + at;
        const int count = (*reader)->getSamples(&to, buffer.size - at);
        if (count == 0) break;
        at += count;
    }
}
