// Tells which notes a file holds: a line for each reading, with seconds, note, cents and Hz.

#include <cstdio>

#include "core/threads/FlushDenormals.h"
#include "measure/arguments.h"
#include "media/AudioFileReader.h"
#include "practice/tuner/Tuner.h"

namespace {

void print(double seconds, const TunerReading& reading) {
    // The sign is always printed: 2.5 cents sharp reads +2.50.
    std::printf("%.3f\t%s%d\t%+.2f\t%.2f\n", seconds,
                kNoteNames[static_cast<std::size_t>(reading.note)], reading.octave, reading.cents,
                reading.hz);
}

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, "tune IN.wav");
    const std::string file = arguments.next("a file to read");
    arguments.end();
    const auto sound = AudioFileReader::open(file, 1);
    // What follows dereferences sound, so this counts on fail to end the program.
    if (!sound) arguments.fail(sound.error());

    const FlushDenormals flush;
    const int rateHz = (*sound)->getSampleRate();
    Tuner tuner;
    tuner.SetSampleRate(static_cast<float>(rateHz));
    std::array<float, 64> block;
    // The reader takes an array of channel pointers; for the one channel opened above, the address
    // of this pointer serves as that array.
    float* channel = block.data();
    int64_t frames = 0;
    while (const int got = (*sound)->getSamples(&channel, static_cast<int>(block.size()))) {
        frames += got;
        const bool isNew = tuner.Process({channel, static_cast<std::size_t>(got)});
        // The count already holds this block, so the time is that of its end: the first 64 frames
        // at 44,100 Hz give 0.001 s.
        const double seconds = static_cast<double>(frames) / rateHz;
        if (isNew && tuner.reading().isPitch) print(seconds, tuner.reading());
    }
}
