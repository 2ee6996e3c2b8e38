#pragma once

#include <array>

#include "effects/frame/SecondBranch.h"
#include "effects/frame/TableFx.h"

/// A routing effect. Its blocks carry two branches in four buffers: A left, A right, B left and
/// B right; a block of one channel uses the first and the third. Inputs and outputs may be the same
/// memory.
class BranchFx : public TableFx, public SecondBranch {
public:
    void getChannelType(int32_t* type) final { *type = 2; }
    /// Without a second branch there is nothing to route, and the sound passes unchanged.
    void setHasSecondBranch(bool has) noexcept final { m_hasSecondBranch = has; }

    using TableFx::process;
    void process(const ProcessParam& param) final;

protected:
    static constexpr std::size_t kLongest = 256;  // frames at a time

    /// What comes in or goes out.
    enum class Port { OneBranch, TwoBranches, AlwaysStereo };
    using Buffers = std::array<std::span<float>, 4>;

    BranchFx(std::span<const ParamRow> rows, Port in, Port out)
        : TableFx(rows), m_in(in), m_out(out) {}

    /// In place. All four buffers are there; those that didn't come in hold anything.
    virtual void route(const Buffers& sound, bool isStereo) noexcept = 0;

private:
    /// One bit for each buffer that it uses.
    static unsigned buffersOf(Port port, bool isStereo) noexcept;
    void processPart(const ProcessParam& param, int32_t start, int32_t frames) noexcept;

    Port m_in;
    Port m_out;
    bool m_hasSecondBranch = true;
    alignas(64) std::array<std::array<float, kLongest>, 4> m_work{};
};
