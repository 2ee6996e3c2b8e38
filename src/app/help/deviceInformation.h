#pragma once

#include "core/formats/json.h"

class QKAudioIO;

/// What a report of a fault says about this machine: model, processor, memory, disk, system,
/// network address and user. What can't be found out is null. Any thread.
Json::Value deviceInformation();
/// The sound device, its rate and period, and whether it has real-time priority. Main thread.
Json::Value soundInformation(const QKAudioIO& audioIO);
