// Plays a guitar through presets and tells how loud each is: chainrun [--at LUFS]
// [--to OUT.wav] PRESET...

#include <cstdio>

#include "chainsound/ChainSound.h"
#include "engine/presets/SigPathPresetHelper.h"
#include "measure/arguments.h"
#include "measure/guitar.h"
#include "media/wav.h"
#include "packs/OlvexModelTable.h"

int main(int count, char** texts) {
    Arguments arguments(count, texts, "chainrun [--at LUFS] [--to OUT.wav] PRESET...");
    std::string to;
    std::vector<float> guitar = playedGuitar(44100.0f);
    while (const auto option = arguments.nextOption()) {
        if (*option == "--at") {
            guitar = playedGuitar(44100.0f, arguments.number());
        } else if (*option == "--to") {
            to = arguments.next("a file to write");
        } else {
            arguments.fail("unknown option " + *option);
        }
    }
    do {
        const std::string file = arguments.next("a preset");
        SoundFlowModel chain;
        OlvexModelTable(chain.Manager()).start();
        if (!SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file)) {
            arguments.fail("no preset: " + file);
        }
        const ChainSound sound = ChainSound::of(chain, guitar);
        std::printf("%6.1f LUFS, peak %5.1f dB  %s\n", sound.lufs(), sound.peakDb(), file.c_str());
        if (to.empty()) continue;
        const auto written = writeWav(to, Sound{44100, sound.channels});
        if (!written) arguments.fail(written.error());
    } while (arguments.more());
}
