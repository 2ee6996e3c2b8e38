/*
 * Looks cabinets up in a constant table and designs their impulse responses on first demand,
 * keeping each under an id and the sample rate. The three public functions differ in the voice
 * they choose and in their range of ids, which must not overlap because they share one cache.
 */
#include "dsp/cabinets/cabinets.h"

#include <algorithm>
#include <map>

#include "core/threads/CppLock.h"
#include "dsp/cabinets/names.h"
#include "dsp/sampleRate.h"

namespace {

/// Designs each voice once for each rate. `id` tells them apart.
std::span<const float> designOnce(int id, const CabinetVoice& voice) {
    static CppLock lock;
    static std::map<std::pair<int, float>, std::vector<float>> known;
    // Held through the design too, so a second thread that wants the same response waits for it
    // instead of designing it again.
    const ScopeLock hold(lock);
    const float rate = g_sampleRate;
    std::vector<float>& response = known[{id, rate}];
    if (response.empty()) response = designCabinet(voice, rate);
    return response;
}

const NamedCabinet* find(int bank, int entry) {
    if (bank == 0 && entry == 0) entry = 1;
    if (bank == 0 && entry == 5) entry = 4;
    const auto cabinets = namedCabinets();
    const auto found = std::ranges::find_if(cabinets, [&](const NamedCabinet& cabinet) {
        return cabinet.bank == bank && cabinet.entry == entry;
    });
    // Points into the constant table, not into the local span, so it outlives this call.
    return found == cabinets.end() ? nullptr : &*found;
}

}  // namespace

std::span<const float> cabinetResponse(int bank, int entry) {
    const NamedCabinet* const cabinet = find(bank, entry);
    if (!cabinet) return {};
    return designOnce(100 * cabinet->bank + cabinet->entry, cabinet->voice);
}

std::span<const float> classicCabinetResponse(int entry) {
    const NamedCabinet* const cabinet = find(0, entry);
    if (!cabinet) return {};
    CabinetVoice voice = cabinet->voice;
    voice.levelDb = cabinet->classicDb;
    voice.place = cabinet->classicPlace;
    // Entry 3 becomes 503 here but 3 in cabinetResponse, as level and place differ.
    return designOnce(500 + cabinet->entry, voice);
}

std::span<const float> speakerResponse(int speaker, bool closedBack, int microphone) {
    // capturedVoice indexes its arrays without checks: speaker 45 gives the last cone, 14, while 0
    // would give size -1.
    if (speaker < 1 || speaker > 45 || microphone < 0 || microphone > 2) return {};
    const int id = 1000 + 6 * speaker + 3 * closedBack + microphone;
    return designOnce(id, capturedVoice(speaker, closedBack, microphone));
}
