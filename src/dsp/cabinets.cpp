/*
 * Finds the voice for a bank and entry, or for a captured speaker, and returns its impulse
 * response from a cache that is filled on first demand and shared behind a lock.
 */
#include "dsp/cabinets.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "core/CppLock.h"
#include "dsp/cabinets/names.h"
#include "dsp/sampleRate.h"

namespace {

/// Designs each voice once for each rate. `id` tells them apart.
std::span<const float> designOnce(int id, const CabinetVoice& voice) {
    static CppLock lock;
    static std::map<std::pair<int, float>, std::vector<float>> known;
    const ScopeLock hold(lock);
    const float rate = g_sampleRate;
    // A map's nodes stay put as it grows, so spans handed out earlier remain valid. A new key
    // starts with an empty vector, which marks it as not yet designed.
    std::vector<float>& response = known[{id, rate}];
    if (response.empty()) response = designCabinet(voice, rate);
    return response;
}

}  // namespace

std::span<const float> cabinetResponse(int bank, int entry) {
    if (bank == 0 && entry == 0) entry = 1;
    if (bank == 0 && entry == 5) entry = 4;
    for (const NamedCabinet& cabinet : namedCabinets()) {
        if (cabinet.bank == bank && cabinet.entry == entry) {
            return designOnce(100 * bank + entry, cabinet.voice);
        }
    }
    return {};
}

std::span<const float> speakerResponse(int speaker, bool closedBack, int microphone) {
    if (speaker < 1 || speaker > 45 || microphone < 0 || microphone > 2) return {};
    // Speaker 1, open, microphone 0 gives 1006 and speaker 2 starts at 1012, so no two setups
    // share an id.
    const int id = 1000 + 6 * speaker + 3 * closedBack + microphone;
    return designOnce(id, capturedVoice(speaker, closedBack, microphone));
}
