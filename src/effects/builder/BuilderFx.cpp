/*
 * Plays a circuit from a second set of values, m_heard, in which a code that a list doesn't know
 * leaves the last known one in place.
 */
#include "effects/builder/BuilderFx.h"

BuilderFx::BuilderFx(const BuilderDesign& design)
    : CircuitFx(design), m_design(design), m_heard(values().size(), 0.0f) {
    // Fills m_heard one control at a time; an initial value that its list doesn't know leaves 0
    // there.
    for (int i = 0; i < getParameterCount(); ++i) BuilderFx::apply(i, value(i));
}

// A control without a list accepts every value.
bool BuilderFx::knows(int param, float value) const {
    for (const CodedList& list : m_design.lists) {
        if (list.control && m_design.find(list.control) == param) return list.knows(value);
    }
    return true;
}

void BuilderFx::apply(int param, float value) {
    if (knows(param, value)) m_heard[static_cast<std::size_t>(param)] = value;
    circuit().turn(param, m_heard);
}

std::wstring BuilderFx::getParameterText(int32_t index) {
    const std::wstring own = m_design.text && has(index) ? m_design.text(m_heard, index) : L"";
    return own.empty() ? CircuitFx::getParameterText(index) : own;
}
