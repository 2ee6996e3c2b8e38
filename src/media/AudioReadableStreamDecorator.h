#pragma once

#include "media/IAudioReadableStream.h"

/// A stage that changes what another stream gives. Without one, only the position may be asked.
class AudioReadableStreamDecorator : public IAudioReadableStream {
public:
    /// The inner stream stays its owner's, and lives as long as it is set here.
    explicit AudioReadableStreamDecorator(IAudioReadableStream* inner = nullptr) : m_inner(inner) {}
    void setInnerStream(IAudioReadableStream* inner) { m_inner = inner; }

    int getPosition() override { return m_inner ? m_inner->getPosition() : 0; }
    void setPosition(int frame) override {
        if (m_inner) m_inner->setPosition(frame);
    }
    int getLength() override { return m_inner->getLength(); }
    int getChannelCount() override { return m_inner->getChannelCount(); }
    int getSampleRate() override { return m_inner->getSampleRate(); }

protected:
    IAudioReadableStream* m_inner;
};
