#pragma once

#include "effects/builder/responses/BinaryFloats.h"
#include "effects/frame/TableFx.h"

/// Takes an FIR of 2048 taps as binary data 0 and hands it back; one that answers late comes back
/// as the one of the same sound that answers soonest. Leaves the signal alone.
class FIRDataCheck final : public TableFx {
public:
    FIRDataCheck();
    void prepareBinaryData(int32_t dataId, const void* data, int32_t size) override;
    /// True when the taps were changed.
    bool setBinaryData(int32_t dataId, const void* data, int32_t size) override;
    int32_t getBinaryDataSize(int32_t id) override { return id == 0 ? m_taps.size() : 0; }
    bool getBinaryData(int32_t id, void* buffer, int32_t bufferSize) override {
        return id == 0 && m_taps.size() > 0 && m_taps.copyTo(buffer, bufferSize);
    }

private:
    BinaryFloats m_taps;  // none until the first come
    bool m_wasLate = false;
};
