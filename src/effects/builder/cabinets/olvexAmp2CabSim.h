#pragma once

#include <cstdint>
#include <span>

#include "dsp/fir/LiveFir.h"
#include "effects/builder/cabinets/FilterCabinet.h"
#include "effects/builder/cabinets/cabinetList.h"

/// Any cabinet of the list, exchanged while it plays.
class olvexAmp2CabSim {
public:
    /// Main thread, without the effect's lock: may take long. Plays `mostTaps` of the response.
    void prepare(const ListedCabinet& cabinet, std::size_t mostTaps = SIZE_MAX);
    /// Under the effect's lock, with the same cabinet.
    void apply(const ListedCabinet& cabinet) noexcept;
    const ListedCabinet& cabinet() const noexcept { return *m_cabinet; }
    void process(std::span<float> block) noexcept;

private:
    const ListedCabinet* m_cabinet = listedCabinet(0);
    LiveFir m_response;  // without taps while filters do the work
    FilterCabinet m_filters;
};
