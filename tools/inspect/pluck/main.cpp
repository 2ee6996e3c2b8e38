// Writes the test guitar: pluck [--rate HZ] OUT.wav

#include <cstdio>
#include <string_view>

#include "measure/arguments.h"
#include "measure/guitar.h"
#include "media/wav.h"

int main(int count, char** texts) {
    Arguments arguments(count, texts, "pluck [--rate HZ] OUT.wav");
    int rateHz = 44100;
    while (const auto option = arguments.nextOption()) {
        if (*option != "--rate") arguments.fail("unknown option " + *option);
        rateHz = arguments.wholeNumber(8000, 384000);
    }
    const std::string file = arguments.next("a file to write");
    arguments.end();

    const Sound sound{rateHz, {testGuitar(static_cast<float>(rateHz))}};
    if (const auto written = writeWav(file, sound); !written) arguments.fail(written.error());
}
