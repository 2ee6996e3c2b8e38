#pragma once

#include <future>

#include "practice/disk/DiskThread.h"

/// This disk thread does nothing while the result lives.
inline std::promise<void> stallDisk(DiskThread& disk) {
    std::promise<void> stall;
    disk.post([over = stall.get_future().share()] { over.wait(); });
    return stall;
}
