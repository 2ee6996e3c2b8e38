// Picks every amp into presets, as a player does, and tells how loud it is there with
// guitars as loud as people play, as a mean of several ways to play: amplevels PRESET...

#include <cstdio>

#include "app/chain/SoundFlowController.h"
#include "chainsound/ChainSound.h"
#include "core/text/formatWide.h"
#include "effects/registry.h"
#include "engine/presets/SigPathPresetHelper.h"
#include "measure/arguments.h"
#include "measure/guitar.h"
#include "packs/OlvexModelTable.h"

int main(int count, char** texts) {
    Arguments arguments(count, texts, "amplevels PRESET...");
    std::vector<std::string> presets;
    do {
        presets.push_back(arguments.next("a preset"));
    } while (arguments.more());

    const std::vector<float> guitar = playedGuitar(44100.0f);
    SoundFlowModel chain;
    OlvexModelTable(chain.Manager()).start();
    SoundFlowController flow(chain);
    for (IFxDescriptor* amp : chain.Manager().FindCategory("Amp")->GetDescriptors()) {
        const std::string id = toUtf8(amp->GetId());
        const EffectEntry* entry = findEffect(id);
        std::wstring levels;
        for (const std::string& preset : presets) {
            const bool isLoaded =
                SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(preset);
            if (!isLoaded || !flow.currentAmp()) arguments.fail("no preset with an amp: " + preset);
            flow.selectFx(flow.currentAmp());
            flow.pickWithDescriptor(*amp);
            const ChainSound sound = ChainSound::of(chain, guitar);
            levels +=
                formatWide(L"%6.1f LUFS, peak %5.1f dB ", typicalLoudness(chain), sound.peakDb());
        }
        const std::string name = entry ? entry->name : OlvexAmpPack::amps().nameOf(id);
        std::printf("%s %s\n", toUtf8(levels).c_str(), name.c_str());
    }
}
