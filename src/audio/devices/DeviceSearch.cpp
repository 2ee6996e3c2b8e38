/*
 * Looks for a sound device on a worker thread, while the main thread asks take() again and again.
 * begin() gives the worker a Progress that both share, and there it counts the candidates it is
 * done with. The first device that opens and calls for a few periods is the result. If the count
 * stands still too long, take() notes that search as hanging and begins another without the device
 * that holds it up. abandon() hands the pending result to a closing job, so the main thread need
 * not wait for it.
 */
#include "audio/devices/DeviceSearch.h"

#include <algorithm>
#include <atomic>
#include <thread>

#include "core/threads/deviceThreads.h"

namespace {

using namespace std::chrono_literals;
using Clock = DeviceSearch::Clock;

// Must stay above the time for opening plus kSilenceLimit, or a silent device would pass for one
// that hangs: opened in 1 s and silent for 3 s, it is done after 4 s.
constexpr auto kPatience = 6s;  // with one device, of which these are the longest part:
constexpr auto kSilenceLimit = 3s;
constexpr int kPeriodsOfProof = 4;
constexpr auto kNoWordsFor = 2s;

class PeriodCounter : public DevicePlayer {
public:
    void playBlock(const DeviceBlock& block) noexcept override {
        for (float* channel : block.out) std::fill_n(channel, block.frames, 0.0f);
        ++periods;
    }
    std::atomic<int> periods = 0;
};

/// One that opens may stand still all the same, because its server has suspended the card.
Result<void> provePlaying(AudioDevice& device, const std::atomic<bool>& isAbandoned) {
    PeriodCounter counter;
    if (isAbandoned) return Failure{"Nobody waits for it."};
    device.start(counter);
    for (const auto end = Clock::now() + kSilenceLimit;
         counter.periods < kPeriodsOfProof && !isAbandoned && Clock::now() < end;) {
        std::this_thread::sleep_for(1ms);
    }
    // Before the counter goes out of scope, as the device plays into it until then.
    device.stop();
    if (counter.periods < kPeriodsOfProof) return Failure{"It brings no sound."};
    return {};
}

std::string inLines(const std::vector<Refusal>& refusals) {
    std::string lines;
    for (const Refusal& one : refusals) lines += (lines.empty() ? "" : "\n") + one.text;
    return lines;
}

}  // namespace

struct DeviceSearch::Progress {
    std::vector<DeviceInfo> candidates;
    std::vector<Refusal> hanging;        // those that aren't even tried
    std::vector<Refusal> refusals;       // for the main thread when the search is over
    std::atomic<std::size_t> tried = 0;  // candidates, over all attempts
    std::atomic<bool> isAbandoned = false;
    std::atomic<bool> hasEnded = false;
};

Result<FoundDevice> DeviceSearch::search(AudioSystem& system, const DeviceFormat& wish,
                                         int attempts, Progress& progress) {
    awaitClosedDevices(progress.isAbandoned);
    std::vector<Refusal>& refusals = progress.refusals;
    const auto start = Clock::now();
    // The time is checked only between rounds: if each takes 0.5 s, the fourth begins at 1.5 s and
    // there is no fifth.
    for (int attempt = 0; attempt < attempts && Clock::now() - start < kNoWordsFor; ++attempt) {
        // Each round starts the list anew, so a device refused in three rounds is told of once.
        refusals = progress.hanging;
        for (const DeviceInfo& info : progress.candidates) {
            if (progress.isAbandoned) return Failure{"Nobody waits for it."};
            auto device = system.open(info.id, wish);
            const Result<void> plays =
                device ? provePlaying(**device, progress.isAbandoned) : Failure{device.error()};
            if (plays) return FoundDevice{info, std::move(*device)};
            refusals.push_back({info.id, info.name + ": " + plays.error(), bool(device)});
            // Closed before it counts as tried, so that a device that hangs while closing is still
            // the one hangs() points to.
            if (device) device->reset();
            ++progress.tried;
        }
    }
    return Failure{refusals.empty() ? "There is no sound card." : inLines(refusals)};
}

void DeviceSearch::begin(std::vector<DeviceInfo> candidates, const DeviceFormat& wish,
                         int attempts) {
    abandon();
    m_progress = std::make_shared<Progress>();
    for (const DeviceInfo& one : candidates) {
        if (hangs(one)) {
            m_progress->hanging.push_back({one.id, one.name + ": It doesn't answer."});
        } else {
            m_progress->candidates.push_back(one);
        }
    }
    m_candidates = std::move(candidates);
    // The task holds the system and the progress itself, since it may outlive this object.
    std::packaged_task<Result<FoundDevice>()> task(
        [system = m_system, progress = m_progress, wish, attempts] {
            auto found = search(*system, wish, attempts, *progress);
            progress->hasEnded = true;
            return found;
        });
    m_result = task.get_future();
    m_wish = wish;
    m_tried = 0;
    m_triedAt = Clock::now();
    runDeviceJob(std::packaged_task<void()>(std::move(task)));
}

// Hanging devices count too, as m_candidates keeps the whole list. True if `devices` is empty.
bool DeviceSearch::tries(const std::vector<DeviceInfo>& devices) const {
    return std::ranges::all_of(devices, [this](const DeviceInfo& one) {
        return std::ranges::count(m_candidates, one.id, &DeviceInfo::id) > 0;
    });
}

std::optional<Result<FoundDevice>> DeviceSearch::take() {
    if (!isRunning()) return {};
    // get() empties the future, so isRunning() is false from here on and the result comes only
    // once.
    if (m_result.wait_for(0s) == std::future_status::ready) return m_result.get();
    const std::size_t tried = m_progress->tried;
    if (std::exchange(m_tried, tried) != tried) m_triedAt = Clock::now();
    if (Clock::now() - m_triedAt > kPatience) {
        m_hanging.push_back(m_progress);
        begin(m_candidates, m_wish, 1);
    }
    return {};
}

const std::vector<Refusal>& DeviceSearch::refusals() const { return m_progress->refusals; }

void DeviceSearch::abandon() {
    if (!isRunning()) return;
    m_progress->isAbandoned = true;
    runClosingJob(std::packaged_task<void()>(
        [kept = m_system, result = std::move(m_result)]() mutable { (void)result.get(); }));
}

// `tried` runs on over the rounds, so the remainder is the place of the device in hand: with 3
// candidates and 4 tried, 4 % 3 = 1, the second. Searches that have ended since are forgotten
// first, which lets their devices be tried again.
bool DeviceSearch::hangs(const DeviceInfo& device) {
    std::erase_if(m_hanging, [](const auto& search) { return search->hasEnded.load(); });
    return std::ranges::any_of(m_hanging, [&device](const auto& search) {
        const std::size_t count = search->candidates.size();
        return count > 0 && search->candidates[search->tried % count].id == device.id;
    });
}
