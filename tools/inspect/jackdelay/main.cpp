// Measures how much later the sound is because of a program at the JACK server. For a program that
// plays effects, only the shortest way through them counts: best without any.

#include <cstdio>
#include <exception>

#include "jackloop/JackLoop.h"
#include "measure/arguments.h"

int main(int count, char** texts) {
    Arguments arguments(count, texts, "jackdelay [INTO OUT_OF]");
    std::string into = "Voxari:input";
    std::string outOf = "Voxari:output";
    if (arguments.more()) {
        into = arguments.next("a port to play into");
        outOf = arguments.next("a port to listen to");
    }
    arguments.end();
    try {
        JackLoop loop;
        const int delay = loop.delayFrames(into, outOf);
        if (delay < 0) arguments.fail("nothing comes from " + outOf);
        std::printf("%d frames, %.2f ms, at %d Hz with periods of %d frames\n", delay,
                    1000.0 * delay / loop.rateHz(), loop.rateHz(), loop.frames());
    } catch (const std::exception& error) {
        arguments.fail(error.what());
    }
}
