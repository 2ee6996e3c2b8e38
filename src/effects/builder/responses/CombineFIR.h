#pragma once

#include "effects/builder/cabinets/cabinetList.h"
#include "effects/frame/FxCommon.h"

/// Not for sound, but for impulse responses: takes one (binary data 0) and gives back what it is
/// behind a cabinet, or behind a second one (1). Unlike everywhere else, sizes count floats; so
/// its data can't pass through a MultiChannelFx, which copies bytes.
///
/// Parameters are only written: 0 the cabinet, by its code; 1 above 0.5 combines the two responses.
/// After process the result can be read. It is calculated then, and never on the audio thread.
class CombineFIR final : public FxCommon {
public:
    void setParameter(int32_t index, float value) override;
    int32_t getParameterCount() override { return 0; }

    bool setBinaryData(int32_t dataId, const void* data, int32_t count) override;
    int32_t getBinaryDataSize(int32_t dataId) override;
    bool getBinaryData(int32_t dataId, void* buffer, int32_t count) override;

    /// The signal passes.
    void process(const ProcessParam& param) override;

private:
    using Response = std::vector<float>;

    const Response& result();
    Response behindCabinet() const;

    Response m_first = Response(2048);
    Response m_second;
    Response m_result = Response(512);
    const ListedCabinet* m_cabinet = listedCabinet(0);
    bool m_combinesTwo = false;
    bool m_isAsked = false;
};
