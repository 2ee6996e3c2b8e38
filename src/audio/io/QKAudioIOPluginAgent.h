#pragma once

#include "model/QKModel.h"

/// A way for other programs to reach the sound.
class QKAudioIOPluginAgent : public QKModel {
public:
    static constexpr char kConnected[] = "connected";  // whether one does
    static constexpr char kIsHeard[] = "isHeard";      // in place of the guitar

    QKAudioIOPluginAgent() : QKModel({{kConnected, false}, {kIsHeard, false}}) {}
};
