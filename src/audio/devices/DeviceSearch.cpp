#include "audio/devices/DeviceSearch.h"

#include "audio/devices/deviceThreads.h"

namespace {

using namespace std::chrono_literals;

Result<FoundDevice> search(AudioSystem& system, const std::vector<DeviceInfo>& candidates,
                           const DeviceFormat& wish, int attempts) {
    awaitClosedDevices();
    std::string refusals;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        refusals.clear();
        for (const DeviceInfo& info : candidates) {
            auto device = system.open(info.id, wish);
            if (device) return FoundDevice{info, std::move(*device), refusals};
            refusals += (refusals.empty() ? "" : "\n") + info.name + ": " + device.error();
        }
    }
    return Failure{refusals.empty() ? "There is no sound card." : refusals};
}

}  // namespace

void DeviceSearch::begin(std::vector<DeviceInfo> candidates, const DeviceFormat& wish,
                         int attempts) {
    std::packaged_task<Result<FoundDevice>()> task(
        [system = m_system, candidates = std::move(candidates), wish, attempts] {
            return search(*system, candidates, wish, attempts);
        });
    m_result = task.get_future();
    runDeviceJob(std::packaged_task<void()>(std::move(task)));
}

std::optional<Result<FoundDevice>> DeviceSearch::take() {
    if (!isRunning() || m_result.wait_for(0s) != std::future_status::ready) return {};
    return m_result.get();
}

void DeviceSearch::abandon() {
    if (!isRunning()) return;
    runDeviceJob(std::packaged_task<void()>(
        [kept = m_system, result = std::move(m_result)]() mutable { (void)result.get(); }));
}
