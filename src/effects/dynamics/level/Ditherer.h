#pragma once

#include <array>
#include <random>
#include <span>

/// Makes the dither noise that a sound of 24 bits needs before it is cut to fewer.
class Ditherer {
public:
    static constexpr std::size_t kLongest = 256;  // frames at a time
    static constexpr int kShapes = 5;

    /// Without a type only the offset remains, half of the noise's range below 0.
    enum class Type { None, Rectangular, Triangular };

    void setType(Type type) noexcept { m_type = type; }
    /// 0 is white; the others push the noise ever further up, where it is heard less.
    void setShape(int shape) noexcept;
    /// The noise reaches `steps` (1 or 2) of the last of `targetBits` either way.
    void setDepth(int targetBits, int steps) noexcept;

    void fill(std::span<float> noise) noexcept;

private:
    static constexpr int kSourceBits = 24;
    static constexpr int kTaps = 10;  // of the longest shaping filter

    int32_t draw() noexcept { return static_cast<int32_t>(m_random()) & (m_range - 1); }
    void feedBack(std::span<float> noise) noexcept;

    Type m_type = Type::None;
    int m_shape = 0;
    int32_t m_range = 2;        // in steps of the source: a power of two
    std::minstd_rand m_random;  // the same for the instances of all channels
    std::array<float, kTaps - 1 + kLongest> m_white{};  // the past, then the block
    std::array<float, 4> m_shaped{};                    // the past, newest first
};
