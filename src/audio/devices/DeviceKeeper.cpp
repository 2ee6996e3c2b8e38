#include "audio/devices/DeviceKeeper.h"

#include <algorithm>

#include "audio/devices/deviceThreads.h"

namespace {

using namespace std::chrono_literals;

constexpr auto kServerReturns = 10s;
constexpr auto kPluggedIn = 10s;  // the desktop takes a new card for itself at first

bool isSame(const DeviceInfo& a, const DeviceInfo& b) { return a.id == b.id; }

}  // namespace

DeviceKeeper::~DeviceKeeper() {
    release();
    m_search.abandon();
    awaitDeviceJobs(2s);
}

void DeviceKeeper::prefer(const std::string& id) {
    m_rejected.clear();
    m_serverReturns = {};
    if (id != m_preferred) release();
    m_preferred = id;
    m_wish = {0, 0};  // what a search finds from now on was looked for in another order
}

std::vector<DeviceInfo> DeviceKeeper::candidates(Clock::time_point now) const {
    std::vector<DeviceInfo> all = m_known;
    if (awaitsServer(now)) {
        std::erase_if(all, [this](const DeviceInfo& one) { return one.id != m_info.id; });
    }
    const auto first = [&all](const auto& rule) { std::ranges::stable_partition(all, rule); };
    first([this](const DeviceInfo& one) { return one.id == m_preferred; });
    first([this](const DeviceInfo& one) { return one.id != m_rejected; });
    return all;
}

void DeviceKeeper::look(const DeviceFormat& wish, int attempts, Clock::time_point now) {
    if (m_search.isRunning()) return;
    m_known = m_system->list();
    m_wish = wish;
    m_search.begin(candidates(now), wish, attempts);
}

void DeviceKeeper::lookForBetter(const DeviceFormat& wish, Clock::time_point now) {
    if (m_search.isRunning()) return;
    std::vector<DeviceInfo> known = m_system->list();
    if (!std::ranges::equal(known, m_known, isSame)) {
        m_newsEnd = now + kPluggedIn;
        m_rejected.clear();
        m_known = std::move(known);
    }
    if (now >= m_newsEnd) return;
    std::vector<DeviceInfo> better = candidates(now);
    better.erase(std::ranges::find(better, m_info.id, &DeviceInfo::id), better.end());
    if (better.empty()) return;
    m_wish = wish;
    m_search.begin(std::move(better), wish, 1);
}

void DeviceKeeper::discard(FoundDevice found) { closeDevice(std::move(found.device), m_system); }

void DeviceKeeper::release() { closeDevice(std::move(m_device), m_system); }

void DeviceKeeper::keep(FoundDevice found) {
    release();
    m_device = std::move(found.device);
    m_info = found.info;
    m_refusals = found.refusals;
    m_serverReturns = {};
}

void DeviceKeeper::lose(Clock::time_point now) {
    if (m_device->mayReturn()) m_serverReturns = now + kServerReturns;
    release();
}

void DeviceKeeper::reject() {
    m_rejected = m_info.id;
    release();
}

std::string DeviceKeeper::whyNotPreferred() const {
    if (m_preferred.empty() || m_info.id == m_preferred) return "";
    if (m_preferred == m_rejected) return "The chosen sound card brings no sound.";
    return m_refusals.empty() ? "The chosen sound card isn't there." : m_refusals;
}
