/*
 * Lists the four delays of the builder, which share one class and differ only in the constants
 * below. An entry hands its constant to make<> as a template argument, so a new variant needs a
 * constant and a row in the table.
 */
#include "effects/delay/modules/EchoModule.h"
#include "effects/families.h"

namespace {

// EchoModule keeps a reference to its kind, not a copy, so these must live as long as the program
// does.
constexpr EchoModuleKind fxOlvexDelayStandard = {.lines = EchoPair::Straight};
constexpr EchoModuleKind fxOlvexDelayTape = {.lines = EchoPair::Straight, .isTape = true};
constexpr EchoModuleKind fxOlvexDelayPingPong = {.lines = EchoPair::Crossed};
// Only this kind replaces the default law of the time knob in free mode.
constexpr EchoModuleKind fxOlvexDelayReverse = {.lines = EchoPair::Reversed,
                                                .freeSeconds = reverseSeconds};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"OlvexDelay.StandardDelay", make<EchoModule, fxOlvexDelayStandard>, Category::DLY, "Tube Return",  "Delay, with a tube",          Figure::Delay},
    {"OlvexDelay.TapeDelay",     make<EchoModule, fxOlvexDelayTape>,     Category::DLY, "Brown Ribbon", "Delay, tape",                 Figure::Echo},
    {"OlvexDelay.PingPongDelay", make<EchoModule, fxOlvexDelayPingPong>, Category::DLY, "Three Walls",  "Delay, side to side, darker", Figure::PingPong},
    {"OlvexDelay.ReverseDelay",  make<EchoModule, fxOlvexDelayReverse>,  Category::DLY, "Tube Rewind",  "Delay, reverse, with a tube", Figure::Delay},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> echoModuleEffects() { return kEffects; }
