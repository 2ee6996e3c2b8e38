/*
 * Compares where feet left their pedals with what the effects' parameters read now. Leave forgets
 * the kinds that differ, Return moves the effects that differ back to the foot; between the two,
 * effects can be changed.
 */
#include "engine/chain/Treadles.h"

#include <algorithm>

std::optional<Treadle> treadleOf(CFx& fx) {
    if (!fx.GetEffect()) return {};
    const auto rows = fx.GetEffect()->parameterRows();
    const auto row = std::ranges::find_if(rows, [](const ParamRow& one) { return one.pedal; });
    if (row == rows.end()) return {};
    return Treadle{row->pedal, static_cast<int>(row - rows.begin())};
}

void Treadles::Move(const std::string& kind, float position) {
    // Without this, Return would also pull back a treadle of another kind that was since moved on
    // the screen.
    Leave();
    m_feet[kind] = position;
    Return();
}

void Treadles::Leave() {
    // One effect that differs is enough to drop its kind for all.
    for (const auto& [fx, treadle] : Astray()) m_feet.erase(treadle.kind);
}

void Treadles::Return() {
    for (const auto& [fx, treadle] : Astray()) {
        fx->MoveTreadle(treadle.parameter, m_feet.at(treadle.kind));
    }
}

std::vector<std::pair<CFx*, Treadle>> Treadles::Astray() const {
    std::vector<std::pair<CFx*, Treadle>> found;
    for (int i = 0; i < m_chain.Count() && !m_feet.empty(); ++i) {
        CFx* const fx = m_chain.At(i);
        const auto treadle = treadleOf(*fx);
        if (!treadle || !m_feet.contains(treadle->kind)) continue;
        const bool isThere = fx->GetParameter(treadle->parameter) == m_feet.at(treadle->kind);
        if (!isThere) found.emplace_back(fx, *treadle);
    }
    return found;
}
