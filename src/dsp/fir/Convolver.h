#pragma once

#include <array>
#include <cstddef>
#include <span>
#include <vector>

/// Partitioned convolution with an impulse response of any length, without latency. The first taps
/// are summed directly, the others by FFT in partitions of 64 frames, so that the cost is the same
/// in every block. How the signal is split into blocks makes no difference to the sound.
class Convolver {
public:
    static constexpr int kPartition = 64;
    using Partition = std::array<float, kPartition>;
    struct alignas(64) Spectrum {
        Partition re = {};
        Partition im = {};
    };

    /// Without taps the signal passes as it is.
    Convolver() = default;
    explicit Convolver(std::span<const float> taps);

    /// How many frames it rings, in whole partitions.
    int length() const noexcept {
        return headLength() + kPartition * static_cast<int>(m_tail.size());
    }
    /// Other taps, as many as before, while the sound goes on. Allocates nothing.
    void replaceTaps(std::span<const float> taps) noexcept;
    /// Forgets what was played.
    void clear() noexcept;

    /// `in` and `out` may be the same.
    void process(const float* in, float* out, int frames) noexcept;
    void process(std::span<float> block) noexcept {
        process(block.data(), block.data(), static_cast<int>(block.size()));
    }

private:
    int headLength() const noexcept { return static_cast<int>(m_head.size()); }
    void processWithin(const float* in, float* out, int frames) noexcept;
    void finishPartition() noexcept;
    void playTail() noexcept;

    std::vector<float> m_head;      // the taps that are summed directly
    std::vector<Spectrum> m_tail;   // the others
    std::vector<float> m_input;     // as many past frames as the head needs, then this partition's
    std::vector<Spectrum> m_past;   // the partitions before, a ring
    std::size_t m_newest = 0;       // in that ring
    Partition m_fromTail = {};      // what the past adds to this partition,
    Partition m_fromTailNext = {};  // and a part of what it adds to the next
    int m_filled = 0;               // frames of this partition so far
};
