#pragma once

#include "audio/io/QKAudioIO.h"

/// Names and titles of the ports through which other programs play. Their patches know the names;
/// the sender is the one called Input.
struct QKAudiobusPortInfo {
    const char* senderPortName = "DedevEzi_Input";
    const char* senderPortTitle = "Output to Audiobus";
    const char* filterPortName = "DedevEzi_Effect";
    const char* filterPortTitle = "Audio Effect";
    const char* receiverPortName = "DedevEzi_Output";
    const char* receiverPortTitle = "Input from Audiobus";
};

/// Other programs that take our sound, send us theirs, or both. The sound runs as long as one is
/// connected, or records what the card plays.
class QKAudiobus : public QKAudioIOPluginAgent {
public:
    explicit QKAudiobus(QKAudioIO& audioIO) : m_audioIO(audioIO) {}

    /// Looks whether anything has changed.
    void poll();

private:
    QKAudioIO& m_audioIO;
    bool m_isNeeded = false;
};
