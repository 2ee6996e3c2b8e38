#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/xml.h"
#include "engine/FxDescriptorManager.h"
#include "engine/SigPath.h"

/// One place of a preset.
struct PresetEntry {
    /// Amp packs keep their effect.
    struct Dispose {
        void operator()(CFx* fx) const;
    };

    IFxDescriptor* descriptor = nullptr;
    std::vector<std::pair<int, float>> parameters;  // index and value
    bool active = false;
    bool selected = false;
    std::unique_ptr<CFx, Dispose> fx;  // with its values; none where the chain has one to reuse
};
/// A preset that was read to its end and can take the chain's place at once.
using ReadyPreset = std::vector<PresetEntry>;

/// Reads presets into a chain and writes them from it. A preset names its effects in their order,
/// each with its switch and all its values. Effects that the chain has already are moved and set
/// anew, not built again. What can't be read leaves the chain as it is. Main thread.
class SigPathPresetHelper {
public:
    SigPathPresetHelper(IFxDescriptorProvider* provider, SigPath* sigPath)
        : m_provider(provider), m_sigPath(sigPath) {}

    // In two steps, so that the chain need be silent during the second only.

    /// Reads a preset and builds the effects that the chain lacks.
    Result<ReadyPreset> PreparePresetFile(const std::filesystem::path& path);
    Result<ReadyPreset> PreparePreset(const XmlDocument& document);
    void ApplyPreset(ReadyPreset preset);

    // Both steps at once. False, and the chain untouched, for what is no preset.

    bool LoadPresetFile(const std::filesystem::path& path);
    bool LoadPresetFromText(const std::string& text);
    bool LoadPreset(const XmlDocument& document);

    /// Adds the chain to a preset, as the element "Fxs" below its root.
    void WritePreset(XmlElement root);

    bool PresetContainsOlvexAmp(const std::filesystem::path& path, const std::string& packId);

private:
    Result<ReadyPreset> readEntries(const XmlDocument& document);
    void place(PresetEntry& entry, int index);

    IFxDescriptorProvider* m_provider;
    SigPath* m_sigPath;
};
