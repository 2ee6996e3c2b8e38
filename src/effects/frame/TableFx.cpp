/*
 * Keeps one stored value per table row and takes each change through two steps: prepare for the
 * slow work, then apply once the value is stored. setDefaults, applyAll and applyAgain go through
 * setParameter, so they take both steps too. Audio goes through processInPlace, which has the
 * output hold the sound before run gets it.
 */
#include "effects/frame/TableFx.h"

#include <cmath>

void TableFx::prepareParameter(int32_t index, float value) {
    if (!has(index) || !std::isfinite(value)) return;
    prepare(index, value);
    m_prepared = index;
}

void TableFx::setParameter(int32_t index, float value) {
    if (!has(index) || !std::isfinite(value)) return;
    // Only the index is compared, so the value set must be the one that was prepared; clearing the
    // index below makes the next set prepare afresh.
    if (m_prepared != index) prepare(index, value);
    m_prepared = -1;
    m_values[static_cast<std::size_t>(index)] = value;
    apply(index, value);
}

std::wstring TableFx::getParameterText(int32_t index) {
    return has(index) ? m_rows[index].text(m_values[index]) : text::tenths(0.0f);
}

std::wstring TableFx::getParameterText(int32_t index, float value) {
    return has(index) ? m_rows[index].given(value) : text::tenths(value);
}

ParameterRange TableFx::getParameterRange(int32_t index) {
    if (!has(index)) return {};
    const ParamRow& row = m_rows[index];
    return {row.rangeType, {row.range.begin(), row.range.end()}};
}

void TableFx::process(const ProcessParam& param) {
    processInPlace(param, 1, [&] {
        run({param.ppOutputs[0], static_cast<std::size_t>(param.iFrames)});
    });
}

void TableFx::setDefaults(std::initializer_list<int> order) {
    // An empty order means the table's own; the second loop then has nothing to do.
    if (order.size() == 0) {
        for (int i = 0; i < getParameterCount(); ++i) setParameter(i, m_rows[i].initial);
    }
    for (const int i : order) setParameter(i, m_rows[i].initial);
}

void TableFx::applyAll() {
    for (int i = 0; i < getParameterCount(); ++i) setParameter(i, value(i));
}

void TableFx::applyAgain(std::initializer_list<int> order) {
    for (const int i : order) setParameter(i, value(i));
}

void StereoFx::process(const ProcessParam& param) {
    const int32_t channels = std::min<int32_t>(param.iChannels, 2);
    const auto frames = static_cast<std::size_t>(param.iFrames);
    processInPlace(param, channels, [&] {
        run({param.ppOutputs[0], frames},
            channels > 1 ? std::span{param.ppOutputs[1], frames} : std::span<float>{});
    });
}
