#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

#include "core/Result.h"
#include "core/threads/CppLock.h"
#include "media/IAudioReadableStream.h"

class AudioFileDecoder;

/// What becomes of a file whose end is missing, such as a download that broke off.
enum class CutFile { IsRefused, IsPlayed };

/// Reads WAV, AIFF, FLAC, MP3, M4A, AAC, Ogg, Opus and WMA files at their own rate. One thread may
/// seek while another one reads. Damaged places are silent.
class AudioFileReaderWithoutChangingSampleRate : public IAudioReadableStream {
public:
    using Owned = std::unique_ptr<AudioFileReaderWithoutChangingSampleRate>;

    /// 0 channels: the file's own.
    static Result<Owned> open(const std::filesystem::path& file, int channels = 0,
                              CutFile cut = CutFile::IsRefused);
    ~AudioFileReaderWithoutChangingSampleRate() override;

    int getPosition() override;
    void setPosition(int frame) override;
    int getLength() override;
    int getChannelCount() override { return static_cast<int>(m_block.size()); }
    int getSampleRate() override;
    /// The file ends before its header says so.
    bool isCut() const;
    int getSamples(float** channels, int frames) override;

private:
    AudioFileReaderWithoutChangingSampleRate(std::unique_ptr<AudioFileDecoder> decoder,
                                             int channels);
    void decodeBlock();
    int copyBlock(float** channels, int at, int frames);

    CppLock m_lock;  // around the decoder and what came from it
    const std::unique_ptr<AudioFileDecoder> m_decoder;
    std::vector<std::vector<float>> m_block;  // for each channel
    int64_t m_blockStart = 0;
    int64_t m_position = 0;
};
