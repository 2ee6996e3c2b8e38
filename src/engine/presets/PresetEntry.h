#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Result.h"
#include "core/formats/xml.h"
#include "engine/chain/CFx.h"
#include "engine/chain/FxDescriptorManager.h"
#include "engine/chain/FxState.h"

/// One place of a preset.
struct PresetEntry {
    /// Amp packs keep their effect.
    struct Dispose {
        void operator()(CFx* fx) const;
    };

    FxState state;
    bool isSelected = false;
    std::unique_ptr<CFx, Dispose> fx;  // so set; none where the chain has one to reuse
};
/// A preset that was read to its end and can take the chain's place at once.
using ReadyPreset = std::vector<PresetEntry>;

/// Whether it has one effect, kept for the life of the program.
bool isAmpPack(IFxDescriptor* descriptor);
/// Whether this type of descriptor stands for user-built models, which have an id of their own.
bool isPack(const std::string& type);
/// The elements of a preset that stand for effects.
std::vector<XmlElement> presetElements(const XmlDocument& document);
/// Puts an effect into one of them, in the place of what it names. Its switch stays as it is.
void writeEffect(XmlElement entry, const FxState& state);
/// Adds the values of an effect to any element, and reads them from there.
void writeParameters(XmlElement into, const FxState& state);
void readParameters(const XmlElement& from, FxState& into);
/// Of one of them; null for an effect that isn't here.
IFxDescriptor* descriptorOf(const XmlElement& entry, IFxDescriptorProvider& provider);
/// Reads a preset; effects that nobody knows are left out. Builds nothing.
Result<ReadyPreset> readPreset(const XmlDocument& document, IFxDescriptorProvider& provider);
/// The same for one that a chain can play: at least one of its effects is known. What fails here is
/// neither played nor put into a place of a bank.
Result<ReadyPreset> readPlayablePreset(const XmlDocument& document,
                                       IFxDescriptorProvider& provider);
