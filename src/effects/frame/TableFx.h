#pragma once

#include <initializer_list>
#include <span>
#include <vector>

#include "effects/frame/FxCommon.h"

/// An effect that is a table and a few lines. The table answers for labels, texts, ranges, defaults
/// and the stored values; the effect says what a value does (apply) and what happens to the sound
/// (run). The sound is worked on in place, in the output: neighbours may still need the input.
class TableFx : public FxCommon {
public:
    void prepareParameter(int32_t index, float value) final;
    void setParameter(int32_t index, float value) override;
    float getParameter(int32_t index) override { return has(index) ? m_values[index] : 0.0f; }
    std::wstring getParameterText(int32_t index) override;
    std::wstring getParameterText(int32_t index, float value) override;
    int32_t getParameterCount() final { return static_cast<int32_t>(m_rows.size()); }
    ParameterRange getParameterRange(int32_t index) override;
    std::span<const ParamRow> parameterRows() const final { return m_rows; }

    using FxCommon::process;
    void process(const ProcessParam& param) override;

protected:
    /// `rows` outlives the effect: it is a constexpr table. The effect's constructor designs what
    /// depends on the rate, then calls setDefaults.
    explicit TableFx(std::span<const ParamRow> rows) : m_rows(rows), m_values(rows.size(), 0.0f) {}

    /// First step, main thread, without the lock: build what takes long.
    virtual void prepare(int /*param*/, float /*value*/) {}
    /// Second step, under the lock: copy, swap, set a target. The value is already stored.
    virtual void apply(int /*param*/, float /*value*/) {}
    /// One block of one channel, in place.
    virtual void run(std::span<float> /*block*/) noexcept {}

    /// Sets every parameter to its initial value, in the table's order or in the one given.
    void setDefaults() { setDefaults({}); }
    void setDefaults(std::initializer_list<int> order);
    /// Applies stored values again, after a change of rate for instance.
    void applyAll();
    void applyAgain(std::initializer_list<int> order);

    /// Changes a stored value without applying it, for parameters that follow others.
    void store(int param, float value) noexcept {
        m_values[static_cast<std::size_t>(param)] = value;
    }

    std::span<const float> values() const noexcept { return m_values; }
    float value(int param) const noexcept { return m_values[static_cast<std::size_t>(param)]; }
    bool has(int32_t index) const noexcept {
        return index >= 0 && index < static_cast<int32_t>(m_rows.size());
    }

    /// Copies the input to the output and runs `body` on it there, with the fades of a switch
    /// around it. For effects that need more than run() offers, such as the side chain.
    template <class Body>
    void processInPlace(const ProcessParam& param, int32_t channels, Body&& body) {
        for (int32_t c = 0; c < channels; ++c) {
            if (param.ppInputs[c] != param.ppOutputs[c]) {
                std::copy_n(param.ppInputs[c], param.iFrames, param.ppOutputs[c]);
            }
        }
        processBuffersWithBypass(param.ppOutputs, param.ppOutputs, param.iFrames, channels,
                                 std::forward<Body>(body));
    }

private:
    std::span<const ParamRow> m_rows;
    std::vector<float> m_values;
    int32_t m_prepared = -1;  // the index whose next value stands ready
};

/// A TableFx that hears and writes two channels at once.
class StereoFx : public TableFx {
public:
    void getChannelType(int32_t* type) final { *type = 2; }
    using TableFx::process;
    void process(const ProcessParam& param) override;

protected:
    using TableFx::TableFx;
    using TableFx::run;
    /// One block of both channels, in place. `right` is empty when there is only one.
    virtual void run(std::span<float> left, std::span<float> right) noexcept = 0;
};
