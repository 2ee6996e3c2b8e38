#include "effects/families.h"
#include "effects/utility/fxDummy.h"

namespace {

constexpr EffectEntry kNothing = {
    "Dummy",           make<fxDummy>, Category::FILT, "Straight Through",
    "Changes nothing", Figure::Other, false};
constexpr EffectEntry kEffects[] = {
    kNothing,
    alsoAs("olvex.filter", kNothing),
    alsoAs("olvex.predistortion", kNothing),
    alsoAs("olvex.postdistortion", kNothing),
};

}  // namespace

std::span<const EffectEntry> utilityEffects() {
    static const auto all = joined({kEffects, splitterEffects(), mixerEffects(), imagerEffects()});
    return all;
}
