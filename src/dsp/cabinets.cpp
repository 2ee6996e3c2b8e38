#include "dsp/cabinets.h"

#include <array>
#include <map>
#include <vector>

#include "dsp/FiltBiquad.h"
#include "dsp/sampleRate.h"

std::span<const float> cabinetResponse(CabinetBank, int) {
    static std::map<float, std::vector<float>> known;
    std::vector<float>& response = known[g_sampleRate];
    if (response.empty()) {
        response.resize(static_cast<std::size_t>(942.0f * g_sampleRate / 44100.0f));
        response[0] = 5.0f;
        std::array<FiltBiquad, 5> filters;
        filters[0].designHighPass(0.0f, 70.0f, 0.7f);
        filters[1].designPeaking(8.0f, 110.0f, 1.5f);
        filters[2].designPeaking(5.0f, 3500.0f, 1.5f);
        filters[3].designLowPass(0.0f, 5500.0f, 0.7f);
        filters[4].designLowPass(0.0f, 5500.0f, 0.7f);
        for (FiltBiquad& filter : filters) {
            filter.processPrecise(response.data(), response.data(),
                                  static_cast<int>(response.size()));
        }
    }
    return response;
}
