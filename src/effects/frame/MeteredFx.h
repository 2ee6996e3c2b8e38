#pragma once

#include <algorithm>
#include <cstring>

#include "effects/frame/TableFx.h"

/// The scale of a VU meter.
constexpr float onVuScale(float db) noexcept { return std::clamp(db, -20.0f, 3.0f); }
constexpr MeterRow vuMeter(const char* label, int32_t dataId, const char* card = nullptr) {
    return {label, dataId, -20, 3, card};
}
constexpr MeterRow reductionMeter(const char* label, int32_t dataId, const char* card = nullptr) {
    return {label, dataId, 0, -20, card};
}

/// An effect whose realtime data are single floats, with the ids from 0 to `Count` - 1.
template <int Count, class Base = TableFx>
class MeteredFx : public Base {
public:
    bool getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize) final {
        const int32_t size = realtimeDataSize(dataId);
        if (size == 0 || !buffer || bufferSize != size) return false;
        const float read = reading(dataId);
        std::memcpy(buffer, &read, sizeof read);
        return true;
    }
    int32_t realtimeDataSize(int32_t dataId) override {
        return dataId >= 0 && dataId < Count ? sizeof(float) : 0;
    }

protected:
    using Base::Base;
    /// Main thread, under the effect's lock.
    virtual float reading(int32_t dataId) noexcept = 0;
};
