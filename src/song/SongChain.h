#pragma once

#include <memory>

#include "media/AudioFileReader.h"
#include "media/AudioReadableLoopStream.h"
#include "song/stretch/PhaseVocoder.h"

/// The frames from `start` up to, but without, `end` are repeated.
struct SongLoop {
    bool isOn = false;
    int start = 0;
    int end = 0;
};

/// The way of a song from its file to the read-ahead: reader, loop stage and engine. One thread.
class SongChain : public AudioReadableStreamDecorator {
public:
    /// In two channels at that rate. It reads through the whole file.
    static Result<std::unique_ptr<SongChain>> open(const std::filesystem::path& file, int rateHz);

    PhaseVocoder& engine() { return *m_engine; }
    /// The song's end is missing.
    bool isCut() const { return m_songReader->isCut(); }
    void setLoop(const SongLoop& loop) {
        m_loopStream.setLoop(loop.isOn, loop.start, loop.end - 1);
    }
    /// With `fadesIn`, the sound swells as it does after a jump of the loop.
    void seek(int frame, bool fadesIn);

private:
    explicit SongChain(AudioFileReader::Owned reader);
    /// What the engine reads: the loop stage, cut at the loop's last frame and faded out up to it.
    int getSamples(float** channels, int frames) override;

    AudioFileReader::Owned m_songReader;
    AudioReadableLoopStream m_loopStream;
    std::unique_ptr<PhaseVocoder> m_engine;
};
