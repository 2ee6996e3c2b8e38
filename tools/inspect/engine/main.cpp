// Plays the chain without a window, until it is told to end or the time is up.

#include <csignal>
#include <cstdio>
#include <thread>

#include "audio/AudioEngine.h"
#include "measure/arguments.h"

namespace {

constexpr char kUsage[] =
    "voxari-engine [--device ID] [--seconds N] [--empty] | voxari-engine --devices";

// The signal handler does nothing but set this, and play() looks at it on each pass. The type is
// one that a handler may write at any moment.
volatile std::sig_atomic_t g_ended = 0;

struct Settings {
    std::string device;
    int seconds = 0;  // 0: no end
    bool empty = false;
};

void listDevices() {
    for (const DeviceInfo& one : systemAudio()->list()) {
        std::printf("%s\t%s\n", one.id.c_str(), one.name.c_str());
    }
}

// The device and the chain are printed apart because their rates and block sizes may differ. If
// isRealtime() has no answer, it counts as no.
void describe(const QKAudioIO& io) {
    const DeviceFormat device = io.deviceFormat();
    std::printf("%s: %d Hz, %d frames; the chain runs at %d Hz, %d frames%s\n",
                io.openDevice().name.c_str(), device.rateHz, device.frames,
                io.getInt(QKAudioIO::kSampleRate), io.getInt(QKAudioIO::kBlockFrames),
                io.isRealtime().value_or(false) ? ", before all other work" : "");
    // Into a pipe or a file, stdout is buffered in blocks; the flush lets a reader see the line at
    // once.
    std::fflush(stdout);
}

/// Says whenever the sound begins, ends or can't begin.
void play(AudioEngine& engine, const Settings& settings) {
    using namespace std::chrono_literals;
    const auto start = std::chrono::steady_clock::now();
    const std::chrono::seconds limit(settings.seconds);
    bool wasPlaying = false;
    std::string trouble;
    // A limit of 0 s never ends the loop. A signal or the end of the time is noticed at the next
    // pass, after the 20 ms sleep.
    while (!g_ended && (limit == 0s || std::chrono::steady_clock::now() - start < limit)) {
        engine.poll();
        const QKAudioIO& io = engine.audioIO();
        if (io.isPlaying() != wasPlaying) {
            // Flipping is enough, since the two values have just been found to differ.
            wasPlaying = !wasPlaying;
            wasPlaying ? describe(io) : static_cast<void>(std::puts("Silence"));
        }
        // The text is printed only when it changes, not on each pass. When the trouble is over,
        // the new text is empty and an empty line comes out.
        if (io.trouble() != trouble) std::puts((trouble = io.trouble()).c_str());
        std::this_thread::sleep_for(20ms);
    }
}

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, kUsage);
    Settings settings;
    while (const auto option = arguments.nextOption()) {
        if (*option == "--devices") {
            arguments.end();
            // Returns before an AudioEngine is made, so listing the devices starts no sound.
            listDevices();
            return 0;
        }
        if (*option == "--device") {
            settings.device = arguments.next("a device");
        } else if (*option == "--seconds") {
            // The range begins at 1 because 0 already stands for no end.
            settings.seconds = arguments.wholeNumber(1, 1000000);
        } else if (*option == "--empty") {
            settings.empty = true;
        } else {
            arguments.fail("unknown option " + *option);
        }
    }
    arguments.end();

    // Set before the engine starts, so that a signal during the start isn't lost: play() then
    // returns at once. As the handler only sets the flag, main still goes on to print the longest
    // block.
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { g_ended = 1; });
    AudioEngine engine;
    if (const auto started = engine.start(); !started) {
        std::fprintf(stderr, "%s\n", started.error().c_str());
        return 1;
    }
    if (!settings.device.empty()) engine.audioIO().preferDevice(settings.device);
    if (!settings.empty) {
        engine.chain().InsertAllFx();
        if (CFx* amp = engine.chain().SelectedFx()) amp->ActivateFx();
    }
    play(engine, settings);
    std::printf("The longest block took %.2f ms\n",
                1000.0 * engine.mainModel().renderBlock.takeLongestRenderSeconds());
}
