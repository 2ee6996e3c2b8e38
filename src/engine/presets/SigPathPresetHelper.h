#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/chain/FxDescriptorManager.h"
#include "engine/chain/SigPath.h"
#include "engine/presets/PresetEntry.h"

/// Reads presets into a chain and writes them from it. A preset names its effects in their order,
/// each with its switch and all its values. Effects that the chain has already are moved and set
/// anew, not built again. What can't be read leaves the chain as it is. Main thread.
class SigPathPresetHelper {
public:
    /// How an effect of the chain is set, as far as presets are concerned.
    using StateOf = std::function<FxState(CFx&)>;
    SigPathPresetHelper(IFxDescriptorProvider* provider, SigPath* sigPath,
                        StateOf stateOf = FxState::of)
        : m_provider(provider), m_sigPath(sigPath), m_stateOf(std::move(stateOf)) {}

    // In two steps, so that the chain need be silent during the second only.

    /// Reads a preset and builds the effects that the chain lacks.
    Result<ReadyPreset> PreparePresetFile(const std::filesystem::path& path);
    Result<ReadyPreset> PreparePreset(const XmlDocument& document);
    /// The same for one that was read already.
    void BuildMissing(ReadyPreset& preset);
    void ApplyPreset(ReadyPreset preset) { Select(PlaceEffects(std::move(preset))); }
    /// The part of it that needs silence. Returns the effect that the preset selects, if any.
    CFx* PlaceEffects(ReadyPreset preset);
    /// The rest: without an effect, selects the default. This draws a panel, which takes longer.
    void Select(CFx* fx);
    /// Whether the chain sounds as this preset does: nothing was turned, switched or moved since.
    bool IsPlaying(const XmlDocument& preset) const;

    // Both steps at once. False, and the chain untouched, for what is no preset.

    bool LoadPresetFile(const std::filesystem::path& path);
    bool LoadPresetFromText(const std::string& text);
    bool LoadPreset(const XmlDocument& document);

    /// Adds the chain to a preset, as the element "Fxs" below its root.
    void WritePreset(XmlElement root);

    bool PresetContainsOlvexAmp(const std::filesystem::path& path, const std::string& packId);

private:
    void place(PresetEntry& entry, int index);

    IFxDescriptorProvider* m_provider;
    SigPath* m_sigPath;
    StateOf m_stateOf;
};
