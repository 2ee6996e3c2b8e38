#pragma once

#include <filesystem>
#include <string_view>

#include "core/Result.h"
#include "effects/pitch/guitar/fxGuitarModeling.h"
#include "engine/chain/CFx.h"

/// Guitar modelling in the chain. The analyses belong to the player's guitar and to no preset: they
/// are kept in a file for each pickup, and every instance gets that of its selected pickup.
class GuitarModelingFx final : public CFx {
public:
    using Effect = fxGuitarModeling;

    static bool isFor(std::string_view key) { return key.starts_with("Ulvo2.GuitarModeling"); }
    static std::filesystem::path fileOf(int pickup);

    GuitarModelingFx(IFxDescriptor* descriptor, std::unique_ptr<DSPLib::MultiChannelFx> effect);

    /// A status of checking or analysing, as a preset may hold it, becomes Play.
    void SetParameter(int index, float value) override;

    /// Of the status parameter. The effect itself stands by once an analysis is complete.
    Effect::AnalysisStatus status() { return Effect::statusOf(GetParameter(Effect::Status)); }
    /// 0 the neck, 1 the middle, 2 the bridge.
    int pickup() const noexcept { return m_pickup; }
    /// How many positions an analysis takes.
    int positions() const;
    int read(Effect::Reading reading) const;

    // The steps of an analysis. Nothing is stored before the last.
    void beginCheck();
    void beginAnalysis();
    void repeatPosition();
    /// Back to the status and the analysis of before.
    void cancel();
    /// Once the effect has an analysis again: stores it, and plays with it even if that fails.
    Result<void> finish();

private:
    void handOver(int pickup);

    int m_pickup = 0;
    float m_statusBefore = Effect::kPlayValue;
};
