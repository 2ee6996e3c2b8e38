#include "app/chain/PresetSnapshot.h"

#include <algorithm>
#include <utility>

#include "engine/chain/CFxs.h"

PresetSnapshot::Place PresetSnapshot::placeOf(CFx& fx) {
    Place place{fx.GetDescriptorId(), {}};
    for (int i = 0; i < fx.GetParameterCount(); ++i) place.parameters.push_back(fx.GetParameter(i));
    return place;
}

void PresetSnapshot::take(const CFxs& chain) {
    m_places.clear();
    for (int i = 0; i < chain.Count(); ++i) m_places.push_back(placeOf(*chain.At(i)));
}

void PresetSnapshot::renew(const CFxs& chain, int place) {
    const auto at = static_cast<std::size_t>(place);
    if (at < m_places.size()) m_places[at] = placeOf(*chain.At(place));
}

void PresetSnapshot::exchange(int first, int second) {
    const auto count = static_cast<int>(m_places.size());
    if (std::max(first, second) >= count) return;
    std::swap(m_places[static_cast<std::size_t>(first)],
              m_places[static_cast<std::size_t>(second)]);
}

float PresetSnapshot::valueOf(const CFxs& chain, CFx& fx, int parameter) const {
    const auto& fxs = chain.items();
    const auto place = static_cast<std::size_t>(std::ranges::find(fxs, &fx) - fxs.begin());
    const auto at = static_cast<std::size_t>(parameter);
    const bool isKnown = place < m_places.size() &&
                         m_places[place].descriptor == fx.GetDescriptorId() &&
                         at < m_places[place].parameters.size();
    return isKnown ? m_places[place].parameters[at] : fx.GetParameter(parameter);
}
