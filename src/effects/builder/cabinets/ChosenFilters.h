#pragma once

#include <utility>

#include "dsp/fades/Crossfade.h"
#include "dsp/filters/FilterChain.h"
#include "dsp/math/inParts.h"

/// The filters of one table row or another: the sound crossfades to those chosen last.
template <std::size_t Most>
class ChosenFilters {
public:
    /// For the current rate. The table that `rows` come from outlives this.
    void choose(std::span<const FilterRow> rows, float gain = 1.0f) noexcept {
        m_filters.choose({rows.data(), rows.size(), gain, g_sampleRate});
    }
    void process(std::span<float> block) noexcept {
        inParts<Filters::kLongest>(block, [this](std::span<float> part) {
            m_filters.process(part, &ChosenFilters::play);
        });
    }

private:
    struct Choice {
        const FilterRow* rows = nullptr;
        std::size_t count = 0;
        float gain = 1.0f;
        float rateHz = 0.0f;
        bool operator==(const Choice&) const = default;
    };
    struct Chain {
        FilterChain<Most> filters;
        bool isSet = false;
    };
    using Filters = Crossfade<Choice, Chain>;

    static void play(const Choice& choice, Chain& chain, std::span<float> sound) noexcept {
        if (!std::exchange(chain.isSet, true)) chain.filters.set({choice.rows, choice.count});
        chain.filters.process(sound);
        if (choice.gain == 1.0f) return;
        for (float& sample : sound) sample *= choice.gain;
    }

    Filters m_filters;
};
