// Prints the impulse responses of all cabinets for measure.py, one a line: a name, then the
// samples.

#include <cstdio>
#include <cstdlib>

#include "dsp/cabinets/cabinets.h"
#include "dsp/cabinets/names.h"
#include "dsp/sampleRate.h"

namespace {

// Every sample brings its own leading space, which also parts the first one from the name that
// main has already printed. The line break ends the record.
void print(std::span<const float> response) {
    for (const float sample : response) std::printf(" %.6g", sample);
    std::printf("\n");
}

}  // namespace

int main(int count, char** arguments) {
    // The optional argument is a rate in Hz. It is set before the first response is asked for.
    if (count > 1) g_sampleRate = std::strtof(arguments[1], nullptr);
    for (const NamedCabinet& cabinet : namedCabinets()) {
        std::printf("%d/%d", cabinet.bank, cabinet.entry);
        print(cabinetResponse(cabinet.bank, cabinet.entry));
    }
    for (int speaker = 1; speaker <= 45; ++speaker) {
        for (const bool closed : {false, true}) {
            for (const int microphone : {0, 1, 2}) {
                // A bool prints as 0 or 1: s7/1/2 is speaker 7, closed, microphone 2. The s keeps
                // these names apart from the bank/entry names above.
                std::printf("s%d/%d/%d", speaker, closed, microphone);
                print(speakerResponse(speaker, closed, microphone));
            }
        }
    }
    return 0;
}
