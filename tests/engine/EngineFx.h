/*
 * Player feeds sound to any node of the engine's tree and collects what comes out, and a few tiny
 * effects leave marks by which a test can tell what happened to it. TestDescriptor wraps such an
 * effect type in a real CFx, so the tests go through the same path as the engine. TestCategory
 * supplies the category that the descriptor has to name.
 */
#pragma once

#include <atomic>
#include <cmath>
#include <limits>
#include <memory>
#include <string>
#include <utility>

#include "effects/frame/TableFx.h"
#include "engine/chain/CFx.h"
#include "engine/graph/BufferBank.h"

using Sound = std::vector<std::vector<float>>;  // channels of samples

/// Gives nodes of the tree something to play.
class Player {
public:
    /// What the node wrote; the input when it wrote nothing.
    Sound play(qk::audioprocessor::AudioProcessor& node, const Sound& in) {
        for (std::size_t c = 0; c < in.size(); ++c) {
            m_in[c].resize(static_cast<int32_t>(in[c].size()));
            std::ranges::copy(in[c], m_in[c].span().begin());
            // Emptied so that nothing from an earlier play can be taken for new output.
            m_out[c].resize(0);
        }
        const auto channels = static_cast<int32_t>(in.size());
        wrote =
            node.Process({.channels = channels, .inputs = m_in.data(), .outputs = m_out.data()});
        Sound out;
        for (std::size_t c = 0; c < in.size(); ++c) {
            const auto heard = (wrote ? m_out : m_in)[c].span();
            out.emplace_back(heard.begin(), heard.end());
        }
        return out;
    }
    bool wrote = false;

private:
    BufferBank m_in, m_out;
};

/// Small effects that say what became of the sound.

inline constexpr ParamRow kGainParams[] = {{"Gain", 1.0f}, {"Spare", 0.5f}};

class GainFx : public TableFx {
public:
    GainFx() : TableFx(kGainParams) { setDefaults(); }

protected:
    void run(std::span<float> block) noexcept override {
        for (float& sample : block) sample *= value(0);
    }
};

/// Swaps the channels and turns the left one over.
class CrossFx : public StereoFx {
public:
    CrossFx() : StereoFx(kGainParams) { setDefaults(); }

protected:
    void run(std::span<float> left, std::span<float> right) noexcept override {
        for (std::size_t i = 0; i < right.size(); ++i) {
            // The exchange stores the old left on the right and hands back the old right: (1, 2)
            // becomes (-2, 1). `left` must be at least as long as `right`.
            left[i] = -std::exchange(right[i], left[i]);
        }
    }
};

/// Sends out what isn't a number when its gain is above 1, and goes on doing so.
class PoisonFx : public GainFx {
protected:
    void run(std::span<float> block) noexcept override {
        // The shared flag is read and cleared in one step, so a single instance takes it. One that
        // is already poisoned, or whose gain is above 1, leaves the flag for another. The first
        // sample is written without a check, so the block mustn't be empty.
        m_poisoned = m_poisoned || value(0) > 1.0f || s_poisonOne.exchange(false);
        if (m_poisoned) block[0] = std::numeric_limits<float>::quiet_NaN();
    }

public:
    static inline std::atomic<bool> s_poisonOne = false;

private:
    bool m_poisoned = false;
};

class TestCategory : public IFxCategory {
public:
    explicit TestCategory(std::wstring name) : m_name(std::move(name)) {}
    const std::vector<IFxDescriptor*>& GetDescriptors() override { return m_descriptors; }
    void AddDescriptor(IFxDescriptor*) override {}
    void RemoveDescriptor(IFxDescriptor*) override {}
    std::wstring GetName() override { return m_name; }
    bool IsAmpCategory() override { return m_name == L"Amp"; }

private:
    std::wstring m_name;
    std::vector<IFxDescriptor*> m_descriptors;
};

template <class Effect>
class TestDescriptor : public IFxDescriptor {
public:
    explicit TestDescriptor(std::wstring id, std::wstring category = L"STOMP")
        : m_id(std::move(id)), m_category(std::move(category)) {}
    std::wstring GetId() override { return m_id; }
    CFx* CreateFx() override {
        // The caller gets a plain pointer to a new CFx. It is handed `this`, so keep the
        // descriptor alive for as long as the CFx. MultiChannelFx receives a factory, not an
        // instance, and makes its effects through it.
        return new CFx(this, std::make_unique<DSPLib::MultiChannelFx>(
                                 [] { return std::unique_ptr<IFxCommon>(new Effect); }));
    }
    IFxCategory* GetCategory() override { return &m_category; }
    void SetProvider(FxDescriptorManager*) override {}
    std::wstring GetTypeName() override { return m_id; }

private:
    std::wstring m_id;
    TestCategory m_category;
};
