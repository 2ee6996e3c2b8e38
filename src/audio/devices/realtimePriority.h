#pragma once

#include <cstdint>

/// Whether the thread of this process goes before all ordinary ones.
bool isRealtimeThread(int32_t threadId);
/// Lets it, if the machine's limits or its RealtimeKit allow that. May take some milliseconds. For
/// one thread at a time.
bool makeRealtime(int32_t threadId);
