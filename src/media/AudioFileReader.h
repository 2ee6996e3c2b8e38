#pragma once

#include <memory>
#include <vector>

#include "media/AudioFileReaderWithoutChangingSampleRate.h"

struct SwrContext;

/// Reads an audio file with the channels and at the rate that the listener wants. After a jump the
/// sound fades in over 6 ms. One thread may seek while another one reads.
class AudioFileReader : public IAudioReadableStream {
public:
    using Owned = std::unique_ptr<AudioFileReader>;

    /// 0 channels or Hz: the file's own.
    static Result<Owned> open(const std::filesystem::path& file, int channels = 0, int rateHz = 0,
                              CutFile cut = CutFile::IsRefused);

    int getPosition() override;
    void setPosition(int frame) override;
    /// The sound is there at once, though there was a jump.
    void skipFade();
    int getLength() override { return m_length; }
    int getChannelCount() override { return m_file->getChannelCount(); }
    int getSampleRate() override { return m_rateHz; }
    bool isCut() const { return m_file->isCut(); }
    int getSamples(float** channels, int frames) override;

private:
    AudioFileReader(AudioFileReaderWithoutChangingSampleRate::Owned file, int rateHz);
    int convert(float** channels, int frames);
    void fadeIn(float** channels, int frames);

    CppLock m_lock;  // around all but the file, which has its own
    const AudioFileReaderWithoutChangingSampleRate::Owned m_file;
    const int m_rateHz;
    const double m_rateRatio;  // to the file's
    const int m_length;
    std::shared_ptr<SwrContext> m_converter;  // none at the file's own rate
    std::vector<std::vector<float>> m_input;  // what the converter is fed with
    int m_position = 0;
    int m_framesToFade = 0;
};
