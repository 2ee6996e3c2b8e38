#pragma once

/// The needle of a gain reduction meter: each time it is read it goes 60 % of the way.
class ReductionNeedle {
public:
    float read(float reductionDb) noexcept { return m_db += 0.6f * (reductionDb - m_db); }

private:
    float m_db = 0.0f;
};
