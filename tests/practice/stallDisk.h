#pragma once

#include <future>

#include "practice/disk/DiskThread.h"

/// The disk thread does nothing while the result lives.
inline std::promise<void> stallDisk() {
    std::promise<void> stall;
    DiskThread::shared()->post([over = stall.get_future().share()] { over.wait(); });
    return stall;
}
