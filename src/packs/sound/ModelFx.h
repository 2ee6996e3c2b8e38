#pragma once

#include "effects/frame/FxCommon.h"
#include "engine/graph/BufferBank.h"
#include "packs/documents/OlvexBaseModel.h"

/// A user-built amp or pedal as an effect. It hears all channels as one and writes the same to all.
/// The values live in the stages: what is set here is set there.
class ModelFx : public FxCommon {
public:
    explicit ModelFx(std::shared_ptr<OlvexBaseModel> model);

    /// Here, not in setParameter, since the stages have locks of their own.
    void prepareParameter(int32_t index, float value) override {
        m_model->setParameterAtIndex(index, value);
    }
    float getParameter(int32_t index) override { return m_model->getParameterAtIndex(index); }
    std::wstring getParameterText(int32_t index) override;
    std::wstring getParameterText(int32_t index, float value) override;
    /// None while its pack lacks the stages that would hold the values.
    int32_t getParameterCount() override {
        return m_chain.GetBlockCount() > 0 ? m_model->numberOfParameters() : 0;
    }
    ParameterRange getParameterRange(int32_t index) override;
    std::span<const ParamRow> parameterRows() const override { return m_model->parameterRows(); }
    void getChannelType(int32_t* type) override { *type = 2; }

    void onSampleRateChanged() override;
    void reset() override;
    using FxCommon::process;
    void process(const ProcessParam& param) override;

private:
    void play(float** channels, int32_t count, int32_t frames) noexcept;

    const std::shared_ptr<OlvexBaseModel> m_model;
    qk::olvex::SigPathImpl& m_chain;
    BufferBank m_in, m_out;
};
