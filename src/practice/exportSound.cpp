#include "practice/exportSound.h"

#include "dsp/envelopes/OutputCeiling.h"

namespace {

class AsHeard : public IAudioReadableStream {
public:
    AsHeard(IAudioReadableStream& sound, float gain) : m_sound(sound), m_gain(gain) {}

    int getPosition() override { return m_sound.getPosition(); }
    void setPosition(int frame) override { m_sound.setPosition(frame); }
    int getLength() override { return m_sound.getLength(); }
    int getChannelCount() override { return m_sound.getChannelCount(); }
    int getSampleRate() override { return m_sound.getSampleRate(); }
    int getSamples(float** channels, int frames) override {
        const int read = m_sound.getSamples(channels, frames);
        const std::span<float* const> all(channels, static_cast<std::size_t>(getChannelCount()));
        for (float* const channel : all) {
            for (int i = 0; i < read; ++i) channel[i] *= m_gain;
        }
        m_ceiling.process(all, read, getSampleRate(), m_gain);
        return read;
    }

private:
    IAudioReadableStream& m_sound;
    float m_gain;
    OutputCeiling m_ceiling;
};

}  // namespace

Result<void> exportSound(IAudioReadableStream& sound, const std::filesystem::path& file, float gain,
                         const AudioFileWritter::Progress& progress) {
    AsHeard heard(sound, gain);
    return AudioFileWritter().WriteStream(heard, file, progress);
}
