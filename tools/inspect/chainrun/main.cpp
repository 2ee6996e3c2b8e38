// Plays the test guitar, or another from a file, through presets and tells how loud each is.

#include <cstdio>

#include "chainsound/ChainSound.h"
#include "engine/presets/SigPathPresetHelper.h"
#include "measure/arguments.h"
#include "measure/guitar.h"
#include "media/wav.h"
#include "packs/OlvexModelTable.h"

int main(int count, char** texts) {
    Arguments arguments(count, texts,
                        "chainrun [--at LUFS | --from IN.wav] [--to OUT.wav] PRESET...");
    std::string to;
    std::vector<float> guitar = playedGuitar(44100.0f);
    // Options come before the presets. --at and --from both replace the whole guitar, so the later
    // of the two wins.
    while (const auto option = arguments.nextOption()) {
        if (*option == "--at") {
            guitar = playedGuitar(44100.0f, arguments.number());
        } else if (*option == "--from") {
            const auto in = readWav(arguments.next("a file to read"));
            // The lines below read the result without another test, so they count on fail() not
            // returning.
            if (!in) arguments.fail(in.error());
            // Only the samples are passed on, without their rate, so a file at another rate would
            // be played at the wrong pitch and speed.
            if (in->rateHz != 44100) arguments.fail("the guitar must have 44100 Hz");
            guitar = in->channels.at(0);
        } else if (*option == "--to") {
            to = arguments.next("a file to write");
        } else {
            arguments.fail("unknown option " + *option);
        }
    }
    do {
        const std::string file = arguments.next("a preset");
        // Each preset gets a chain of its own, so nothing that one leaves behind can colour the
        // next.
        SoundFlowModel chain;
        OlvexModelTable(chain.Manager()).start();
        if (!SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file)) {
            arguments.fail("no preset: " + file);
        }
        const ChainSound sound = ChainSound::of(chain, guitar);
        std::printf("%6.1f LUFS, peak %5.1f dB  %s\n", sound.lufs(), sound.peakDb(), file.c_str());
        // In a do-while loop this jumps to the condition, so the next preset still gets its turn.
        if (to.empty()) continue;
        const auto written = writeWav(to, Sound{44100, sound.channels});
        if (!written) arguments.fail(written.error());
    } while (arguments.more());
}
