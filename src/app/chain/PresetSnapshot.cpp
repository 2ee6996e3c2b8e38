#include "app/chain/PresetSnapshot.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/text/formatWide.h"
#include "core/text/numbers.h"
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

void PresetSnapshot::renew(const CFxs& chain, int place, std::vector<float> values) {
    renew(chain, place);
    const auto at = static_cast<std::size_t>(place);
    if (at < m_places.size()) m_places[at].parameters = std::move(values);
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

void PresetSnapshot::writeInto(XmlElement root, const CFxs& chain) const {
    XmlElement all = root.add("Defaults");
    for (int place = 0; place < chain.Count(); ++place) {
        CFx& fx = *chain.At(place);
        XmlElement entry = all.add("Fx").set("id", toUtf8(fx.GetDescriptorId()));
        for (int i = 0; i < fx.GetParameterCount(); ++i) {
            const float value = valueOf(chain, fx, i);
            if (value == fx.GetParameter(i)) continue;
            entry.add("Parameter")
                .set("index", std::to_string(i))
                .set("value", formatNumber(value));
        }
    }
}

void PresetSnapshot::readFrom(const XmlElement& root) {
    auto from = m_places.begin();
    for (const XmlElement& entry : root.child("Defaults").children()) {
        const std::wstring id = fromUtf8(entry.attribute("id").value_or(""));
        const auto place = std::ranges::find(from, m_places.end(), id, &Place::descriptor);
        if (place == m_places.end()) continue;  // it isn't here any more
        from = place + 1;
        for (const XmlElement& one : entry.children()) {
            const int index = parseInteger(one.attribute("index").value_or("")).value_or(-1);
            const auto value = parseNumber(one.attribute("value").value_or(""));
            if (index < 0 || index >= std::ssize(place->parameters)) continue;
            if (!value || !std::isfinite(static_cast<float>(*value))) continue;
            place->parameters[static_cast<std::size_t>(index)] = static_cast<float>(*value);
        }
    }
}
