#pragma once

#include "model/QKModel.h"

/// A way for other programs to reach the sound. "connected" tells whether one does.
class QKAudioIOPluginAgent : public QKModel {
public:
    QKAudioIOPluginAgent() : QKModel({{"connected", false}}) {}
};
