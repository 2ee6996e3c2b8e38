#include "audio/devices/DeviceKeeper.h"

#include <algorithm>

#include "core/threads/deviceThreads.h"

namespace {

using namespace std::chrono_literals;

constexpr auto kServerRestarts = 2s;  // by itself
constexpr auto kServerReturns = 10s;  // by the player's hand
constexpr auto kLookEvery = 2s;
constexpr auto kNewsLast = 10s;   // the desktop takes a new card for itself at first
constexpr auto kFreeRests = 15s;  // between two tries of a card that was mute and may be well again

/// Leaves the player alone at once, and closes the device on a thread of its own.
void closeDevice(std::unique_ptr<AudioDevice> device, std::shared_ptr<AudioSystem> itsSystem) {
    if (!device) return;
    device->stop();
    runClosingJob(std::packaged_task<void()>(
        [device = std::move(device), kept = std::move(itsSystem)]() mutable { device.reset(); }));
}

}  // namespace

DeviceKeeper::~DeviceKeeper() {
    release();
    awaitDeviceJobs();
}

void DeviceKeeper::prefer(const std::string& id) {
    m_rejected.clear();
    m_seen.clear();
    m_refusals.clear();
    m_serverLost = Clock::time_point::min();
    m_lostPorts.reset();
    m_search.abandon();  // it looks in another order
    if (id != m_preferred) release();
    m_preferred = id;
}

std::vector<DeviceInfo> DeviceKeeper::candidates(Clock::time_point now) const {
    std::vector<DeviceInfo> all = m_system->list();
    if (awaitsServer(now)) {
        const bool isAlone = now - m_serverLost < kServerRestarts;
        std::erase_if(all, [this, isAlone](const DeviceInfo& one) {
            return isAlone ? one.id != m_info.id : !one.sharesCards;
        });
    }
    const auto first = [&all](const auto& rule) { std::ranges::stable_partition(all, rule); };
    first([this](const DeviceInfo& one) { return one.id == m_preferred; });
    first([this](const DeviceInfo& one) { return !m_rejected.contains(one.id); });
    return all;
}

std::vector<DeviceInfo> DeviceKeeper::better(Clock::time_point now) const {
    std::vector<DeviceInfo> all = candidates(now);
    all.erase(std::ranges::find(all, m_info.id, &DeviceInfo::id), all.end());
    return all;
}

void DeviceKeeper::look(const DeviceFormat& wish, int attempts, Clock::time_point now) {
    if (m_search.isRunning() && wish == m_wish) return;
    m_wish = wish;
    m_search.begin(candidates(now), wish, attempts);
}

bool DeviceKeeper::lookForBetter(const DeviceFormat& wish, Clock::time_point now) {
    if (m_search.isRunning() || now < m_nextLook) return false;
    m_nextLook = now + kLookEvery;
    const std::vector<DeviceInfo> better = this->better(now);
    std::vector<std::pair<std::string, Access>> seen;
    for (const DeviceInfo& one : better) {
        seen.emplace_back(one.id, m_system->accessTo(one.id, m_info.id));
    }
    const bool isNews = seen != m_seen;
    if (isNews) {
        m_seen = seen;
        m_newsEnd = now + kNewsLast;
        m_rejected.clear();
        m_hasMadeRoom = false;
    }
    if (now >= m_newsEnd + kFreeRests) m_newsEnd = now + kLookEvery;
    std::vector<DeviceInfo> worthATry;
    for (std::size_t i = 0; i < better.size(); ++i) {
        const Access access = seen[i].second;
        if (access == Access::Taken) {
            const std::string text = better[i].name + ": Another program is using it.";
            m_refusals.try_emplace(better[i].id, Refusal{better[i].id, text});
        }
        if (access == Access::HeldByOpen && !isNews && !std::exchange(m_hasMadeRoom, true)) {
            return true;
        }
        if (access == Access::Unknown || (access == Access::Free && now < m_newsEnd)) {
            worthATry.push_back(better[i]);
        }
    }
    if (worthATry.empty()) return false;
    m_wish = wish;
    m_search.begin(std::move(worthATry), wish, 1);
    return false;
}

std::optional<Result<FoundDevice>> DeviceKeeper::takeFound() {
    auto found = m_search.take();
    if (!found) return {};
    for (const Refusal& one : m_search.refusals()) m_refusals[one.id] = one;
    return found;
}

void DeviceKeeper::discard(FoundDevice found) { closeDevice(std::move(found.device), m_system); }

void DeviceKeeper::release() {
    m_search.abandon();
    closeDevice(std::move(m_device), m_system);
}

void DeviceKeeper::keep(FoundDevice found) {
    release();
    m_device = std::move(found.device);
    m_info = found.info;
    m_refusals.erase(m_info.id);
    if (m_device->isServer()) m_lostPorts.reset();
}

void DeviceKeeper::lose(Clock::time_point now) {
    if (m_info.sharesCards) m_serverLost = now;
    if (m_device->isServer()) m_lostPorts = m_info;
    release();
}

bool DeviceKeeper::awaitsServer(Clock::time_point now) const {
    return now < m_serverLost + kServerReturns;
}

void DeviceKeeper::lookForPorts(const DeviceFormat& wish) {
    if (!m_lostPorts || m_search.isRunning()) return;
    m_wish = wish;
    m_search.begin({*m_lostPorts}, wish, 1);
}

void DeviceKeeper::reject() {
    m_rejected.insert(m_info.id);
    release();
}

const Refusal* DeviceKeeper::refusalOf(const std::string& id) const {
    const auto refusal = m_refusals.find(id);
    if (refusal == m_refusals.end()) return nullptr;
    return std::ranges::count(m_system->list(), id, &DeviceInfo::id) ? &refusal->second : nullptr;
}

std::string DeviceKeeper::whyNotPreferred() const {
    if (m_preferred.empty() || m_info.id == m_preferred) return "";
    const Refusal* refusal = refusalOf(m_preferred);
    return refusal ? refusal->text : "The chosen sound card isn't there.";
}

std::string DeviceKeeper::whySilent(const std::string& id) const {
    const Refusal* refusal = refusalOf(id);
    return refusal && refusal->isSilent ? refusal->text : "";
}

std::string DeviceKeeper::whyNoInterface(Clock::time_point now) const {
    if (m_info.sharesCards || m_info.isAnyCard) return "";  // its card may be that very interface
    for (const DeviceInfo& one : better(now)) {
        const Refusal* refusal = one.isInterface ? refusalOf(one.id) : nullptr;
        if (refusal) return refusal->text;
    }
    return "";
}
