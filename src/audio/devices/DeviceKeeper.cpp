/*
 * Chooses, opens and replaces the device that plays, by ranking the system's list and handing the
 * candidates to `m_search`. `look` starts a search and `lookForBetter` one for a replacement; the
 * outcome is fetched with `takeFound` and then given to `keep` or `discard`. After `lose`,
 * `candidates` narrows the list for a while so that the lost device can return first. Refusals,
 * access states and counts of requests are remembered between looks; they limit repeated tries and
 * supply the texts of the `why` methods.
 */
#include "audio/devices/DeviceKeeper.h"

#include <algorithm>
#include <ranges>

#include "core/threads/deviceThreads.h"

namespace {

using namespace std::chrono_literals;

constexpr auto kComesBack = 2s;  // by itself: a server, or a plug that is loose
constexpr auto kLookEvery = 2s;
constexpr auto kNewsLast = 10s;   // the desktop takes a new card for itself at first
constexpr int kMostAsked = 5;     // times for a card that another program plays on
constexpr auto kFreeRests = 15s;  // between two tries of a card that was mute and may be well again

/// Leaves the player alone at once, and closes the device on a thread of its own.
void closeDevice(std::unique_ptr<AudioDevice> device, std::shared_ptr<AudioSystem> itsSystem) {
    if (!device) return;
    device->stop();
    // The job also holds the system, so that it outlives the device being destroyed there. The
    // lambda is mutable because it resets its own captured pointer.
    runClosingJob(std::packaged_task<void()>(
        [device = std::move(device), kept = std::move(itsSystem)]() mutable { device.reset(); }));
}

}  // namespace

DeviceKeeper::~DeviceKeeper() {
    // The release hands over its closing job first; the wait then covers that one as well.
    release();
    awaitDeviceJobs();
}

bool DeviceKeeper::staysWith(const std::string& preferred) const {
    return m_device && (preferred.empty() || preferred == m_info.id);
}

void DeviceKeeper::prefer(const std::string& id) {
    m_seen.clear();
    m_refusals.clear();
    m_asked.clear();
    // The earliest possible time makes every waiting period count as over.
    m_lostAt = Clock::time_point::min();
    m_takeFrom.clear();
    m_lostPorts.reset();
    m_search.abandon();  // it looks in another order
    // The comparison needs the former choice, so `m_preferred` is set last. Choosing the same id
    // again leaves the open device alone, even if that is another one.
    if (id != m_preferred && !staysWith(id)) release();
    m_preferred = id;
}

void DeviceKeeper::noteRecording(bool isRecording) {
    m_isRecording = isRecording;
    if (!isRecording) m_takeFrom.clear();
    if (m_device) m_device->noteRecording(isRecording);
}

bool DeviceKeeper::isNeededByOthers() const {
    const ServerNews told = news();
    return told.isRecorded || !told.otherPrograms.empty();
}

bool DeviceKeeper::mayTakeOver(const DeviceInfo& device) const {
    // The device that a take began with passes even while recording; all others need both our tool
    // and other programs to be idle.
    return device.id == m_takeFrom || !(m_isRecording || isNeededByOthers());
}

DeviceRank DeviceKeeper::rankOf(const DeviceInfo& device) const {
    DeviceRank rank = device.rank;
    // The player's choice is tested first, so a device that is both chosen and interrupted ranks
    // as chosen.
    rank.claim = device.id == m_preferred  ? Claim::Chosen
                 : device.id == m_takeFrom ? Claim::Interrupted
                                           : Claim::None;
    return rank;
}

std::vector<DeviceInfo> DeviceKeeper::candidates(Clock::time_point now) const {
    std::vector<DeviceInfo> all = m_system->list();
    if (awaitsLost(now)) {
        // At first only the lost device itself may return; in the longer period after that, any
        // device that shares cards. The chosen one and that of the take are let through in both.
        std::erase_if(all, [this, isAlone = awaitsLostAlone(now)](const DeviceInfo& one) {
            const bool isAwaited = isAlone ? one.id == m_lost.id : one.sharesCards;
            return !isAwaited && one.id != m_takeFrom && one.id != m_preferred;
        });
        if (all.empty()) all.push_back(m_lost);  // which says why it can't be opened
    }
    for (DeviceInfo& one : all) one.rank = rankOf(one);
    // A stable sort keeps the system's own order among devices of equal rank.
    std::ranges::stable_sort(all, {}, &DeviceInfo::rank);
    return all;
}

