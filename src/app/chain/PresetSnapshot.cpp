#include "app/chain/PresetSnapshot.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/text/formatWide.h"
#include "core/text/numbers.h"
#include "engine/chain/CFxs.h"

void PresetSnapshot::take(const CFxs& chain) {
    m_places.clear();
    for (CFx& fx : chain) m_places.push_back(FxState::of(fx));
}

void PresetSnapshot::renew(int place, FxState state) {
    const auto at = static_cast<std::size_t>(place);
    if (at < m_places.size()) m_places[at] = std::move(state);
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
    if (place < m_places.size() && m_places[place].descriptor == fx.GetDescriptor()) {
        const auto& values = m_places[place].values;
        if (const auto known = values.find(parameter); known != values.end()) return known->second;
    }
    return fx.StoredParameter(parameter);
}

void PresetSnapshot::write(XmlElement defaults, const FxValues& fx) {
    XmlElement entry = defaults.add("Fx").set("id", toUtf8(fx.now.descriptor->GetId()));
    for (const auto& [i, value] : fx.defaults.values) {
        if (value == fx.now.values.at(i)) continue;
        entry.add("Parameter").set("index", std::to_string(i)).set("value", formatNumber(value));
    }
}

void PresetSnapshot::readFrom(const XmlElement& root) {
    auto from = m_places.begin();
    for (const XmlElement& entry : root.child("Defaults").children()) {
        const std::wstring id = fromUtf8(entry.attribute("id").value_or(""));
        const auto place = std::find_if(from, m_places.end(), [&](const FxState& one) {
            return one.descriptor->GetId() == id;
        });
        if (place == m_places.end()) continue;  // it isn't here any more
        from = place + 1;
        for (const XmlElement& one : entry.children()) {
            const int index = parseInteger(one.attribute("index").value_or("")).value_or(-1);
            const auto value = parseNumber(one.attribute("value").value_or(""));
            if (!place->values.contains(index)) continue;
            if (!value || !std::isfinite(static_cast<float>(*value))) continue;
            place->values[index] = static_cast<float>(*value);
        }
    }
}
