#pragma once

#include <cstdint>
#include <optional>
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
    void loadCabinet(const ListedCabinet& cabinet) noexcept;
    /// From now on a cabinet whose back is otherwise sounds as if it were so.
    void setBackType(bool isClosed) noexcept;
    const ListedCabinet& cabinet() const noexcept { return *m_cabinet; }
    /// Responses have no names of their own; filters do.
    const wchar_t* getName() const noexcept;
    void process(std::span<float> block) noexcept;

private:
    void turnBack() noexcept;

    const ListedCabinet* m_cabinet = listedCabinet(0);
    std::optional<bool> m_isClosed;
    LiveFir m_response;  // without taps while filters do the work
    FilterCabinet m_filters;
    ChosenFilters<2> m_back;
};