// The rank is read anew from the list, and the stored one serves only when the device is no longer
// listed.
DeviceRank DeviceKeeper::openRank() const { return rankOf(find(m_info.id).value_or(m_info)); }

std::vector<DeviceInfo> DeviceKeeper::better(Clock::time_point now) const {
    std::vector<DeviceInfo> all = candidates(now);
    std::erase_if(
        all, [rank = openRank()](const DeviceInfo& one) { return !one.rank.isBetterThan(rank); });
    return all;
}

void DeviceKeeper::look(const DeviceFormat& wish, int attempts, Clock::time_point now) {
    std::vector<DeviceInfo> all = candidates(now);
    // A running search goes on if it has the same wish and already tries these devices; otherwise
    // it starts afresh.
    if (!m_search.isRunning() || wish != m_search.wish() || !m_search.tries(all))
        m_search.begin(std::move(all), wish, attempts);
}

bool DeviceKeeper::lookForBetter(const DeviceFormat& wish, Clock::time_point now) {
    if (m_search.isRunning() || now < m_nextLook) return false;
    m_nextLook = now + kLookEvery;
    std::vector<DeviceInfo> better = this->better(now);
    std::erase_if(better, [this](const DeviceInfo& one) { return !mayTakeOver(one); });
    const bool isNews = seesNews(better, now);
    // News at 0 s lets free devices be tried until 10 s. The first look from 25 s on opens another
    // window of 2 s, enough for one try, as looks are at least 2 s apart.
    if (now >= m_newsEnd + kFreeRests) m_newsEnd = now + kLookEvery;
    noteUse(better);
    const bool needsRoom = std::ranges::count(std::views::values(m_seen), Access::HeldByOpen) > 0;
    // The look that brings news tries the other devices first. A later one may ask the caller to
    // give up the card, once until there is news again.
    if (needsRoom && !isNews && !std::exchange(m_hasMadeRoom, true)) return true;
    std::erase_if(better, [&](const DeviceInfo& one) { return !isWorthATry(one.id, now); });
    if (!better.empty()) m_search.begin(std::move(better), wish, 1);
    return false;
}

bool DeviceKeeper::seesNews(const std::vector<DeviceInfo>& better, Clock::time_point now) {
    std::map<std::string, Access> seen;
    for (const DeviceInfo& one : better) seen[one.id] = m_system->accessTo(one.id, m_info.id);
    // `m_seen` is replaced even when nothing changed, and `noteUse` and `isWorthATry` read it
    // afterwards, so this must run before them.
    if (std::exchange(m_seen, seen) == seen) return false;
    m_newsEnd = now + kNewsLast;
    m_hasMadeRoom = false;
    return true;
}

void DeviceKeeper::noteUse(const std::vector<DeviceInfo>& better) {
    for (const DeviceInfo& one : better) {
        const Refusal refusal{one.id, one.name + ": Another program is using it."};
        // An earlier refusal stays, as `try_emplace` doesn't overwrite it.
        if (m_seen[one.id] == Access::Taken) m_refusals.try_emplace(one.id, refusal);
    }
    // Once a device leaves the list its count is dropped, so plugging it in again allows five new
    // requests.
    std::erase_if(m_asked, [this](const auto& one) { return !find(one.first); });
}

bool DeviceKeeper::isWorthATry(const std::string& id, Clock::time_point now) {
    switch (m_seen[id]) {
        case Access::Free: return now < m_newsEnd;
        case Access::Unknown: return true;
        // Asking counts as a request: the counts 0 to 4 pass and the sixth call fails. It must
        // therefore be called once for each device and look.
        case Access::Given: return m_asked[id]++ < kMostAsked;
        case Access::HeldByOpen:
        case Access::Taken: break;
    }
    return false;
}

std::optional<Result<FoundDevice>> DeviceKeeper::takeFound() {
    auto found = m_search.take();
    if (!found) return {};
    for (const Refusal& one : m_search.refusals()) {
        if (find(one.id)) m_refusals[one.id] = one;  // that it is gone isn't true for long
    }
    return found;
}

void DeviceKeeper::discard(FoundDevice found) { closeDevice(std::move(found.device), m_system); }

void DeviceKeeper::release() {
    m_search.abandon();
    closeDevice(std::move(m_device), m_system);
}

