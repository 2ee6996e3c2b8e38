#pragma once

#include <algorithm>
#include <cstring>

#include "effects/frame/ParamRow.h"

/// An effect whose realtime data are the readings of its meterRows, one float for each.
template <class Base>
class Metered : public Base {
public:
    int32_t realtimeDataSize(int32_t dataId) final {
        const auto rows = this->meterRows();
        return std::ranges::find(rows, dataId, &MeterRow::dataId) != rows.end() ? sizeof(float) : 0;
    }
    bool getRealtimeData(int32_t dataId, void* buffer, int32_t size) final {
        const int32_t needed = realtimeDataSize(dataId);
        if (needed == 0 || !buffer || size < needed) return false;
        const float value = reading(dataId);
        std::memcpy(buffer, &value, sizeof value);
        return true;
    }

protected:
    using Base::Base;
    virtual float reading(int32_t dataId) noexcept = 0;
};

/// A level as a VU meter shows it, from -20 to 3 dB.
constexpr MeterRow vuRow(const char* label, int32_t dataId, const char* card = nullptr) {
    return {.label = label, .dataId = dataId, .empty = -20.0f, .full = 3.0f, .card = card};
}
inline float vuReading(float db) noexcept { return std::clamp(db, -20.0f, 3.0f); }