void DeviceKeeper::keep(FoundDevice found) {
    // The old device goes before the new one takes its place, and any search still running ends
    // with it.
    release();
    m_device = std::move(found.device);
    m_info = found.info;
    m_refusals.erase(m_info.id);
    m_asked.erase(m_info.id);
    if (m_info.id == m_takeFrom) m_takeFrom.clear();
    if (m_device->isServer()) m_lostPorts.reset();
}

void DeviceKeeper::lose(Clock::time_point silentSince) {
    // The device has to be asked before `release` gives it away, so one must be open here.
    const std::string card = m_device->lostCard();
    m_lost = card.empty() ? m_info : DeviceInfo{card, m_info.name + "'s sound card"};
    m_lostAt = silentSince;
    // Only the first loss of a take is noted; losing a substitute later doesn't change which
    // device may come back.
    if (m_isRecording && m_takeFrom.empty()) m_takeFrom = m_lost.id;
    if (m_device->isServer()) m_lostPorts = m_info;
    release();
}

bool DeviceKeeper::awaitsLostAlone(Clock::time_point now) const {
    return now < m_lostAt + (m_takeFrom.empty() ? kComesBack : kIsBrought);
}

bool DeviceKeeper::awaitsLost(Clock::time_point now) const {
    // The second period applies only if the lost device shares cards, and it starts at the same
    // moment as the first.
    return awaitsLostAlone(now) || (m_lost.sharesCards && now < m_lostAt + kIsBrought);
}

void DeviceKeeper::lookForPorts(const DeviceFormat& wish) {
    // This yields to a search in progress and makes a single attempt. `m_lostPorts` stays set
    // until a server is kept or the player chooses anew.
    if (m_lostPorts && !m_search.isRunning()) m_search.begin({*m_lostPorts}, wish, 1);
}

std::optional<DeviceInfo> DeviceKeeper::find(const std::string& id) const {
    const std::vector<DeviceInfo> all = m_system->list();
    const auto one = std::ranges::find(all, id, &DeviceInfo::id);
    return one == all.end() ? std::nullopt : std::optional(*one);
}

std::string DeviceKeeper::whyItWaits(const std::string& name) const {
    return name + (m_isRecording ? " waits until the recording is stopped."
                                 : " waits while other programs are connected to Voxari.");
}

std::string DeviceKeeper::whyRefused(const DeviceInfo& device) const {
    // Trouble reported by the system goes before a refusal remembered from an earlier try.
    if (!device.trouble.empty()) return device.name + ": " + device.trouble;
    const auto refusal = m_refusals.find(device.id);
    return refusal == m_refusals.end() ? "" : refusal->second.text;
}

std::string DeviceKeeper::whyNot(const DeviceInfo& better) const {
    return mayTakeOver(better) ? whyRefused(better) : whyItWaits(better.name);
}

std::string DeviceKeeper::whyNotPreferred() const {
    if (m_preferred.empty() || m_info.id == m_preferred) return "";
    const auto chosen = find(m_preferred);
    return chosen ? whyNot(*chosen) : "The chosen sound card isn't there.";
}

std::string DeviceKeeper::whyNoServer() const {
    for (const DeviceInfo& one : m_system->list()) {
        if (m_preferred.empty() && !one.trouble.empty()) return whyRefused(one);
    }
    return "";
}

std::string DeviceKeeper::whySilent(const std::string& id) const {
    const auto refusal = m_refusals.find(id);
    // A remembered silence counts only while the device is still listed.
    const bool isKnown = refusal != m_refusals.end() && refusal->second.isSilent && find(id);
    return isKnown ? refusal->second.text : "";
}

std::string DeviceKeeper::whyNoInterface(Clock::time_point now) const {
    const std::string waiting = news().waitingCard;
    if (!waiting.empty()) return whyItWaits(waiting);
    const GuitarPlace place = openRank().place;
    if (place == GuitarPlace::Unknown) return "";  // it may be the one that plays
    for (const DeviceInfo& one : better(now)) {
        // An open device that shares cards may already play through this very interface if its
        // place is at least as good, so that one needs no explanation.
        const bool mayPlay = m_info.sharesCards && place <= one.rank.place;
        const std::string reason = one.isAdded() && !mayPlay ? whyNot(one) : "";
        if (!reason.empty()) return reason;
    }
    return "";
}
